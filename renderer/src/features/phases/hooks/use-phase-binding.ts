import { useEffect, useEffectEvent, useState } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { phaseTrace } from '../lib/phase-trace';

type Binding = string | null;

const CATCH_UP_MS = 2000;

interface Pick {
  readonly picked: Binding;
  /** What was stored at the time: distinguishes a value that lags behind from somebody else's. */
  readonly baseline: Binding;
}

function outcomeOf(stored: Binding, pick: Pick | undefined, isSaving: boolean) {
  if (!pick) return 'no-overlay';
  if (stored === pick.picked) return 'converged';
  if (isSaving) return 'in-flight';
  return stored === pick.baseline ? 'awaiting-convergence' : 'third-party-wins';
}

/** Shows a pick at once, until the stored value has caught up or the save has failed. */
export function usePhaseBinding(stored: Binding, onSave: (phaseId: Binding) => Promise<unknown>) {
  const [overlay, setOverlay] = useState<Pick>();
  const [isSaving, setSaving] = useState(false);

  const onStoredChange = useEffectEvent((value: Binding) => {
    const outcome = outcomeOf(value, overlay, isSaving);
    const next =
      outcome === 'in-flight' || outcome === 'awaiting-convergence' ? overlay : undefined;
    const { picked: pending, baseline } = overlay ?? {};
    phaseTrace('value-changed', {
      value,
      pending,
      baseline,
      saving: isSaving,
      outcome,
      next: next?.picked,
    });
    setOverlay(next);
  });
  useEffect(() => onStoredChange(stored), [stored]);

  // A write that the server refuses quickly is rolled back before the page has read it, so the
  // stored value never changes and nothing else would take the pick away.
  useEffect(() => {
    if (!overlay || isSaving) return;
    const timer = setTimeout(() => setOverlay(undefined), CATCH_UP_MS);
    return () => clearTimeout(timer);
  }, [overlay, isSaving]);

  async function pick(picked: Binding): Promise<void> {
    setOverlay({ picked, baseline: stored });
    setSaving(true);
    phaseTrace('pick', { picked, baseline: stored });
    try {
      await onSave(picked);
      phaseTrace('save-resolved', { picked });
    } catch (error) {
      phaseTrace('save-rejected', { picked, error: String(error) });
      setOverlay(undefined);
      toast.error(i18n.t('phases.picker.bindFailed'));
    } finally {
      setSaving(false);
    }
  }
  return { shown: overlay ? overlay.picked : stored, isSaving, pick };
}

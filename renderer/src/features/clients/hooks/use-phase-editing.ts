/*
 * Holds the state of the phase forms and the writes behind them: whether one is being added, which
 * one is edited and whether a write is under way. Creating, updating and applying a template all
 * pass through `write`, which reports the outcome and closes the form on success. Applying a
 * template counts as a creation, in its messages as in the form it closes.
 */
import { addDays, daysBetween } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import {
  useApplyPhaseTemplate,
  useCreatePhase,
  useUpdatePhase,
} from '@/features/phases/hooks/use-phase-writes';
import type { PhaseCardVM, PhaseFormData } from '@/features/phases/lib/phase-records';
import { showSuccessToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';

/**
 * Success comes first and failure second; `write` picks by position.
 */
const OUTCOMES = {
  create: ['clients.phases.phaseCreated', 'clients.phases.createFailed'],
  update: ['clients.phases.phaseUpdated', 'clients.phases.updateFailed'],
} as const;

/** The forms of the phases panel and their writes. A failure rejects to the form. */
export function usePhaseEditing(clientId: string) {
  const { t } = useTranslation();
  const { createPhase } = useCreatePhase();
  const { updatePhase } = useUpdatePhase();
  const { applyTemplate } = useApplyPhaseTemplate();
  const [isAdding, setAdding] = useState(false);
  const [edited, setEdited] = useState<PhaseCardVM>();
  const [isBusy, setBusy] = useState(false);

  async function write(kind: keyof typeof OUTCOMES, name: string, work: () => Promise<unknown>) {
    setBusy(true);
    try {
      // Only an exact false withholds the success message, and the form closes even then. Work
      // that resolves to nothing, as that of `apply` does, counts as whole.
      const isWhole = (await work()) !== false;
      if (isWhole) showSuccessToast(t(OUTCOMES[kind][0], { name }));
      if (kind === 'create') setAdding(false);
      else setEdited(undefined);
    } catch (error) {
      toast.error(t(OUTCOMES[kind][1]));
      // The form is still open here, because the error skipped the lines that close it.
      throw error;
    } finally {
      setBusy(false);
    }
  }

  return {
    isAdding,
    setAdding,
    edited,
    setEdited,
    isBusy,
    create: (form: PhaseFormData) => write('create', form.name, () => createPhase(form, clientId)),
    update: (id: string, form: PhaseFormData, before: PhaseFormData) =>
      write('update', form.name, () => updatePhase(id, form, before)),
    /** Without an end, the phase is as long as its template. */
    apply: (phase: PhaseCardVM, startDate: string, endDate: string | null) =>
      write('create', phase.name, async () => {
        const template = unwrap(await ipc.entity('phases').get(phase.id));
        if (!template) throw new Error('Template not found');
        // Keeps the template's length: one from 1 to 29 March spans 28 days, so applied on 1 May
        // it ends on 29 May. An end given by the caller takes precedence.
        const ownEnd =
          phase.endDate && addDays(startDate, daysBetween(phase.startDate, phase.endDate));
        await applyTemplate(template, clientId, startDate, endDate ?? ownEnd);
      }),
  };
}

export type PhaseEditing = ReturnType<typeof usePhaseEditing>;

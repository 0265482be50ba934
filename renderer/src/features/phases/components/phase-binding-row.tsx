import { usePhaseBinding } from '../hooks/use-phase-binding';
import { PhasePicker } from './phase-picker';

interface PhaseBindingRowProps {
  ownerProfileId: string;
  value: string | null | undefined;
  label: string;
  /** Writes `phase_id` alone, and rejects when that fails. */
  onSave: (phaseId: string | null) => Promise<unknown>;
}

/** Names the phase that a plan belongs to, and changes it. */
export function PhaseBindingRow({ ownerProfileId, value, label, onSave }: PhaseBindingRowProps) {
  const { shown, isSaving, pick } = usePhaseBinding(value ?? null, onSave);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only keeps clicks from toggling the plan around it
    <div
      onClick={(event) => event.stopPropagation()}
      className="flex items-start gap-3 border-hairline border-t pt-3"
    >
      <span className="min-w-20 text-foreground-muted leading-8">{label}</span>
      <div className="w-80">
        <PhasePicker
          hideLabel
          ownerProfileId={ownerProfileId}
          value={shown}
          disabled={isSaving}
          onChange={pick}
        />
      </div>
    </div>
  );
}

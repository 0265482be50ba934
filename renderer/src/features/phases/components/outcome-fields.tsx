/*
 * Edits a phase's target outcomes as rows of a name and a number. It keeps no state: every change
 * hands a complete new list to `onChange`, and the parent passes it back in. `with`, `toSpliced`
 * and the spread copy the array, so the list held by the parent is never altered in place.
 */
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { AddRowButton, Input } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import type { PhaseDraft } from '../lib/phase-draft';

/**
 * Taken from the draft type, so the rows follow it when it changes.
 */
type Outcomes = PhaseDraft['targetOutcomes'];

interface OutcomeFieldsProps {
  outcomes: Outcomes;
  /**
   * One message for the whole list, not for a single row.
   */
  error: string | undefined;
  onChange: (outcomes: Outcomes) => void;
}

/** The values that a phase shall lead to, by free names. */
export function OutcomeFields({ outcomes, error, onChange }: OutcomeFieldsProps) {
  const { t } = useTranslation();
  // Rows are keyed by position, since a key made of the name would remount the input at each
  // keystroke and lose the focus. A new row starts with an empty name and null, and its empty name
  // draws the focus when it mounts. Removing index 1 from a, b, c leaves a, c.
  return (
    <fieldset className="col-span-full flex flex-col gap-2">
      <legend className="mb-2 font-semibold">{t('phases.form.outcomes')}</legend>
      {outcomes.map((outcome, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the key is what is being typed
        <div key={index} className="grid grid-cols-[2fr_1fr_auto] items-center gap-2">
          <Input
            autoFocus={outcome.key === ''}
            aria-label={t('phases.form.outcomeKey')}
            placeholder={t('phases.form.outcomeKey')}
            value={outcome.key}
            onChange={({ target }) =>
              onChange(outcomes.with(index, { ...outcome, key: target.value }))
            }
          />
          <NumberInput
            step="any"
            aria-label={t('phases.form.outcomeValue')}
            placeholder={t('phases.form.outcomeValue')}
            value={outcome.value}
            onChange={(value) => onChange(outcomes.with(index, { ...outcome, value }))}
          />
          <RemoveButton
            type="button"
            icon="trash"
            label={t('phases.form.removeOutcome')}
            onClick={() => onChange(outcomes.toSpliced(index, 1))}
          />
        </div>
      ))}
      <p role="alert" className="text-2xs text-danger-ink empty:hidden">
        {error}
      </p>
      <AddRowButton onClick={() => onChange([...outcomes, { key: '', value: null }])}>
        {t('phases.form.addOutcome')}
      </AddRowButton>
    </fieldset>
  );
}

/*
 * Picks the input for one column of a set and turns typed text into a new set. `MetricCell` sorts
 * the columns into tempo, metrics that accept a range, and plain numbers. Each kind gives
 * `NotationCell` the text of the stored value, a function that reads typed text, and a hint. There
 * `useCellDraft` holds what is being typed, and text that can't be read is marked invalid and
 * handed to `useRawFieldRecovery`.
 */
import { metricAcceptsRange } from '@shared/training/rep-range';
import { miniSetReps } from '@shared/training/rest-pause';
import type { SetPrescription } from '@shared/training/set-prescription';
import { isCompositeMetric } from '@shared/training/set-spec';
import { type ComponentPropsWithoutRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pasteNumber } from '@/components/ui/paste-number';
import { useCellDraft } from '../../hooks/use-cell-draft';
import {
  type SetDraftRecoveryScope,
  useRawFieldRecovery,
} from '../../hooks/use-raw-field-recovery';
import {
  numberText,
  repsText,
  type SetColumn,
  tempoText,
  withNumberText,
  withRepsText,
  withTempoText,
} from '../../lib/set-cells';
import { CellInput } from './cell-input';

interface CellProps {
  set: SetPrescription;
  readOnly?: boolean;
  draftRecovery?: SetDraftRecoveryScope | undefined;
}

interface MetricCellProps extends CellProps {
  column: SetColumn;
  label: string;
  onChange: (set: SetPrescription) => void;
}

/** One target of one set. Every keystroke that can be read is committed at once. */
export function MetricCell(props: MetricCellProps) {
  const { t } = useTranslation();
  const { set, column, readOnly } = props;
  // A composite metric is read and written as a tempo, whatever its key.
  if (isCompositeMetric(column.key)) return <TempoInput {...props} />;
  if (metricAcceptsRange(column.key)) {
    // With mini-sets the reps are their total, so the cell shows the sum and takes no typing. Null
    // means there is no such total and the set's own reps are edited. The checks compare with
    // null, so a total of 0 still counts as one.
    const total = miniSetReps(set);
    return (
      <NotationCell
        {...props}
        canonical={total === null ? repsText(set) : String(total)}
        read={withRepsText}
        hint={t('workouts.setEditor.repsHint')}
        readOnly={readOnly || total !== null}
        title={total === null ? undefined : t('workouts.restPause.total')}
        className={total === null ? undefined : 'border-transparent bg-transparent'}
      />
    );
  }
  return <NumberCell {...props} />;
}

function NumberCell(props: MetricCellProps) {
  const { t } = useTranslation();
  const { set, column, draftRecovery } = props;
  const { min, max, type } = column;
  // Pace is not pasted as a plain number, and it is the one column here whose unread text can be
  // recovered. Cells for ranges and tempo pass `draftRecovery` on through their spread props.
  const isPace = column.key === 'pace';
  // Without an upper limit there is no range to name, and the hint falls back to the one for pace,
  // whole numbers or numbers in general.
  const bounds = max === undefined ? undefined : t('workouts.setEditor.bounds', { min, max });
  const hint = type === 'integer' ? 'refusal.wholeNumber' : 'workouts.setEditor.numberHint';
  return (
    <NotationCell
      {...props}
      canonical={numberText(set, column)}
      read={(typedInto, text) => withNumberText(typedInto, column, text)}
      hint={bounds ?? t(isPace ? 'workouts.setEditor.paceHint' : hint)}
      title={bounds}
      // Without it, what is pasted would be read as a whole number: "61,235 kg" as 61235.
      step={type === 'integer' ? undefined : 'any'}
      onPaste={isPace ? undefined : pasteNumber}
      draftRecovery={isPace ? draftRecovery : undefined}
    />
  );
}

interface NotationCellProps
  extends MetricCellProps,
    Omit<ComponentPropsWithoutRef<'input'>, keyof MetricCellProps> {
  canonical: string;
  hint: string;
  /**
   * Null stands for text that gives no valid set.
   */
  read: (set: SetPrescription, text: string) => SetPrescription | null;
}

function NotationCell({
  set,
  column,
  label,
  canonical,
  hint,
  read,
  readOnly,
  draftRecovery,
  onChange,
  ...input
}: NotationCellProps) {
  const draft = useCellDraft({
    set,
    metric: column.key,
    canonical,
    hint,
    // Reads into the set of the current render and gives back a whole set, which is what
    // `onChange` takes.
    read: (text) => read(set, text),
    onChange,
  });
  // Null while the text can be read, as there is then nothing to recover.
  const unread = draft.isInvalid ? draft.text : null;
  // The hook is given `draft.end` and returns the blur handler, so leaving the cell goes through
  // the recovery first.
  const onBlur = useRawFieldRecovery(unread, canonical, draft.end, draftRecovery);
  return (
    <CellInput
      {...input}
      data-cell={column.key}
      aria-label={label}
      aria-invalid={draft.isInvalid}
      readOnly={readOnly}
      value={draft.text}
      onBlur={onBlur}
      onText={draft.type}
    />
  );
}

function TempoInput(props: MetricCellProps) {
  const { t } = useTranslation();
  // Follows the focus through capture handlers, because `NotationCell` sets its own `onBlur` after
  // the spread and would override one passed from here.
  const [hasFocus, setFocus] = useState(false);
  return (
    <NotationCell
      {...props}
      canonical={tempoText(props.set)}
      read={withTempoText}
      hint={t('workouts.setEditor.tempoHint')}
      title={t('workouts.setEditor.tempoHint')}
      inputMode="numeric"
      // At rest the example would read like a prescribed tempo.
      placeholder={hasFocus ? '3-1-1-0' : undefined}
      // Tabular hyphens would not fit the column.
      className="normal-nums!"
      onFocusCapture={() => setFocus(true)}
      onBlurCapture={() => setFocus(false)}
    />
  );
}

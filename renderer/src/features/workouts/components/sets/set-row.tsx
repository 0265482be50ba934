/*
 * Draws one row of the set table: its number, its type, a cell for each metric column, the note
 * and the remove button. It holds no state; every change goes up through callbacks as a whole new
 * set or a new type. Intervals share the row with sets but get a warm-up toggle in place of the
 * type list.
 */
import { isOneOf } from '@shared/core/guards';
import type { SetPrescription } from '@shared/training/set-prescription';
import { getSetType, SET_TYPES, type SetType } from '@shared/training/set-types';
import { useTranslation } from 'react-i18next';
import { Button, InlineSelect, UIcon } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { enumLabel } from '@/lib/enum-label';
import { type TargetField, targetFieldForMetric } from '@/lib/usage/plan-editor-usage';
import type { SetDraftRecoveryScope } from '../../hooks/use-raw-field-recovery';
import { isCustomMetric, type SetColumn, type SetRowSemantics } from '../../lib/set-cells';
import { NoteField } from '../note-field';
import { MetricCell } from './metric-cell';
import { VideoRequest } from './video-request';

interface SetRowProps {
  set: SetPrescription;
  number: number;
  /**
   * Has to be the list the table head gets, since the row places its cells on the same grid by
   * order alone.
   */
  columns: readonly SetColumn[];
  semantics: SetRowSemantics;
  readOnly: boolean;
  draftRecovery: SetDraftRecoveryScope | undefined;
  /**
   * `edited` names the target field that was changed; for a note it is undefined.
   */
  onChange: (set: SetPrescription, edited: TargetField | undefined) => void;
  /**
   * Kept apart from `onChange` because a new type can alter more than itself: a set turned into
   * rest-pause takes its reps from its mini-sets.
   */
  onTypeChange: (type: SetType) => void;
  /**
   * Undefined leaves out the button, as the editor wants when it is read-only or only one set is
   * left.
   */
  onRemove: (() => void) | undefined;
}

export function SetRow({
  set,
  number,
  columns,
  semantics,
  readOnly,
  draftRecovery,
  onChange,
  onTypeChange,
  onRemove,
}: SetRowProps) {
  const { t } = useTranslation();
  const type = getSetType(set);
  // Starts the label of each cell, so that "Satz 1: Art" differs from the same field in the next
  // row.
  const row = t(`workouts.setEditor.${semantics}.numbered`, { number });
  // The children fill the parent's columns in order, so the last span is drawn even without a
  // button. The video note starts at column 2 and thus falls onto a line of its own. The interval
  // toggle knows two states: pressed goes back to normal, while any type other than warm-up
  // becomes warm-up. For the edited field, `rir` is passed as not custom, whatever
  // `isCustomMetric` says of it.
  return (
    <div data-set-row className="group/row col-span-full grid grid-cols-subgrid items-start py-1">
      <span className="figures text-center text-foreground-subtle leading-6">{number}</span>
      {semantics === 'set' ? (
        <InlineSelect
          aria-label={`${row}: ${t('common.type')}`}
          value={type}
          disabled={readOnly}
          options={SET_TYPES.map((value) => ({ value, label: enumLabel(t, 'setType', value) }))}
          onChange={({ target }) => isOneOf(SET_TYPES, target.value) && onTypeChange(target.value)}
        />
      ) : (
        <Button
          variant="secondary"
          size="sm"
          aria-label={t('workouts.setEditor.markAsWarmupLap')}
          title={t('workouts.setEditor.markAsWarmupLap')}
          aria-pressed={type === 'warmup'}
          disabled={readOnly}
          onClick={() => onTypeChange(type === 'warmup' ? 'normal' : 'warmup')}
          className="h-6 justify-start font-normal not-aria-pressed:bg-transparent not-aria-pressed:text-foreground-subtle"
        >
          {type === 'warmup' && <UIcon name="flame" size={12} />}
          {enumLabel(t, 'setType', type)}
        </Button>
      )}
      {columns.map((column) => (
        <MetricCell
          key={column.key}
          set={set}
          column={column}
          label={`${row}: ${enumLabel(t, 'metricField', column.key, column.label)}`}
          readOnly={readOnly}
          draftRecovery={draftRecovery}
          onChange={(next) =>
            onChange(
              next,
              targetFieldForMetric(column.key, isCustomMetric(column.key) && column.key !== 'rir'),
            )
          }
        />
      ))}
      <NoteField
        data-cell
        aria-label={t('workouts.setEditor.trainerNotes', { number })}
        placeholder={t('common.note')}
        readOnly={readOnly}
        value={set.notes ?? ''}
        onChange={({ target }) => onChange({ ...set, notes: target.value }, undefined)}
        className="group-focus-within/row:border-edge group-hover/row:border-edge"
      />
      <span className="opacity-0 group-focus-within/row:opacity-100 group-hover/row:opacity-100">
        {onRemove && (
          <RemoveButton
            icon="close"
            label={t(`workouts.setEditor.${semantics}.remove`, { number })}
            onClick={onRemove}
          />
        )}
      </span>
      {set.videoRequired && <VideoRequest className="col-start-2 -col-end-1" />}
    </div>
  );
}

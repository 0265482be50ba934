import type { MetricFieldDef } from '@shared/training/metric-fields';
import { resolveEditorMetricFields } from '@shared/training/metric-schema';
import { getSetType } from '@shared/training/set-types';
import { Fragment, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { hasLeft } from '@/lib/input/has-left';
import type { SetDraftRecoveryScope } from '../../hooks/use-raw-field-recovery';
import { type Sets, useSetEdits } from '../../hooks/use-set-edits';
import { focusLastRow } from '../../lib/cell-navigation';
import { nextRow, type SetRowSemantics, toSetColumn } from '../../lib/set-cells';
import { EntryAction } from '../entry-action';
import { RestPauseConfigEditor } from './rest-pause-config-editor';
import { SetRow } from './set-row';
import { SetTableHead } from './set-table-head';

export interface SetEditorInlineProps {
  sets: Sets;
  onChange: (sets: Sets) => void;
  readOnly?: boolean;
  /** JSON text or an object. */
  metricsSchema?: unknown;
  semantics?: SetRowSemantics;
  /** That of the machine on which the exercise is trained. */
  loadUnit?: string | null | undefined;
  draftRecovery?: SetDraftRecoveryScope | undefined;
  /** Rendered on one line with "Add set". */
  children?: ReactNode;
}

/** The sets of an exercise or the intervals of an activity. It stores nothing itself. */
export function SetEditorInline({
  sets,
  onChange,
  readOnly = false,
  metricsSchema,
  semantics = 'set',
  loadUnit,
  draftRecovery,
  children,
}: SetEditorInlineProps) {
  const { t } = useTranslation();
  const units = useUnitSystem();
  const table = useRef<HTMLDivElement>(null);
  // Clearing a column's last value must not take the column away from under the caret.
  const [heldFields, setHeldFields] = useState<readonly MetricFieldDef[]>([]);
  const [addedRows, setAddedRows] = useState(0);
  const edits = useSetEdits({ sets, readOnly, draftRecovery, onChange });
  const resolved = resolveEditorMetricFields(metricsSchema, sets);
  const fields = heldFields.length > resolved.length ? heldFields : resolved;
  const columns = fields.map((field) => toSetColumn(field, semantics, units, loadUnit));

  function add(): void {
    edits.fold();
    flushSync(() => {
      setAddedRows(addedRows + 1);
      onChange([...sets, nextRow(sets)]);
    });
    if (table.current) focusLastRow(table.current);
  }
  function remove(index: number): void {
    edits.fold();
    onChange(sets.toSpliced(index, 1));
  }

  return (
    <div ref={table}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only follows the focus of its cells */}
      <div
        onFocus={() => setHeldFields(fields)}
        onBlur={({ target }) => hasLeft(target) && setHeldFields([])}
        style={{
          gridTemplateColumns: `20px 108px repeat(${columns.length}, max-content) minmax(72px, 1fr) 24px`,
        }}
        className="-m-1 grid gap-x-2 overflow-x-auto p-1"
      >
        <SetTableHead columns={columns} semantics={semantics} />
        {sets.map((set, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a set has no identity but its position
          <Fragment key={index}>
            <SetRow
              set={set}
              number={index + 1}
              columns={columns}
              semantics={semantics}
              readOnly={readOnly}
              draftRecovery={draftRecovery}
              onChange={(next, edited) => edits.commit(index, next, edited)}
              onTypeChange={(type) => edits.changeType(index, type)}
              onRemove={readOnly || sets.length === 1 ? undefined : () => remove(index)}
            />
            {getSetType(set) === 'rest_pause' && (
              <RestPauseConfigEditor
                // Typed mini-sets stay with their set: a row added at the end moves none, as others may.
                key={sets.length - addedRows}
                set={set}
                rowNumber={index + 1}
                readOnly={readOnly}
                open={edits.expandedIndex === index}
                draftRecovery={draftRecovery}
                onOpen={() => edits.expand(index)}
                onClose={edits.fold}
                onApply={(config) => edits.applyRestPause(index, config)}
              />
            )}
          </Fragment>
        ))}
      </div>
      <div className="mt-1 flex flex-wrap items-center gap-x-1 pl-5">
        {!readOnly && (
          <EntryAction data-add-row icon="plus" onClick={add}>
            {t(`workouts.setEditor.${semantics}.add`)}
          </EntryAction>
        )}
        {children}
      </div>
    </div>
  );
}

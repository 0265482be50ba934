import type { MetricFieldDef } from '@shared/training/metric-fields';
import { resolveEditorMetricFields } from '@shared/training/metric-schema';
import {
  applyRestPauseConfig,
  isRestPauseConfig,
  type RestPauseConfig,
} from '@shared/training/rest-pause';
import { type SetPrescription, serializeSetPrescription } from '@shared/training/set-prescription';
import { getSetType, type SetType, setTypeUpdate } from '@shared/training/set-types';
import { Fragment, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { usePlanEditorUsageContext } from '@/hooks/use-plan-editor-usage';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import type { TargetField } from '@/lib/usage/plan-editor-usage';
import type { SetDraftRecoveryScope } from '../../hooks/use-raw-field-recovery';
import { focusLastRow, moveBetweenCells } from '../../lib/cell-navigation';
import { nextRow, type SetRowSemantics, toSetColumn } from '../../lib/set-cells';
import { EntryAction } from '../entry-action';
import { RestPauseConfigEditor } from './rest-pause-config-editor';
import { SetRow } from './set-row';

type Sets = readonly SetPrescription[];

export interface SetEditorInlineProps {
  sets: Sets;
  onChange: (sets: Sets) => void;
  readOnly?: boolean;
  /** JSON text or an object. */
  metricsSchema?: unknown;
  semantics?: SetRowSemantics;
  draftRecovery?: SetDraftRecoveryScope | undefined;
  /** Rendered on one line with "Add set". */
  children?: ReactNode;
}

/** Of the stored form, since a host may hand the rows back read from there. */
const signatureOf = (sets: Sets) => JSON.stringify(sets.map(serializeSetPrescription));

/** The sets of an exercise or the intervals of an activity. It stores nothing itself. */
export function SetEditorInline({
  sets,
  onChange,
  readOnly = false,
  metricsSchema,
  semantics = 'set',
  draftRecovery,
  children,
}: SetEditorInlineProps) {
  const { t } = useTranslation();
  const usage = usePlanEditorUsageContext();
  const units = useUnitSystem();
  const table = useRef<HTMLDivElement>(null);
  // Clearing a column's last value must not take the column away from under the caret.
  const [heldFields, setHeldFields] = useState<readonly MetricFieldDef[]>([]);
  const [expansion, setExpansion] = useState<{
    index: number;
    sourceId?: string;
    signature: string;
  } | null>(null);
  const resolved = resolveEditorMetricFields(metricsSchema, sets);
  const fields = heldFields.length > resolved.length ? heldFields : resolved;
  const columns = fields.map((field) => toSetColumn(field, semantics, units));

  const expand = (index: number, rows: Sets) =>
    setExpansion({ index, sourceId: draftRecovery?.sourceId, signature: signatureOf(rows) });

  function commit(index: number, set: SetPrescription, edited: TargetField | undefined): Sets {
    const next = sets.with(index, set);
    if (readOnly) return sets;
    onChange(next);
    usage.targetEdited(edited);
    return next;
  }

  function changeType(index: number, type: SetType): void {
    const next = commit(index, { ...sets[index], ...setTypeUpdate(type) }, 'set_type');
    if (type === 'rest_pause') expand(index, next);
  }

  function applyRestPause(index: number, config: RestPauseConfig): boolean {
    const set = sets[index];
    const isUnchanged =
      expansion?.index === index &&
      expansion.signature === signatureOf(sets) &&
      expansion.sourceId === draftRecovery?.sourceId;
    const isWritable =
      !readOnly && (!draftRecovery || (!draftRecovery.unavailable && draftRecovery.isCurrent()));
    if (!set || !isUnchanged || !isWritable || !isRestPauseConfig(config)) return false;
    expand(index, commit(index, applyRestPauseConfig(set, config), 'rest_pause'));
    return true;
  }

  function resize(next: Sets): void {
    setExpansion(null);
    flushSync(() => onChange(next));
    if (table.current) focusLastRow(table.current);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only handles the keys of its cells
    <div ref={table} onKeyDown={moveBetweenCells}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: as above, for their focus */}
      <div
        onFocus={() => setHeldFields(fields)}
        onBlur={() => setHeldFields([])}
        style={{
          gridTemplateColumns: `20px 108px repeat(${columns.length}, max-content) minmax(72px, 1fr) 24px`,
        }}
        className="-m-1 grid gap-x-2 overflow-x-auto p-1"
      >
        <div
          aria-hidden
          className="col-span-full grid grid-cols-subgrid whitespace-nowrap text-2xs text-foreground-subtle leading-5"
        >
          <span className="col-start-2 uppercase">{t(`workouts.setEditor.${semantics}.head`)}</span>
          {columns.map(({ key, label, unit }) => (
            <span
              key={key}
              className={cn('pr-2 text-right', key === 'tempo' ? 'min-w-18' : 'min-w-15')}
            >
              <span className="uppercase">{enumLabel(t, 'metricField', key, label)}</span> {unit}
            </span>
          ))}
          <span className="pl-[9px] uppercase">{t('workouts.setEditor.note')}</span>
        </div>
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
              onChange={(next, edited) => commit(index, next, edited)}
              onTypeChange={(type) => changeType(index, type)}
              onRemove={
                readOnly || sets.length === 1 ? undefined : () => resize(sets.toSpliced(index, 1))
              }
            />
            {getSetType(set) === 'rest_pause' && (
              <RestPauseConfigEditor
                key={sets.length}
                set={set}
                rowNumber={index + 1}
                readOnly={readOnly}
                open={expansion?.index === index}
                draftRecovery={draftRecovery}
                onOpen={() => expand(index, sets)}
                onClose={() => setExpansion(null)}
                onApply={(config) => applyRestPause(index, config)}
              />
            )}
          </Fragment>
        ))}
      </div>
      <div className="mt-1 flex flex-wrap items-center gap-x-1 pl-5">
        {!readOnly && (
          <EntryAction data-add-row icon="plus" onClick={() => resize([...sets, nextRow(sets)])}>
            {t(`workouts.setEditor.${semantics}.add`)}
          </EntryAction>
        )}
        {children}
      </div>
    </div>
  );
}

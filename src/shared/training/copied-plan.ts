/** How a plan is copied, whoever does it: a new column is taken over everywhere or nowhere. */
import type { UnknownRecord } from '../core/guards';
import { jsonRecordOrNull } from '../core/json-column';
import { partsOf, wholeOf } from '../sdk/schema/references';
import type { scheduleInCopy } from './moved-schedule';
import { outsideProgram } from './prescription';
import { sanitizeProgressionConfig } from './progression-vocabulary';
import { inEntryOrder } from './workout-order';

const COPIED = new Map([
  ['workout_plans', 'description notes template_id'],
  ['workouts', 'name notes rrule scheduled_time specific_dates day_index order_in_day'],
  [
    'workout_exercises',
    'kind exercise_id equipment_variant_id activity_type notes order_index prescription',
  ],
  ['progression_rules', 'name type config is_active exercise_id exercise_name'],
  ['nutrition_plans', 'description data activity_allowance_mode activity_allowance_percent'],
  ['supplement_plans', 'notes'],
  [
    'supplement_plan_items',
    'name brand dosage amount unit comment category rrule_string scheduled_times specific_dates',
  ],
]);

/** What is trained by a copy says nothing about the program, often another client's. */
function copiedPrescription(stored: unknown): unknown {
  const prescription = jsonRecordOrNull(stored);
  return prescription ? outsideProgram(prescription) : stored;
}

const CHANGED = new Map([
  ['prescription', copiedPrescription],
  ['config', sanitizeProgressionConfig],
]);

/** What a copy of a row takes over. An empty column is left out: not every one may be null. */
export const copiedColumns = (table: string, row: UnknownRecord): UnknownRecord =>
  Object.fromEntries(
    (COPIED.get(table)?.split(' ') ?? []).flatMap((name) => {
      const stored = row[name] ?? null;
      return stored === null ? [] : [[name, CHANGED.get(name)?.(stored) ?? stored]];
    }),
  );

interface Copying {
  /** The rows of a table: at least all those that are parts of the plan. */
  rowsOf(table: string): readonly UnknownRecord[] | Promise<readonly UnknownRecord[]>;
  readonly schedule: ReturnType<typeof scheduleInCopy>;
  /** Returns the id of the new row. */
  create(table: string, fields: UnknownRecord, source: UnknownRecord): string | Promise<string>;
}

/** Two colleagues may have given one number to two entries, of which a copy no longer knows the older. */
const inPlaces = (entries: readonly UnknownRecord[]): readonly UnknownRecord[] =>
  inEntryOrder(entries).map((entry, order_index) => ({ ...entry, order_index }));

/** Copies the parts of a row, and theirs, for the copy that has been made of it. */
export async function copyParts(
  table: string,
  id: unknown,
  copyId: string,
  copying: Copying,
): Promise<void> {
  for (const part of partsOf(table)) {
    const column = wholeOf(part)?.column ?? '';
    const rows = (await copying.rowsOf(part)).filter((row) => row[column] === id);
    for (const row of part === 'workout_exercises' ? inPlaces(rows) : rows) {
      const columns = copiedColumns(part, { ...row, ...copying.schedule(row) });
      const partId = await copying.create(part, { ...columns, [column]: copyId }, row);
      await copyParts(part, row.id, partId, copying);
    }
  }
}

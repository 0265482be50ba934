/** How a plan is copied, whoever does it: a new column is taken over everywhere or nowhere. */
import type { UnknownRecord } from '../core/guards';
import { jsonRecordOrNull } from '../core/json-column';
import { partsOf, wholeOf } from '../sdk/schema/references';
import type { TableName } from '../sdk/schema/tables';
import type { scheduleInCopy } from './moved-schedule';
import { outsideProgram } from './prescription';
import { sanitizeProgressionConfig } from './progression-vocabulary';
import { daysInPlaces, inEntryOrder } from './workout-order';

type Schedule = ReturnType<typeof scheduleInCopy>;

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
export function copiedColumns(table: string, row: object): UnknownRecord {
  const columns = COPIED.get(table)?.split(' ') ?? [];
  return Object.fromEntries(
    Object.entries(row).flatMap(([name, stored]: [string, unknown]) =>
      columns.includes(name) && (stored ?? null) !== null
        ? [[name, CHANGED.get(name)?.(stored) ?? stored]]
        : [],
    ),
  );
}

type PartRow = { readonly id?: unknown } & Parameters<Schedule>[0] &
  Parameters<typeof inEntryOrder>[0][number] &
  Parameters<typeof daysInPlaces>[0][number];

interface Copying {
  /** The rows of a table that name this one as what they are part of. */
  read(table: TableName, column: string, id: unknown): Promise<readonly PartRow[]>;
  readonly schedule: Schedule;
  /** Returns the id of the new row. */
  create(table: TableName, fields: UnknownRecord): string | Promise<string>;
}

/** Copies the parts of a row, and theirs, for a copy of that row. */
export async function copyParts(
  table: string,
  id: unknown,
  copyId: string,
  copying: Copying,
): Promise<void> {
  for (const part of partsOf(table)) {
    const column = wholeOf(part)?.column ?? '';
    const stored = await copying.read(part, column, id);
    // Two colleagues may have given two rows one place, and no copy tells which of them is older.
    const rows = part === 'workouts' ? daysInPlaces(stored) : inEntryOrder(stored);
    for (const [order_index, row] of rows.entries()) {
      const columns = copiedColumns(part, { ...row, ...copying.schedule(row), order_index });
      const partId = await copying.create(part, { ...columns, [column]: copyId });
      await copyParts(part, row.id, partId, copying);
    }
  }
}

/** Saves an edited structure: a template as one blob, a plan as the rows that changed. */

import { asRecord, isText, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { tableOfEntity } from '@shared/sdk/entity-channels';
import {
  parseTemplateData,
  parseTemplateDay,
  parseTemplateProgressionRules,
  parseTemplateRoot,
  serializeTemplateData,
  type TemplateExerciseData,
} from '@shared/training/template-data';
import { changedFields } from '@/lib/changed-fields';
import { hasStatus, IpcError, ipc, unwrap } from '@/lib/ipc';
import { mergeEdit } from '@/lib/merge-edit';
import { buildExpandedPlanDayPayload, buildExpandedPlanEntryPayload, planEntry } from './plan-rows';
import type { WorkoutStructure } from './structure-operations';

interface StructureRow {
  readonly entity: 'workoutTemplates' | 'workoutPlans' | 'workouts' | 'workoutExercises';
  readonly fields: UnknownRecord;
}

/** By row id, parents before their children. */
export type StructureRows = Map<string, StructureRow>;

export function templateStructure(row: unknown): WorkoutStructure {
  const { name, description, data } = asRecord(row);
  return {
    name: textOrNull(name) ?? '',
    description: isText(description) ? description : null,
    days: parseTemplateData(data),
    rules: parseTemplateProgressionRules(data),
    root: parseTemplateRoot(data),
  };
}

const templateFields = ({ name, description, days, rules, root }: WorkoutStructure) => ({
  name,
  description,
  data: serializeTemplateData(days, rules, root),
});

const entryFields = (entry: TemplateExerciseData, dayId: string) => ({
  ...buildExpandedPlanEntryPayload(entry, dayId),
  equipment_variant_id: entry.equipment_variant_id ?? null,
});

export const templateRows = (id: string, structure: WorkoutStructure): StructureRows =>
  new Map([[id, { entity: 'workoutTemplates', fields: templateFields(structure) }]]);

export function planRows(id: string, { name, description, days }: WorkoutStructure): StructureRows {
  const rows: StructureRows = new Map([
    [id, { entity: 'workoutPlans', fields: { name, description } }],
  ]);
  for (const day of days) {
    rows.set(day.id, { entity: 'workouts', fields: buildExpandedPlanDayPayload(day, id) });
    for (const entry of day.exercises) {
      rows.set(entry.id, { entity: 'workoutExercises', fields: entryFields(entry, day.id) });
    }
  }
  return rows;
}

/** A row as it is now, in the form in which this editor writes it. */
function currentFields({ entity, fields }: StructureRow, row: object): UnknownRecord {
  if (entity === 'workoutTemplates') return templateFields(templateStructure(row));
  if (entity === 'workoutExercises') return entryFields(planEntry(row), String(fields.workout_id));
  if (entity === 'workoutPlans') return { ...row };
  const day = parseTemplateDay(row, Number(fields.day_index));
  return buildExpandedPlanDayPayload(day, String(fields.workout_plan_id));
}

/** A colleague may have edited other sets or days since `before` was read. */
async function writeEdit(id: string, row: StructureRow, before: StructureRow): Promise<void> {
  const table = ipc.entity(row.entity);
  const stored = unwrap(await table.get(id));
  if (!stored) throw new IpcError('Row not found', { status: 404 });
  const latest = currentFields(row, stored);
  const edit = mergeEdit(tableOfEntity(row.entity), row.fields, before.fields, latest);
  if (edit) unwrap(await table.update(id, edit.updates, edit.lost));
}

/**
 * Writes only what differs from `stored`, so that a colleague's change to another field survives.
 * `stored` follows each write: after a failure, the next attempt resumes where this one stopped.
 */
export async function writeChangedRows(
  wanted: StructureRows,
  stored: StructureRows,
): Promise<void> {
  let removed: unknown = null;
  for (const [id, row] of wanted) {
    const table = ipc.entity(row.entity);
    const before = stored.get(id);
    if (before) {
      const changes = Object.keys(changedFields(row.fields, before.fields));
      if (changes.length > 0) {
        try {
          await writeEdit(id, row, before);
        } catch (error) {
          // A colleague has removed it, for which the edits of the others must not wait.
          if (!hasStatus(error, 404)) throw error;
          // Whoever moves another past it has lost nothing.
          if (changes.join() !== 'order_index') removed = error;
          continue;
        }
      }
    } else {
      unwrap(await table.create({ id, ...row.fields }));
    }
    stored.set(id, row);
  }
  for (const [id, { entity, fields }] of [...stored]) {
    if (wanted.has(id)) continue;
    // A day takes its exercises along, or keeps them where a colleague's edit keeps it.
    const goesAlong = entity === 'workoutExercises' && !wanted.has(String(fields.workout_id));
    if (!goesAlong) unwrap(await ipc.entity(entity).delete(id));
    stored.delete(id);
  }
  if (removed) throw removed;
}

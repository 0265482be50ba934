/** Saves an edited structure: a template as one blob, a plan as the rows that changed. */

import type { UnknownRecord } from '@shared/core/guards';
import { serializeTemplateData } from '@shared/training/template-data';
import { changedFields } from '@/lib/changed-fields';
import { IpcError, ipc, unwrap } from '@/lib/ipc';
import { buildExpandedPlanDayPayload, buildExpandedPlanEntryPayload } from './plan-rows';
import type { WorkoutStructure } from './structure-operations';

interface StructureRow {
  readonly entity: 'workoutTemplates' | 'workoutPlans' | 'workouts' | 'workoutExercises';
  readonly fields: UnknownRecord;
}

/** By row id, parents before their children. */
export type StructureRows = Map<string, StructureRow>;

export function templateRows(
  id: string,
  { name, description, days, rules, root }: WorkoutStructure,
): StructureRows {
  const fields = { name, description, data: serializeTemplateData(days, rules, root) };
  return new Map([[id, { entity: 'workoutTemplates', fields }]]);
}

export function planRows(id: string, { name, description, days }: WorkoutStructure): StructureRows {
  const rows: StructureRows = new Map([
    [id, { entity: 'workoutPlans', fields: { name, description } }],
  ]);
  for (const day of days) {
    rows.set(day.id, { entity: 'workouts', fields: buildExpandedPlanDayPayload(day, id) });
    for (const entry of day.exercises) {
      const fields = {
        ...buildExpandedPlanEntryPayload(entry, day.id),
        equipment_variant_id: entry.equipment_variant_id ?? null,
      };
      rows.set(entry.id, { entity: 'workoutExercises', fields });
    }
  }
  return rows;
}

/**
 * Writes only what differs from `stored`, so that a colleague's change to another field survives.
 * `stored` follows each write: after a failure, the next attempt resumes where this one stopped.
 */
export async function writeChangedRows(
  wanted: StructureRows,
  stored: StructureRows,
): Promise<void> {
  for (const [id, row] of wanted) {
    const table = ipc.entity(row.entity);
    const before = stored.get(id);
    if (before) {
      const changes = changedFields(row.fields, before.fields);
      const isChanged = Object.keys(changes).length > 0;
      if (isChanged && !unwrap(await table.update(id, changes))) {
        throw new IpcError('Row not found', { status: 404 });
      }
    } else {
      unwrap(await table.create({ id, ...row.fields }));
    }
    stored.set(id, row);
  }
  for (const [id, { entity }] of [...stored].reverse()) {
    if (wanted.has(id)) continue;
    unwrap(await ipc.entity(entity).delete(id));
    stored.delete(id);
  }
}

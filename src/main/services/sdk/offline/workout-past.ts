import { todayInZone } from '@shared/days/client-day';
import { pastToKeep } from '@shared/training/workout-changes';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { ChangeQueue } from './change-queue';
import { clientZone } from './past-keeping';
import type { PendingChange } from './pending-change';
import type { AfterCommit, TableCore } from './table-core';

/**
 * A workout's new rule, or its deletion, holds from today. What it asked for until then is kept,
 * whichever screen, tool or assistant makes the change. Belongs before the change itself.
 */
export function keepWorkoutPast(
  core: TableCore,
  queue: ChangeQueue,
  { id, operation, data, timestamp }: PendingChange,
  after: AfterCommit,
): void {
  if (core.table !== 'workouts') return;
  const reader = new MirrorReader(core.store);
  const workout = reader.get('workouts', id);
  const plan = workout && reader.get('workout_plans', workout.workout_plan_id ?? '');
  const rule = data && 'rrule' in data ? data.rrule : workout?.rrule;
  if (!plan || (operation !== 'delete' && (rule ?? null) === (workout.rrule ?? null))) return;

  const siblings = reader.rows('workouts', { where: { workout_plan_id: plan.id } });
  const zone = clientZone({ ...plan }, (table, key) => core.store.getRowById(table, key));
  const past = pastToKeep(workout, plan, siblings, todayInZone(zone, core.deps.now()));
  if (!past) return;
  const row = { ...past, created_at: timestamp, updated_at: timestamp };
  core.store.storeRows('workouts', [row]);
  queue.queueChange(
    { id: row.id, table: 'workouts', operation: 'insert', timestamp, retryCount: 0, data: row },
    after,
  );
  core.rowChanged(after, row.id);
}

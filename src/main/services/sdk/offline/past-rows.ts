/**
 * A new schedule, or a deletion, holds from today. What was asked for until then is kept in rows of
 * its own, whichever screen, tool or assistant makes the change.
 */
import { isAssignedPlan } from '@shared/analytics/planned-days';
import { todayInZone } from '@shared/days/client-day';
import { pastHabitToKeep } from '@shared/habits/habit-changes';
import { changesDoses, pastDosesToKeep } from '@shared/supplements/item-changes';
import { pastToKeep, rewritesPast } from '@shared/training/workout-changes';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { ChangeQueue } from './change-queue';
import { clientZone } from './past-keeping';
import type { PendingChange } from './pending-change';
import type { AfterCommit, TableCore } from './table-core';

/**
 * What a keeper may look at. The reader shows the rows as stored, so `changes` has to be compared
 * with them before the edit itself is written.
 */
interface Edit {
  readonly id: string;
  /** Null for a deletion. */
  readonly changes: MirrorRow | null;
  readonly reader: MirrorReader;
  /** The moment of the edit on the calendar of whoever a row belongs to. */
  momentOf(row: object): { readonly now: string; readonly today: string; readonly zone: string };
}

/** By the table that is edited. */
const PASTS: Readonly<Record<string, (edit: Edit) => { readonly id: string } | null>> = {
  workouts({ id, changes, reader, momentOf }) {
    const workout = reader.get('workouts', id);
    const plan = workout && reader.get('workout_plans', workout.workout_plan_id ?? '');
    // An edit that names `rrule` decides even when it clears it to null. One that leaves it out
    // falls back to the stored rule, so the comparison below finds no difference and keeps
    // nothing.
    const rule = changes && 'rrule' in changes ? changes.rrule : workout?.rrule;
    if (!plan || !isAssignedPlan(plan, plan.user_id ?? '')) return null;
    // Null and undefined count as the same rule, so clearing an empty one is no change. A deletion
    // has no `changes` and skips this test: it ends the schedule whatever the rule was.
    if (changes && (rule ?? null) === (workout.rrule ?? null)) return null;
    const siblings = reader.rows('workouts', { where: { workout_plan_id: plan.id } });
    const { today, zone } = momentOf(plan);
    return pastToKeep(workout, plan, siblings, today, zone);
  },
  supplement_plan_items({ id, changes, reader, momentOf }) {
    const item = reader.get('supplement_plan_items', id);
    const plan = item && reader.get('supplement_plans', item.plan_id ?? '');
    // A deletion passes without the dose check; an edit that leaves the doses alone needs no row.
    if (!plan || (changes && !changesDoses(item, changes))) return null;
    const siblings = reader.rows('supplement_plan_items', { where: { plan_id: plan.id } });
    const { today, zone } = momentOf(plan);
    return pastDosesToKeep(item, plan, siblings, today, zone);
  },
  habits({ id, changes, reader, momentOf }) {
    // `changes` is null for a deletion, so only edits of a habit get past the next line.
    const habit = changes && reader.get('habits', id);
    if (!habit) return null;
    const siblings = reader.rows('habits', { where: { user_id: habit.user_id } });
    return pastHabitToKeep(habit, changes, siblings, momentOf(habit));
  },
};

const editOf = (core: TableCore, id: string, changes: MirrorRow | null): Edit => ({
  id,
  changes,
  reader: new MirrorReader(core.store),
  // The day is that of the client's zone, while `now` stays in UTC: at 22:30 UTC in summer,
  // `today` in Berlin is already the next date.
  momentOf(row) {
    const now = core.deps.serverNow();
    const zone = clientZone({ ...row }, (table, key) => core.store.getRowById(table, key));
    return { now: new Date(now).toISOString(), zone, today: todayInZone(zone, now) };
  },
});

/** Belongs before the change itself, into its transaction. */
export function keepPast(
  core: TableCore,
  queue: ChangeQueue,
  { id: changed, operation, data = {}, timestamp }: PendingChange,
  after: AfterCommit,
): void {
  const { store, table } = core;
  // This reads the stored row, so once the change was written, old and new rule would be equal and
  // the past would be lost. Tables without a keeper yield undefined and stop here.
  const past = PASTS[table]?.(editOf(core, changed, operation === 'delete' ? null : data));
  if (!past) return;
  const { id } = past;
  const row = { ...past, created_at: timestamp, updated_at: timestamp };
  store.storeRows(table, [row]);
  // The kept row is an insert of its own, stored and queued under its own id, apart from the
  // change that caused it.
  queue.queueChange({ id, table, operation: 'insert', timestamp, retryCount: 0, data: row }, after);
  core.rowChanged(after, id);
}

/** The past of a plan's workouts, where an edit of the plan would change it. */
export function pastOfPlan(core: TableCore, id: string, changes: MirrorRow) {
  // Here `id` and `changes` are the plan's, not a workout's. Nothing is stored: the rows are only
  // returned.
  const { reader, momentOf } = editOf(core, id, changes);
  const plan = core.table === 'workout_plans' ? reader.get('workout_plans', id) : null;
  if (!plan || !rewritesPast(plan, changes)) return [];
  const workouts = reader.rows('workouts', { where: { workout_plan_id: id } });
  const { today, zone } = momentOf(plan);
  // Workouts with nothing to keep give null and drop out of the list.
  return workouts.flatMap((workout) => pastToKeep(workout, plan, workouts, today, zone) ?? []);
}

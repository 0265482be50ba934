import { isRecord } from '@shared/core/guards';
import { getPendingChangeTimestamps } from './bookkeeping';
import type { ConfirmedWorkoutRows } from './confirmed-workout-rows';
import type { StoreDatabase } from './connection';
import { isLater } from './instants';
import type { MirrorRow } from './rows';
import { storedChildren } from './stored-rows';

/** What turning embedded lists into rows needs from the store. */
export interface ChildStore {
  readonly db: StoreDatabase;
  readonly confirmed: ConfirmedWorkoutRows;
  getRawRowById(table: string, id: string): MirrorRow | null;
  /**
   * Stores rows of one child table and reports those that changed. A deleted row comes back only
   * with a version, or `parentsOf` it, that is no older than its deletion.
   */
  storeChildren(table: string, rows: readonly MirrorRow[], parentsOf?: ParentsOf): void;
}

/** The rows in which an embedded one has come. */
export type ParentsOf = (row: MirrorRow) => readonly (MirrorRow | undefined)[];

type Child = MirrorRow & { readonly id: string };

const EXERCISES = 'workout_session_exercises';
const SETS = 'workout_session_sets';
const ITEMS = 'supplement_plan_items';

const isChild = (value: unknown): value is Child => isRecord(value) && typeof value.id === 'string';

const childrenIn = (list: unknown): Child[] => (Array.isArray(list) ? list.filter(isChild) : []);

const isDeleted = (row: MirrorRow): boolean => Boolean(row.deleted_at);

const idsOf = (rows: readonly MirrorRow[]): string[] => rows.map(({ id }) => String(id));

const hasPending = (times: ReadonlyMap<string, string>, row: MirrorRow): boolean =>
  times.has(String(row.id));

/** Stored children by parent, with the embedded copies in place of the stored ones. */
function united(stored: readonly MirrorRow[], embedded: readonly Child[]): Child[] {
  const byId = new Map(stored.filter(isChild).map((row) => [row.id, row]));
  for (const row of embedded) byId.set(row.id, row);
  return [...byId.values()];
}

/** What every row below a session takes from it; admission finds the client by `user_id`. */
function belongingTo(
  store: ChildStore,
  session: MirrorRow,
  table: string,
  child: Child,
): MirrorRow {
  const createdAt = child.created_at ?? store.getRawRowById(table, child.id)?.created_at;
  const row: MirrorRow = {
    ...child,
    user_id: session.user_id,
    company_id: child.company_id ?? session.company_id,
  };
  if (createdAt !== undefined) row.created_at = createdAt;
  return row;
}

function exerciseRow(store: ChildStore, session: MirrorRow, exercise: Child): MirrorRow {
  const { sets: _sets, ...fields } = exercise;
  const row = belongingTo(store, session, EXERCISES, fields as Child);
  if (isDeleted(session)) {
    row.deleted_at = session.deleted_at;
    row.updated_at = session.updated_at ?? session.deleted_at;
  }
  return row;
}

function setRow(store: ChildStore, session: MirrorRow, exercise: MirrorRow, set: Child): MirrorRow {
  const row = belongingTo(store, session, SETS, set);
  if (isDeleted(exercise)) {
    row.deleted_at = exercise.deleted_at;
    row.updated_at = exercise.updated_at ?? exercise.deleted_at;
  }
  return row;
}

/**
 * Stores the exercises of sessions and the sets of exercises in their own tables. A deleted
 * session takes along everything stored below it, also what the server no longer embeds.
 */
export function extractEmbeddedWorkoutChildren(
  store: ChildStore,
  sessions: readonly MirrorRow[],
): void {
  const pendingSessions = getPendingChangeTimestamps(store.db, 'workout_sessions');
  const pendingExercises = getPendingChangeTimestamps(store.db, EXERCISES);
  const open = sessions.filter(
    (session) =>
      !hasPending(pendingSessions, session) &&
      (Array.isArray(session.exercises) || isDeleted(session)),
  );
  const storedExercises = storedChildren(
    store.db,
    EXERCISES,
    'workout_session_id',
    idsOf(open.filter(isDeleted)),
  );

  const found = open.flatMap((session) =>
    united(storedExercises.get(session.id) ?? [], childrenIn(session.exercises))
      .filter(
        (exercise) =>
          exercise.workout_session_id === session.id && !hasPending(pendingExercises, exercise),
      )
      .map((exercise) => ({
        session,
        sets: childrenIn(exercise.sets),
        exercise: exerciseRow(store, session, exercise),
      }))
      .filter(({ exercise }) => !store.confirmed.newerThan(EXERCISES, exercise)),
  );
  const exercises = found.map(({ exercise }) => exercise);
  const storedSets = storedChildren(
    store.db,
    SETS,
    'workout_session_exercise_id',
    idsOf(exercises.filter(isDeleted)),
  );
  const sets = found.flatMap(({ session, exercise, sets: embedded }) =>
    united(storedSets.get(exercise.id) ?? [], embedded)
      .filter((set) => set.workout_session_exercise_id === exercise.id)
      .map((set) => setRow(store, session, exercise, set)),
  );
  const sessionById = new Map(open.map((session) => [session.id, session]));
  const exerciseById = new Map(exercises.map((exercise) => [exercise.id, exercise]));
  const sessionOf = (exercise?: MirrorRow) => sessionById.get(exercise?.workout_session_id);
  store.storeChildren(EXERCISES, exercises, (row) => [sessionOf(row)]);
  store.storeChildren(SETS, sets, (row) => {
    const exercise = exerciseById.get(row.workout_session_exercise_id);
    return [exercise, sessionOf(exercise)];
  });
}

/** Stores the items of supplement plans and deletes those that a plan no longer lists. */
export function extractEmbeddedSupplementItems(
  store: ChildStore,
  plans: readonly MirrorRow[],
): void {
  const pendingPlans = getPendingChangeTimestamps(store.db, 'supplement_plans');
  const pendingItems = getPendingChangeTimestamps(store.db, ITEMS);
  const open = plans.filter(
    (plan) => !hasPending(pendingPlans, plan) && (Array.isArray(plan.items) || isDeleted(plan)),
  );
  const storedByPlan = storedChildren(store.db, ITEMS, 'plan_id', idsOf(open));
  const rows = open.flatMap((plan) => {
    const embedded = childrenIn(plan.items).filter((item) => item.plan_id === plan.id);
    const listed = new Set(embedded.map(({ id }) => id));
    const stored = storedByPlan.get(plan.id) ?? [];
    const taken = embedded
      .filter((item) => !hasPending(pendingItems, item))
      .map((item) => embeddedItem(plan, item, store.getRawRowById(ITEMS, item.id)));
    const dropped = stored
      .filter((item) => !listed.has(String(item.id)) && !hasPending(pendingItems, item))
      .map((item) => droppedItem(plan, item));
    return [...taken, ...dropped].filter((row) => row !== null);
  });
  const planById = new Map(open.map((plan) => [plan.id, plan]));
  store.storeChildren(ITEMS, rows, (item) => [planById.get(item.plan_id)]);
}

/** The row to store for an item in a plan's list, or null when the stored one is newer. */
function embeddedItem(plan: MirrorRow, item: Child, stored: MirrorRow | null): MirrorRow | null {
  const planStamp = plan.updated_at ?? plan.deleted_at;
  const restores = stored !== null && isDeleted(stored) && !isDeleted(item);
  let stamp = item.updated_at;
  if (isDeleted(plan)) stamp = planStamp;
  else if (restores) stamp = plan.updated_at ?? item.updated_at;
  if (isLater(stored?.updated_at, stamp)) return null;
  return isDeleted(plan) ? { ...item, deleted_at: plan.deleted_at, updated_at: planStamp } : item;
}

/** The tombstone for a stored item that its plan no longer lists, or null when it stays. */
function droppedItem(plan: MirrorRow, item: MirrorRow): MirrorRow | null {
  const stamp = plan.updated_at ?? plan.deleted_at;
  if (!stamp || isDeleted(item) || isLater(item.updated_at, stamp)) return null;
  return { ...item, updated_at: stamp, deleted_at: plan.deleted_at ?? stamp };
}

/** Course modules have no feed of their own; they arrive only inside courses. */
export function extractEmbeddedKbModules(
  store: ChildStore,
  table: string,
  courses: readonly MirrorRow[],
): void {
  if (table !== 'kb_courses') return;
  store.storeChildren(
    'kb_modules',
    courses.flatMap(({ modules }) => childrenIn(modules)),
  );
}

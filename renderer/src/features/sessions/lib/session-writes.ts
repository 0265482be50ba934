import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import type { PageFilter } from '@shared/mirror/page-query';
import type { TableRow } from '@shared/sdk/table-row';
import {
  activityEntrySnapshot,
  activityIntervalPlannedMetrics,
} from '@shared/training/activity-entry';
import { isReplaced } from '@shared/training/replaced-entry';
import { sessionActiveSeconds, sessionEndMs } from '@shared/training/session-clock';
import {
  isSessionFinished,
  normalizeStatus,
  resolveItemDisplayStatus,
} from '@shared/training/session-status';
import { toSessionExerciseView, toSessionSetView } from '@shared/training/session-views';
import { calculateTotalVolume } from '@shared/training/session-volume';
import { type EntityUpdates, ipc, unwrap, WriteSet } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereEquals, whereIn } from '@/lib/query/filters';
import { useLookupStore } from '@/stores/lookup-store';
import { loggedFigures } from './logged-figures';

export type SetRow = TableRow<'workout_session_sets'>;
export type SetUpdates = EntityUpdates<SetRow>;
/** Computed from the stored row, so that it builds on the writes before it. */
export type SetChange = (stored: SetRow) => SetUpdates;

const NEW_EXERCISE_SET_ROWS = 3;
const NEW_ACTIVITY_INTERVAL_ROWS = 1;

const sessions = () => ipc.entity('workoutSessions');
const entries = () => ipc.entity('workoutSessionExercises');
const sets = () => ipc.entity('workoutSessionSets');

const inOrder = (orderBy: string, filter: PageFilter) =>
  ({ filters: [filter], orderBy, orderDir: 'ASC' }) as const;
const ofSession = (sessionId: string) => whereEquals('workout_session_id', sessionId);
const readEntries = (sessionId: string) =>
  fetchAllEntityRows('workoutSessionExercises', inOrder('order_index', ofSession(sessionId)));

/** Every live entry with all of its sets: totals are never taken from a part. */
export async function readSessionEntries(sessionId: string) {
  const rows = await readEntries(sessionId);
  if (rows.length === 0) return [];
  const ids = rows.map(({ id }) => id);
  const ofEntries = whereIn('workout_session_exercise_id', ids);
  const [all, swaps] = await Promise.all([
    fetchAllEntityRows('workoutSessionSets', inOrder('set_number', ofEntries)),
    fetchAllEntityRows('exerciseSwapLogs', inOrder('swapped_at', ofSession(sessionId))),
  ]);
  return rows.map((row) => ({
    row,
    isReplaced: isReplaced(row, rows, swaps),
    sets: all.filter((set) => set.workout_session_exercise_id === row.id),
  }));
}

export type SessionEntry = Awaited<ReturnType<typeof readSessionEntries>>[number];
type LoggedEntry = Pick<SessionEntry, 'row' | 'sets'>;

export const volumeOf = (rows: readonly SetRow[]) =>
  calculateTotalVolume(rows.map(toSessionSetView));

export const isOpenSet = ({ status }: SetRow): boolean =>
  resolveItemDisplayStatus(status, true) === 'not_done';

/**
 * By its sets, since the client's phone leaves the status that an entry began with. After the session
 * a partly done entry counts as completed: nothing more is coming.
 */
export function entryStatusOf({ row, sets }: LoggedEntry, isFinished: boolean): string {
  // Such as an activity that was only ticked off.
  if (sets.length === 0) return row.status ?? 'pending';
  const isOpen = sets.some(isOpenSet);
  if (sets.some((set) => normalizeStatus(set.status) === 'completed'))
    return isOpen && !isFinished ? 'in_progress' : 'completed';
  return isOpen ? 'pending' : 'skipped';
}

export const loggedTimes = (rows: readonly SetRow[]) =>
  rows.flatMap((set) => set.completed_at ?? []).sort();

/** Done with its last set: a planned activity shows that day as its own. */
export function entryUpdate({ row, sets }: LoggedEntry, isFinished: boolean) {
  const status = entryStatusOf({ row, sets }, isFinished);
  if (status === row.status) return {};
  const doneAt = loggedTimes(sets).at(-1) ?? row.completed_at ?? null;
  return { status, completed_at: status === 'completed' ? doneAt : null };
}

/** On a later day than planned, a set is only entered, and nobody knows when it was done. */
function isOnlyEntered(session: TableRow<'workout_sessions'>, instant: string): boolean {
  const client = useLookupStore.getState().profiles.get(session.user_id ?? '');
  const day = localDay(instant, client?.timezone) ?? '';
  return (dateOnly(session.scheduled_date) ?? day) < day;
}

/**
 * The first logged set starts a planned session, without which it would have no duration and no
 * place in the client's activity. If that set is the one that has `changed`, the start goes with it.
 */
export function startUpdate(
  session: TableRow<'workout_sessions'>,
  logged: readonly SetRow[],
  changed?: SetRow,
) {
  const [first] = loggedTimes(logged);
  const { started_at: known = null } = session;
  // Once the client has begun, they may go on after midnight.
  const started_at = first && (known || !isOnlyEntered(session, first)) ? first : null;
  const isStartedElsewhere =
    known !== null && Date.parse(known) !== Date.parse(changed?.completed_at ?? '');
  if (isStartedElsewhere || started_at === known || isSessionFinished(session)) return {};
  return { status: started_at ? 'in_progress' : 'planned', started_at };
}

/** Whether the client is training right now. Hours after the last set, others are only entered. */
export function isUnderWay(
  session: TableRow<'workout_sessions'>,
  logged: readonly SetRow[],
  nowMs = Date.now(),
): boolean {
  if (isSessionFinished(session)) return false;
  if (session.started_at) return sessionEndMs(session, loggedTimes(logged), nowMs) === nowMs;
  return !isOnlyEntered(session, new Date(nowMs).toISOString());
}

/** Brings the stored totals in line with the sets of one entry, or of all. */
export async function writeTotals(
  sessionId: string,
  entryId?: string | null,
  withStatus = false,
  changed?: SetRow,
) {
  const all = await readSessionEntries(sessionId);
  const session = unwrap(await sessions().get(sessionId));
  if (!session) return;
  for (const entry of all.filter(({ row }) => !entryId || row.id === entryId)) {
    const volume = volumeOf(entry.sets);
    const updates = {
      ...(volume !== (finiteOrNull(entry.row.total_volume_kg) ?? 0) && { total_volume_kg: volume }),
      ...(withStatus && entryUpdate(entry, isSessionFinished(session))),
    };
    if (Object.keys(updates).length > 0) unwrap(await entries().update(entry.row.id, updates));
  }
  const allSets = all.flatMap((each) => each.sets);
  const total_volume_kg = volumeOf(allSets);
  const updates = {
    ...(total_volume_kg !== finiteOrNull(session.total_volume_kg) && { total_volume_kg }),
    ...startUpdate(session, allSets, changed),
  };
  if (Object.keys(updates).length > 0) unwrap(await sessions().update(sessionId, updates));
}

async function readSet(id: string): Promise<SetRow> {
  const stored = unwrap(await sets().get(id));
  if (!stored) throw new Error('Set not found');
  return stored;
}

export async function changeSet(
  sessionId: string,
  setId: string,
  change: SetChange,
  onStored?: (set: SetRow) => void,
) {
  const stored = await readSet(setId);
  const typed = change(stored);
  const updates = { ...typed, ...loggedFigures(stored, typed) };
  unwrap(await sets().update(setId, updates));
  onStored?.({ ...stored, ...updates });
  if ('volume_kg' in updates || 'status' in updates || 'is_warmup' in updates)
    await writeTotals(sessionId, stored.workout_session_exercise_id, 'status' in updates, stored);
}

export async function removeSet(sessionId: string, setId: string) {
  const stored = await readSet(setId);
  unwrap(await sets().delete(setId));
  await writeTotals(sessionId, stored.workout_session_exercise_id, true);
}

export type NewEntry = { exerciseId: string } | { activityType: string };

const newSet = (
  entryId: string,
  set_number: number,
  activity: string | null,
  load_display_unit?: string | false | null,
) => ({
  workout_session_exercise_id: entryId,
  set_number,
  status: 'pending',
  is_warmup: false,
  is_dropset: false,
  is_failure: false,
  ...(load_display_unit && { load_display_unit }),
  ...(activity && { planned_metrics: activityIntervalPlannedMetrics(activity) }),
});

/** Appends an entry with its first rows, and returns its id. */
export async function addEntry(sessionId: string, entry: NewEntry): Promise<string> {
  const writes = new WriteSet();
  const activity = 'activityType' in entry ? entry.activityType : null;
  const last = (await readEntries(sessionId)).at(-1);
  const id = writes.create('workoutSessionExercises', {
    workout_session_id: sessionId,
    exercise_id: 'exerciseId' in entry ? entry.exerciseId : null,
    order_index: last ? (last.order_index ?? 0) + 1 : 0,
    status: 'not_started',
    ...(activity && { exercise_snapshot: activityEntrySnapshot(activity) }),
  });
  const rowCount = activity ? NEW_ACTIVITY_INTERVAL_ROWS : NEW_EXERCISE_SET_ROWS;
  for (let number = 1; number <= rowCount; number += 1)
    writes.create('workoutSessionSets', newSet(id, number, activity));
  await writes.store();
  return id;
}

export async function addSet(sessionId: string, entryId: string) {
  const entry = (await readSessionEntries(sessionId)).find(({ row }) => row.id === entryId);
  if (!entry) throw new Error('Exercise not found');
  const number = Math.max(0, ...entry.sets.map((set) => set.set_number ?? 0)) + 1;
  const { activityType } = toSessionExerciseView(entry.row, []);
  const unit = !entry.isReplaced && entry.sets.map((set) => set.load_display_unit).find(Boolean);
  unwrap(await sets().create(newSet(entryId, number, activityType, unit)));
  await writeTotals(sessionId, entryId, true);
}

/** What ends a session. Without a set to tell how long it took, its duration stays unknown. */
export function endUpdate(
  session: TableRow<'workout_sessions'>,
  logged: readonly SetRow[],
  nowMs = Date.now(),
) {
  const endMs = sessionEndMs(session, loggedTimes(logged), nowMs);
  const seconds = sessionActiveSeconds(session, endMs);
  return {
    status: 'completed',
    completed_at: new Date(endMs).toISOString(),
    total_volume_kg: volumeOf(logged),
    ...(seconds && { duration_minutes: Math.round(seconds / 60) }),
  };
}

export async function finishSession(sessionId: string) {
  const writes = new WriteSet();
  const session = unwrap(await sessions().get(sessionId));
  if (!session || isSessionFinished(session)) return;
  const all = await readSessionEntries(sessionId);
  for (const entry of all) {
    const update = entryUpdate(entry, true);
    if (update.status === 'completed')
      writes.update('workoutSessionExercises', entry.row.id, update);
  }
  const logged = all.flatMap((entry) => entry.sets);
  writes.update('workoutSessions', sessionId, endUpdate(session, logged));
  await writes.store();
}

/*
 * Condenses a client's dated sessions into five counts and a short list of the newest completed
 * ones. Sessions are grouped by the bucket of their display status; the counts are the sizes of
 * those groups, and the list is cut from the completed group. An empty input gives zeros and an
 * empty list, not null.
 */
import type { WorkoutWindowReadout } from '@shared/activity/comparison-rail';
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull } from '@shared/core/numbers';
import { instantMs } from '@shared/days/client-day';
import { resolveSessionDisplayStatus } from '@shared/training/session-status';
import { resolveSessionDisplayName } from '@shared/training/session-views';
import type { ClientFrame } from '../client-frame';
import { nameMap } from '../name-map';
import type { DatedSession } from './adherence-bundle';

const RECENT_SESSIONS = 2;

/**
 * Several statuses share a bucket, such as failed and cancelled under abandoned. A status missing
 * here yields undefined, which voids the whole readout.
 */
const BUCKET_OF_STATUS = new Map(
  Object.entries({
    completed: 'completed',
    skipped: 'skipped',
    cancelled: 'abandoned',
    abandoned: 'abandoned',
    failed: 'abandoned',
    in_progress: 'inProgress',
    planned: 'notStarted',
    pending: 'notStarted',
    not_started: 'notStarted',
  } as const),
);

/**
 * Within a day the later start comes first, and a session without a start goes last. The id
 * settles ties, so the order doesn't depend on the input's.
 */
const newestFirst = (a: DatedSession, b: DatedSession): number =>
  compareText(b.day, a.day) ||
  (instantMs(b.started_at) ?? 0) - (instantMs(a.started_at) ?? 0) ||
  compareText(a.id, b.id);

/** Null when a session has an unknown status, which must not be counted into a wrong bucket. */
export function workoutWindowReadout(
  client: ClientFrame,
  clientContractId: string,
  sessions: readonly DatedSession[],
): WorkoutWindowReadout | null {
  const buckets = groupBy(sessions, (session) =>
    BUCKET_OF_STATUS.get(resolveSessionDisplayStatus(session)),
  );
  if (buckets.has(undefined)) return null;
  const count = (bucket: Parameters<typeof buckets.get>[0]) => buckets.get(bucket)?.length ?? 0;
  // The sort reorders the group in place, which leaves the counts untouched.
  const recent = (buckets.get('completed') ?? []).sort(newestFirst).slice(0, RECENT_SESSIONS);
  const workoutName = nameMap(
    client.reader,
    'workouts',
    recent.map((session) => session.workout_id),
  );
  return {
    clientUserId: client.userId,
    clientContractId,
    completed: count('completed'),
    skipped: count('skipped'),
    abandoned: count('abandoned'),
    inProgress: count('inProgress'),
    notStarted: count('notStarted'),
    recentSessions: recent.map((session) => {
      // Zero minutes is kept as a real duration, while a negative or non-finite one becomes null.
      const minutes = finiteOrNull(session.duration_minutes);
      return {
        id: session.id,
        name: resolveSessionDisplayName(session, workoutName(session.workout_id)),
        day: session.day,
        isRecording: session.isRecording,
        durationMinutes: minutes !== null && minutes >= 0 ? minutes : null,
      };
    }),
  };
}

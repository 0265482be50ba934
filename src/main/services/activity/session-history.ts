import { compareText } from '@shared/core/compare-text';
import { type SessionListItem, toSessionListItem } from '@shared/training/session-views';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { nameMap } from './name-map';

const dateOf = (session: SessionListItem) => session.startedAt ?? session.scheduledDate ?? '';

/**
 * The latest sessions of a client, or without a limit all of them. Started and planned ones are
 * dated by different columns, so each kind has its own query.
 */
export function sessionHistory(
  reader: MirrorReader,
  user_id: string,
  limit?: number,
): SessionListItem[] {
  const rows = [
    ...reader.rows('workout_sessions', {
      where: { user_id, started_at: { gte: '' } },
      orderBy: { started_at: 'desc' },
      limit,
    }),
    ...reader.rows('workout_sessions', {
      where: { user_id, started_at: null },
      orderBy: { scheduled_date: 'desc' },
      limit,
    }),
  ];
  const nameOf = nameMap(
    reader,
    'workouts',
    rows.map((row) => row.workout_id),
  );
  return rows
    .map((row) => toSessionListItem(row, nameOf(row.workout_id)))
    .sort((a, b) => compareText(dateOf(b), dateOf(a)))
    .slice(0, limit);
}

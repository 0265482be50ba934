import { isRecord } from '@shared/core/guards';
import type { ServerRow, SyncChangeSet } from '@shared/sdk/change-set';

const timeOf = (stamp: unknown) => Date.parse(String(stamp));

/** Rows that somebody else has just made or finished. */
export const newRows = ({ inserts, news }: SyncChangeSet): ServerRow[] =>
  inserts.filter((row) => isRecord(row) && (!news || news.includes(String(row.id))));

/** Meals that were planned first. Pulls list changed rows under `inserts`. */
export const completedMeals = (changes: SyncChangeSet): ServerRow[] =>
  newRows(changes).filter(
    (row) => row.is_completed === true && timeOf(row.updated_at) > timeOf(row.created_at),
  );

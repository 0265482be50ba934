import { isRecord, isText } from '@shared/core/guards';
import type { ServerRow, SyncChangeSet } from '@shared/sdk/change-set';

/** NaN without a readable stamp, and every comparison with that is false. */
const timeOf = (stamp: unknown): number => (isText(stamp) ? Date.parse(stamp) : Number.NaN);

/**
 * Distinguishes news from repetition. Pulls list every changed row under `inserts`: edits, the echo
 * of our own writes, and after a repair or in a new installation the rows of months.
 */
export class NewsFilter {
  readonly #seen = new Set<string>();

  constructor(private readonly since: number) {}

  /** Rows that somebody else has just created. */
  newRows(table: string, { inserts, local }: SyncChangeSet): ServerRow[] {
    return inserts
      .filter(isRecord)
      .filter((row) => !this.#isOld(row.created_at) && this.#isNews(table, row) && !local);
  }

  /** Questionnaires that somebody else has just handed in, whenever they were begun. */
  submittedResponses({ inserts, updates, local }: SyncChangeSet): ServerRow[] {
    return [...inserts, ...updates]
      .filter(isRecord)
      .filter(
        (row) =>
          isText(row.submitted_at) &&
          !this.#isOld(row.submitted_at) &&
          this.#isNews('survey_responses', row) &&
          !local,
      );
  }

  /** Completed meals that somebody else has just changed. */
  completedMeals({ inserts, updates, local }: SyncChangeSet): ServerRow[] {
    const completed = (rows: readonly ServerRow[]) =>
      rows.filter((row) => isRecord(row) && row.is_completed === true);
    if (local) {
      // Only completed ones: a meal that was planned here is still news when the client eats it.
      for (const { id } of completed([...inserts, ...updates])) this.#seen.add(`own meal:${id}`);
      return [];
    }
    const edited = completed(inserts).filter(
      ({ created_at, updated_at }) =>
        timeOf(updated_at) > timeOf(created_at) && !this.#isOld(updated_at),
    );
    return [...edited, ...completed(updates)].filter(
      ({ id, updated_at }) =>
        !this.#seen.has(`own meal:${id}`) &&
        (!isText(updated_at) || this.#isFirstSight(`meal:${id}:${updated_at}`)),
    );
  }

  #isOld(stamp: unknown): boolean {
    return timeOf(stamp) < this.since;
  }

  #isNews(table: string, { id }: ServerRow): boolean {
    return !isText(id) || this.#isFirstSight(`${table}:${id}`);
  }

  #isFirstSight(key: string): boolean {
    if (this.#seen.has(key)) return false;
    this.#seen.add(key);
    return true;
  }
}

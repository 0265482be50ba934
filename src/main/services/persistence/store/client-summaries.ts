import type { StoreDatabase } from './connection';
import { prepareOnce } from './prepared-statements';

export interface ClientSummary {
  readonly client: string;
  /** JSON. */
  readonly value: string;
  readonly timeZone: string;
  /** In milliseconds since the epoch. */
  readonly computedAt: number;
}

export const CREATE_CLIENT_SUMMARIES = `
  CREATE TABLE IF NOT EXISTS _client_summaries (
    client TEXT PRIMARY KEY,
    scope TEXT NOT NULL,
    is_current INTEGER,
    computed_at INTEGER NOT NULL,
    time_zone TEXT NOT NULL,
    value TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS _client_summaries_current ON _client_summaries (client)
    WHERE is_current = 1;
  CREATE TABLE IF NOT EXISTS _client_totals (
    subject TEXT PRIMARY KEY,
    scope TEXT NOT NULL,
    value TEXT NOT NULL
  );`;

const OUTDATE = 'UPDATE _client_summaries SET is_current = NULL WHERE is_current = 1';
const LISTED = 'client IN (SELECT value FROM json_each(?))';

/**
 * What was computed of each client, so that a start needn't compute everybody again. A change of a
 * client's rows outdates the summary in the transaction that writes them. It then still tells what
 * was known at its time, unless the client has lost rows or withdrawn a consent. The totals are the
 * last figures over many clients, and go as soon as one of them may tell too much.
 */
export class ClientSummaries {
  constructor(private readonly db: StoreDatabase) {}

  /**
   * `scope` names everything beside the client's rows on which the summaries depend. With
   * `currentSince`, only those that still hold and were computed after it.
   */
  read(scope: string, clients: readonly string[], currentSince?: number): ClientSummary[] {
    const columns = 'client, value, time_zone AS timeZone, computed_at AS computedAt';
    const known = `SELECT ${columns} FROM _client_summaries WHERE ${LISTED} AND scope = ?`;
    const list = JSON.stringify(clients);
    return currentSince === undefined
      ? prepareOnce<[string, string], ClientSummary>(this.db, known).all(list, scope)
      : prepareOnce<[string, string, number], ClientSummary>(
          this.db,
          `${known} AND is_current = 1 AND computed_at > ?`,
        ).all(list, scope, currentSince);
  }

  store(scope: string, summaries: readonly ClientSummary[]): void {
    const insert = prepareOnce(
      this.db,
      `INSERT OR REPLACE INTO _client_summaries
        (client, scope, is_current, computed_at, time_zone, value) VALUES (?, ?, 1, ?, ?, ?)`,
    );
    for (const { client, computedAt, timeZone, value } of summaries)
      insert.run(client, scope, computedAt, timeZone, value);
  }

  /** JSON, or undefined when nothing is known of the subject under this scope. */
  readTotals(scope: string, subject: string): string | undefined {
    const find = 'SELECT value FROM _client_totals WHERE subject = ? AND scope = ?';
    return prepareOnce<[string, string], { value: string }>(this.db, find).get(subject, scope)
      ?.value;
  }

  storeTotals(scope: string, subject: string, value: string): void {
    const insert = 'INSERT OR REPLACE INTO _client_totals (subject, scope, value) VALUES (?, ?, ?)';
    prepareOnce(this.db, insert).run(subject, scope, value);
  }

  outdate(clients: Iterable<string>): void {
    const list = [...clients];
    if (list.length > 0) prepareOnce(this.db, `${OUTDATE} AND ${LISTED}`).run(JSON.stringify(list));
  }

  outdateAll(): void {
    prepareOnce(this.db, OUTDATE).run();
  }

  remove(clients: Iterable<string>): void {
    const list = [...clients];
    if (list.length === 0) return;
    prepareOnce(this.db, `DELETE FROM _client_summaries WHERE ${LISTED}`).run(JSON.stringify(list));
    prepareOnce(this.db, 'DELETE FROM _client_totals').run();
  }

  clear(): void {
    this.db.exec('DELETE FROM _client_summaries; DELETE FROM _client_totals;');
  }
}

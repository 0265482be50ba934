/*
 * One query in two forms: `latestNotesOf` describes it as a `PageQuery`, and `notesByHand` runs it
 * as plain SQL. Filter, order and limit must stay the same in both, or their times can't be
 * compared.
 */
import type { StoreDatabase } from '@main/services/persistence/sdk-storage';
import type { PageQuery } from '@shared/mirror/page-query';

export const noteText = (n: number) =>
  `Note ${n}: slept well, the shoulder is better, next week one set more.`;

/** What a screen with the latest notes of one client queries. */
export const latestNotesOf = (client: string): PageQuery => ({
  limit: 50,
  orderBy: 'created_at',
  orderDir: 'DESC',
  filters: [{ field: 'user_id', type: 'text', op: 'eq', value: client }],
});

/** The same result from the bare statements. */
export function notesByHand(db: StoreDatabase | null) {
  if (!db) throw new Error('The store should be open');
  const matches = `FROM client_notes WHERE deleted_at IS NULL AND json_extract(data, '$.user_id') = ?`;
  // Counts without the limit: of 120 matching notes, `total` is 120 while `items` holds 50.
  const count = db.prepare<[string], number>(`SELECT COUNT(1) ${matches}`).pluck();
  const page = db
    .prepare<[string], string>(
      `SELECT data ${matches} ORDER BY json_extract(data, '$.created_at') DESC LIMIT 50`,
    )
    .pluck();
  // The statements are prepared once, so a call only runs them and parses the rows.
  return (client: string) => ({
    total: count.get(client),
    items: page.all(client).map((text) => JSON.parse(text)),
  });
}

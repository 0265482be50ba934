/**
 * What it costs to bring a large table into the mirror: the whole path of a pulled page, over the
 * same pages read and inserted by hand, into an encrypted file like ours.
 */
import { join } from 'node:path';
import { openConnection } from '@main/services/persistence/mirror/open-connection';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import {
  createBookkeepingTables,
  ensureCatalogueTables,
} from '@main/services/persistence/store/layout';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { type Figure, figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { uuid } from './measuring/sample-values';
import { compare } from './measuring/times';

const TABLE = 'metric_entries';
const ROUNDS = 16;
const PAGES = 5;
const PAGE_ROWS = 1000;
const CLIENTS = 2000;
const KEYS = ['body_weight', 'mood', 'sleep_hours', 'stress_level', 'waist_circumference'];

/** Clients measure in any order, so that their rows are spread all over the indexes. */
function entry(n: number) {
  const at = new Date(Date.UTC(2026, 0, 1) + n * 1000).toISOString();
  // 7919 and 2,000 have no common factor, so any 2,000 successive rows name each client once, in a
  // scattered order: row 0 belongs to client 0, row 1 to client 1919 and row 2 to client 1838.
  const client = uuid(2, (n * 7919) % CLIENTS);
  return {
    id: uuid(1, n),
    user_id: client,
    company_id: uuid(3, 0),
    metric_key: KEYS[n % KEYS.length],
    value_number: n % 100,
    unit: 'kg',
    source_type: 'manual',
    measured_at: at,
    created_by: client,
    created_at: at,
    updated_at: at,
    deleted_at: null,
    sync_version: 1,
  };
}

/** The server's responses, ready to be sent; each round brings the next few. */
const answers = Array.from({ length: ROUNDS * PAGES }, (_, page) => {
  // The number after the bar is the index of the page to send next. Page 0 hands out 1, and page 4
  // hands out 5 but says that there is no more, which ends a pull after five pages and lets the
  // next one go on at page 5.
  const cursor = `2026-01-01T00:00:00Z|${page + 1}`;
  return JSON.stringify({
    data: Array.from({ length: PAGE_ROWS }, (_, n) => entry(page * PAGE_ROWS + n)),
    cursor,
    next_cursor: cursor,
    has_more: (page + 1) % PAGES !== 0,
  });
});

/**
 * A request without a cursor gets page 0. The response is made anew for each request, since a body
 * can be read only once.
 */
const answerTo = (address: URL) =>
  new Response(answers[Number(address.searchParams.get('cursor')?.split('|')[1] ?? 0)]);

function storeByHand(file: string) {
  const db = openConnection(file, 'key');
  createBookkeepingTables(db);
  ensureCatalogueTables(db);
  // The statement is prepared once and reused for each row, so its parsing doesn't count against
  // the rounds.
  const upsert = db.prepare(
    `INSERT INTO ${TABLE} (id, data, updated_at, deleted_at) VALUES (?, ?, ?, ?)
      ON CONFLICT (id) DO UPDATE SET data = excluded.data, updated_at = excluded.updated_at,
        deleted_at = excluded.deleted_at, _indexed_at = datetime('now')`,
  );
  const keep = db.prepare(
    `INSERT OR REPLACE INTO _sync_cursors (table_name, cursor) VALUES ('${TABLE}', ?)`,
  );
  // The rows of a page and its cursor share one transaction, so there is one commit for 1,000
  // rows, and the cursor can't move ahead of rows that failed to be written.
  const store = db.transaction((rows: readonly ReturnType<typeof entry>[], cursor: string) => {
    for (const row of rows) upsert.run(row.id, JSON.stringify(row), row.updated_at, row.deleted_at);
    keep.run(cursor);
  });
  return {
    // Round 2 takes pages 10 to 14. The text is parsed from a response here as well, so that the
    // comparison includes the cost of reading the JSON.
    async pull(round: number) {
      for (let page = round * PAGES; page < (round + 1) * PAGES; page += 1) {
        const { data, cursor } = await new Response(answers[page]).json();
        store(data, cursor);
      }
    },
    close: () => db.close(),
  };
}

export const run = (): Promise<readonly Figure[]> =>
  onStandInDesktop(async ({ app }) => {
    const { fetch } = globalThis;
    // The replacement is in place before initialize, so requests made from there on are answered
    // from memory and no network time enters the figure. The original comes back once both
    // databases are closed.
    globalThis.fetch = async (address) => answerTo(new URL(String(address)));
    mainSdkService.setUserId(uuid(2, 0));
    mainSdkService.setCompanyId(uuid(3, 0));
    await mainSdkService.initialize({ authToken: 'token', userRoles: ['owner'] });
    const byHand = storeByHand(join(app.userData, 'by-hand.db'));
    const times = await compare(
      ROUNDS,
      () => mainSdkService.getOfflineRepo(TABLE).pullFromServer(),
      byHand.pull,
    );
    const stored = sdkStorage.getMetadata(TABLE).rowCount;
    // All 80 pages must have arrived, which makes 80,000 rows. A pull that stopped early would
    // otherwise pass for a fast one.
    if (stored !== answers.length * PAGE_ROWS) throw new Error(`Only ${stored} rows have arrived`);
    byHand.close();
    mainSdkService.clear();
    sdkStorage.close();
    globalThis.fetch = fetch;
    return [figure(`${PAGES} pulled pages of 1,000 rows`, times, { limit: 1.5 })];
  });

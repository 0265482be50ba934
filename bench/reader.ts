/**
 * The mirror's lists and its reader on 100,000 rows. The page and the aggregate are compared with
 * hand-written SQL on a matching index, the scan's longest stall with reading the table at once.
 */
import { installHealthProtection } from '@main/services/persistence/health/install';
import { buildSqlPage } from '@main/services/persistence/query/page-query';
import { mirrorReader } from '@main/services/persistence/reader/mirror-reader';
import {
  type MirrorRow,
  type StoreDatabase,
  sdkStorage,
} from '@main/services/persistence/sdk-storage';
import { z } from 'zod';
import { type Figure, figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { instant, list, uuid } from './measuring/sample-values';
import { compare, longestStall, median, milliseconds } from './measuring/times';

/**
 * Must stay a multiple of 1,000: `fill` writes whole batches of that size, and `scanStall` expects
 * exactly this many rows.
 */
const ROWS = 100_000;
const CLIENTS = 500;
const TRAINER = uuid(4, 0);
const STATUSES = ['todo', 'in_progress', 'review', 'done'];

/**
 * Wraps around, so `client(500)` is `client(0)` again. Each client owns 200 of the 100,000 rows in
 * either table.
 */
const client = (n: number) => uuid(2, n % CLIENTS);
/**
 * SQLite uses an index on an expression only if the query repeats that expression, so all
 * hand-written queries build it here in one form.
 */
const field = (name: string) => `json_extract(data, '$.${name}')`;

const task = (n: number): MirrorRow => ({
  id: uuid(1, (n * 7919) % ROWS),
  company_id: uuid(3, 0),
  client_id: client(n),
  title: `Review the plan, week ${n}`,
  description: 'Look at the last sessions and adjust the volume where it has stalled.',
  status: STATUSES[n % STATUSES.length],
  due_date: instant((n % 997) * 1440).slice(0, 10),
  created_at: instant(n),
  updated_at: instant(n),
});

/**
 * The key changes every 500 rows: 0 to 499 are weights, 500 to 999 steps. Each client thus gets
 * 100 of both. With `n % 2` a client would have only one kind, since 500 is even.
 */
const measurement = (n: number): MirrorRow => ({
  id: uuid(5, n),
  company_id: uuid(3, 0),
  user_id: client(n),
  metric_key: Math.floor(n / CLIENTS) % 2 === 0 ? 'body_weight' : 'steps',
  source_type: 'manual',
  measured_at: instant(n),
  value_number: n % 100,
  updated_at: instant(n),
});

function fill(table: string, row: (n: number) => MirrorRow): void {
  for (let from = 0; from < ROWS; from += 1000) {
    sdkStorage.storeServerRows(
      table,
      list(1000, (n) => row(from + n)),
    );
  }
}

function taskPage(db: StoreDatabase) {
  // With INDEXED BY, SQLite refuses the statement if it can't use that index. The comparison can't
  // quietly turn into one against a full table scan.
  const matches = `FROM tasks INDEXED BY idx_tasks_je_status_due_date
    WHERE deleted_at IS NULL AND ${field('status')} = 'todo'`;
  const count = db.prepare(`SELECT COUNT(1) ${matches}`);
  const page = db
    .prepare<[], string>(`SELECT data ${matches} ORDER BY ${field('due_date')} LIMIT 50`)
    .pluck();
  return compare(
    100,
    () => {
      // Built inside the timed function, so compiling the query counts as part of the store's
      // work. No limit is passed here, so the sides stay comparable only while the builder's
      // default matches the 50 of the hand-written query.
      const built = buildSqlPage('tasks', {
        filters: [{ field: 'status', type: 'enum', op: 'eq', value: 'todo' }],
        orderBy: 'due_date',
        orderDir: 'ASC',
      });
      // Without a compiled page there would be nothing to time, so the run stops instead of
      // reporting a figure.
      if (!built) throw new Error('The page should compile');
      return sdkStorage.getPageSql('tasks', built);
    },
    () => [count.get(), page.all().map((text) => JSON.parse(text))],
  );
}

function averages(db: StoreDatabase) {
  const byHand = db.prepare(`SELECT ${field('metric_key')}, avg(${field('value_number')})
    FROM metric_entries WHERE deleted_at IS NULL AND ${field('user_id')} = ? GROUP BY 1`);
  const row = z.object({ metric_key: z.string(), mean: z.number() });
  // Starts at client 1 because `run` denies sharing for client 0. Both sides ask for the same
  // client in the same round.
  return compare(
    400,
    (round) =>
      mirrorReader.aggregate({
        from: { metric_entries: { user_id: client(round + 1) } },
        sql: 'SELECT metric_key, avg(value_number) AS mean FROM metric_entries GROUP BY 1',
        row,
      }),
    (round) => byHand.all(client(round + 1)),
  );
}

async function scanStall() {
  const stalls: number[] = [];
  for (let round = 0; round < 3; round += 1) {
    let rows = 0;
    const scan = async () => {
      for await (const page of mirrorReader.scan('tasks')) rows += page.length;
    };
    stalls.push(await longestStall(scan));
    // A scan that ended early would show a short stall and look good, so the count must be
    // complete. It starts again at 0 in each round.
    if (rows !== ROWS) throw new Error(`The scan returned ${rows} rows`);
  }
  // The bare time is one reading of the whole table in a single call. With the limit of 0.15 used
  // below, the longest stall may take 15 percent of it.
  return { ours: median(stalls), bare: await milliseconds(() => sdkStorage.getRows('tasks')) };
}

export const run = () =>
  onStandInDesktop(async (): Promise<readonly Figure[]> => {
    installHealthProtection();
    await sdkStorage.initialize();
    sdkStorage.bindOwner(TRAINER);
    const db = sdkStorage.connection;
    if (!db) throw new Error('The store should be open');
    fill('tasks', task);
    fill('metric_entries', measurement);
    // In a real company, some client has always withdrawn a consent.
    const sharingDenied = [`${client(0)}/body`];
    // The row carries the id of the bound owner, and is stored before the first figure, so all
    // three are measured with the denial in place.
    sdkStorage.storeRows('_legal_health_state', [{ id: TRAINER, sharingDenied }]);
    const figures = [
      figure('a filtered, ordered page of 100,000 tasks', await taskPage(db), { limit: 2 }),
      figure("a client's aggregate beside a withdrawal", await averages(db), { limit: 3 }),
      figure('longest stall of a scan of 100,000 rows', await scanStall(), {
        limit: 0.15,
        bare: 'read at once',
      }),
    ];
    sdkStorage.close();
    return figures;
  });

/**
 * What the store adds to the bare engine. Each figure is the store's time over the time of the
 * same work written by hand, on the same connection to the same encrypted file.
 */
import { installHealthProtection } from '@main/services/persistence/health/install';
import { buildSqlPage } from '@main/services/persistence/query/page-query';
import {
  type MirrorRow,
  type StoreDatabase,
  sdkStorage,
} from '@main/services/persistence/sdk-storage';
import { type Figure, figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { instant, list, uuid } from './measuring/sample-values';
import { compare } from './measuring/times';

/**
 * This and `PROFILES` must be multiples of `PAGE`, because `fill` writes only full pages.
 */
const METRICS = 100_000;
const PROFILES = 5_000;
const PAGE = 1_000;
const KEYS = ['weight', 'body_fat', 'waist', 'sleep_hours', 'mood'];

/**
 * A higher revision keeps the id and changes the value and `updated_at`: row 123 has 12.3, and
 * 14.3 at revision 2. The key changes every 5,000 rows, so each person gets all five keys, four
 * times each. With `n % 5` a person would have just one, as 5,000 is divisible by 5.
 */
const metric = (n: number, revision = 0): MirrorRow => ({
  id: uuid(1, n),
  user_id: uuid(2, n % PROFILES),
  company_id: uuid(3, 0),
  metric_key: KEYS[Math.floor(n / PROFILES) % KEYS.length],
  measured_at: instant(n),
  value_number: (n % 1000) / 10 + revision,
  value_text: null,
  unit: 'kg',
  source_type: 'manual',
  source_id: null,
  notes: null,
  created_by: uuid(2, n % PROFILES),
  created_at: instant(n),
  updated_at: instant(n + revision),
  deleted_at: null,
});

/**
 * Shares its ids with the `user_id` of the metrics, so each metric belongs to a stored profile.
 */
const profile = (n: number): MirrorRow => ({
  id: uuid(2, n),
  company_id: uuid(3, 0),
  unit_system: 'metric',
  show_unverified_foods: false,
  email: `client${n}@example.org`,
  first_name: `First${n % 97}`,
  last_name: `Last${n % 89}`,
  full_name: `First${n % 97} Last${n % 89}`,
  timezone: 'Europe/Berlin',
  language: 'de',
  height_cm: '180.5',
  weight_kg: '80.2',
  is_coach: false,
  marketing_consent: true,
  fitness_goals: ['strength', 'health'],
  created_at: instant(n),
  updated_at: instant(n),
  deleted_at: null,
});

/**
 * The counterpart to the store's own writing: one prepared statement, run for each row within one
 * transaction. Without the transaction each row would be committed on its own, and the bare side
 * would look far slower than it can be.
 */
function upsertByHand(db: StoreDatabase, table: string) {
  const upsert = db.prepare(
    `INSERT INTO "${table}" (id, data, updated_at, deleted_at) VALUES (?, ?, ?, ?)
      ON CONFLICT (id) DO UPDATE SET data = excluded.data, updated_at = excluded.updated_at,
        deleted_at = excluded.deleted_at, _indexed_at = datetime('now')`,
  );
  return db.transaction((rows: readonly MirrorRow[]) => {
    for (const row of rows) {
      upsert.run(row.id, JSON.stringify(row), row.updated_at, row.deleted_at);
    }
  });
}

function fill(): void {
  for (let from = 0; from < METRICS; from += PAGE) {
    sdkStorage.storeServerRows(
      'metric_entries',
      list(PAGE, (n) => metric(from + n)),
    );
  }
  for (let from = 0; from < PROFILES; from += PAGE) {
    sdkStorage.storeServerRows(
      'profiles',
      list(PAGE, (n) => profile(from + n)),
    );
  }
}

async function measure(db: StoreDatabase): Promise<readonly Figure[]> {
  const byHand = upsertByHand(db, 'metric_entries');
  // Otherwise the engine writes its log back every few turns, now on one side, now on the other.
  const emptyLog = () => void db.pragma('wal_checkpoint(TRUNCATE)');
  // 7 and 90 share no factor, so the first 90 numbers pick 90 different pages. Number 13 gives 91
  // % 90, page 1, rows 1,000 to 1,999, at revision 14. The revision is at least 1, so each row
  // really differs from the filled one.
  const changedPage = (round: number) =>
    list(PAGE, (n) => metric(((round * 7) % 90) * PAGE + n, round + 1));
  // Begins behind the filled rows: page 0 starts at row 100,000, page 1 at 101,000.
  const newPage = (round: number) => list(PAGE, (n) => metric(METRICS + round * PAGE + n));
  const changed = await compare(
    40,
    (round) => sdkStorage.storeServerRows('metric_entries', changedPage(2 * round)),
    (round) => byHand(changedPage(2 * round + 1)),
    emptyLog,
  );
  // Even numbers go to the store and odd ones to the hand-written side. If both took the same
  // page, the second would find its rows already there and update instead of insert.
  const added = await compare(
    40,
    (round) => sdkStorage.storeServerRows('metric_entries', newPage(2 * round)),
    (round) => byHand(newPage(2 * round + 1)),
    emptyLog,
  );

  // Asks for 20 neighbouring people: round 0 takes 0 to 19, round 249 takes 4,980 to 4,999, and
  // round 250 starts over. Each has at least four weights, so 80 or more rows match and the page
  // of 50 is full.
  const query = (round: number) =>
    buildSqlPage('metric_entries', {
      offset: 0,
      limit: 50,
      orderBy: 'measured_at',
      orderDir: 'DESC',
      filters: [
        {
          field: 'user_id',
          type: 'text',
          op: 'in',
          value: list(20, (n) => uuid(2, (round * 20 + n) % PROFILES)),
        },
        { field: 'metric_key', type: 'text', op: 'eq', value: 'weight' },
      ],
    });
  // Only the SQL text of this query is used. Its statements can serve every round because the
  // values change but the number of ids stays at 20.
  const bare = query(0);
  if (!bare) throw new Error('The page should compile');
  const count = db.prepare<unknown[]>(bare.countSql).pluck();
  const page = db.prepare<unknown[], string>(bare.sql).pluck();
  const paged = await compare(
    1000,
    (round) => {
      const built = query(round);
      if (built) sdkStorage.getPageSql('metric_entries', built);
    },
    (round) => {
      // The order must follow the placeholders: first the 20 ids, then the key, and for the page
      // also limit and offset. The count takes no such pair.
      const values = [...list(20, (n) => uuid(2, (round * 20 + n) % PROFILES)), 'weight'];
      count.get(...values);
      for (const text of page.all(...values, 50, 0)) JSON.parse(text);
    },
  );

  const point = db
    .prepare<[string], string>('SELECT data FROM profiles WHERE id = ? AND deleted_at IS NULL')
    .pluck();
  // 37 shares no factor with 5,000, so these are 1,000 different profiles in scattered order: 136
  // leads to 5,032 and so to profile 32.
  const ids = list(1000, (n) => uuid(2, (n * 37) % PROFILES));
  const byId = await compare(
    60,
    () => {
      for (const id of ids) sdkStorage.getRowById('profiles', id);
    },
    () => {
      // A missing row gives undefined, which the fallback text turns into null instead of a
      // parsing error.
      for (const id of ids) JSON.parse(point.get(id) ?? 'null');
    },
  );
  return [
    figure('storing 1,000 changed server rows', changed, { limit: 2 }),
    figure('storing 1,000 new server rows', added, { limit: 2 }),
    figure('a filtered and ordered page of 50 rows', paged, { limit: 1.5 }),
    figure('1,000 rows by id', byId, { limit: 3 }),
  ];
}

export const run = () =>
  onStandInDesktop(async () => {
    installHealthProtection();
    await sdkStorage.initialize();
    sdkStorage.bindOwner(uuid(2, 0));
    const db = sdkStorage.connection;
    if (!db) throw new Error('The store should be open');
    fill();
    const figures = await measure(db);
    sdkStorage.close();
    return figures;
  });

/**
 * What a screen waits for beyond the database: a page of 50 rows through the entity channel,
 * copied on its way as between processes, over the bare statements read by hand.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { registerSdkEntityHandlers } from '@main/services/ipc/entity-handlers';
import { setLogSink } from '@main/services/logger';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';

/**
 * Spread over 50 clients this gives each 100 notes, so a page of 50 is half of what matches.
 */
const NOTES = 5_000;
const CLIENTS = 50;
const ROUNDS = 400;

/**
 * Pads both numbers with zeros to the length of a UUID: `uuid(2, 7)` is
 * `00000002-0000-4000-8000-000000000007`.
 */
const uuid = (kind: number, n: number) =>
  `${String(kind).padStart(8, '0')}-0000-4000-8000-${String(n).padStart(12, '0')}`;

/**
 * Takes the index second because `Array.from` passes the element first. Notes are a minute apart,
 * so ordering by `created_at` has no ties.
 */
const note = (_: unknown, n: number) => {
  const written = new Date(Date.UTC(2026, 0, 1) + n * 60_000).toISOString();
  return {
    id: uuid(1, n),
    company_id: uuid(3, 0),
    user_id: uuid(2, n % CLIENTS),
    created_by: uuid(2, 0),
    content: `Note ${n}: slept well, the shoulder is better, next week one set more.`,
    created_at: written,
    updated_at: written,
    deleted_at: null,
  };
};

/**
 * Sorts the given array in place. With an even count it takes the upper of the two middle values,
 * index 200 of 400, and an empty array gives NaN.
 */
const median = (values: number[]): number =>
  values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

async function milliseconds(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export async function run() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-bridge-'));
  const desktop = createStandInDesktop();
  // Points the desktop at a temporary folder before it is installed and the SDK starts, so the
  // database is created there and can be deleted afterwards.
  desktop.app.userData = folder;
  const uninstall = installDesktop(desktop);
  const releaseLog = setLogSink(() => undefined);
  try {
    mainSdkService.setUserId(uuid(2, 0));
    mainSdkService.setCompanyId(uuid(3, 0));
    await mainSdkService.initialize({ authToken: 'token', userRoles: ['owner'] });
    // Timed once and reported in the note; it has no influence on the ratio.
    const registered = await milliseconds(registerSdkEntityHandlers);
    sdkStorage.storeServerRows('client_notes', Array.from({ length: NOTES }, note));

    const db = sdkStorage.connection;
    if (!db) throw new Error('The store should be open');
    // Shared by the count and the page, so that the total and the items follow the same condition.
    const matches = `FROM client_notes WHERE deleted_at IS NULL AND json_extract(data, '$.user_id') = ?`;
    const count = db.prepare<[string], number>(`SELECT COUNT(1) ${matches}`).pluck();
    const page = db
      .prepare<[string], string>(
        `SELECT data ${matches} ORDER BY json_extract(data, '$.created_at') DESC LIMIT 50`,
      )
      .pluck();

    // The least work that yields the same answer: one count, one page and the parsing of its 50
    // rows.
    const byHand = (client: string) => ({
      total: count.get(client),
      items: page.all(client).map((text) => JSON.parse(text)),
    });
    // Mirrors the filter, order and limit of the statements above. If one side changes, the other
    // has to follow, or the ratio compares different work.
    const asked = (client: string) =>
      desktop.requests.invoke('clientNotes:getPageAdvanced', {
        limit: 50,
        orderBy: 'created_at',
        orderDir: 'DESC',
        filters: [{ field: 'user_id', type: 'text', op: 'eq', value: client }],
      });

    const ours: number[] = [];
    const bare: number[] = [];
    // Each client's turn comes eight times in 400 rounds. Both ways are timed in the same round
    // for the same client, so a slow spell of the machine tends to hit both.
    for (let round = 0; round < ROUNDS; round += 1) {
      const client = uuid(2, round % CLIENTS);
      bare.push(await milliseconds(() => byHand(client)));
      ours.push(await milliseconds(() => asked(client)));
    }
    const [whole, statement] = [median(ours), median(bare)];
    return [
      {
        name: 'a page of 50 rows through the entity channel, over the bare statements',
        ratio: whole / statement,
        limit: 2.5,
        note: `${whole.toFixed(3)} ms to ${statement.toFixed(3)} ms; all channels registered in ${registered.toFixed(0)} ms`,
      },
    ];
  } finally {
    // Runs after a failure too. The store is closed before its folder is removed, since an open
    // database file can block the deletion on Windows.
    mainSdkService.clear();
    sdkStorage.close();
    releaseLog();
    uninstall();
    rmSync(folder, { recursive: true, force: true });
  }
}

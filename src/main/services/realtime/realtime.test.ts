import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import type { StandInWindow } from '../../platform/testing/stand-in-windows';

let app: RunningMain;
let main: StandInWindow;
let trainer: string;
let realtime: import('./mqtt-realtime-service').MqttRealtimeService;
let sdkStorage: typeof import('../persistence/sdk-storage').sdkStorage;

beforeAll(async () => {
  app = await runMain();
  trainer = app.server.account('trainer').userId;
  main = await app.signIn('trainer');
  realtime = (await import('./mqtt-realtime-service')).getMqttRealtimeService();
  ({ sdkStorage } = await import('../persistence/sdk-storage'));
  await connected(1);
});
afterAll(() => app.release());
beforeEach(() => {
  app.server.faults.clear();
  app.server.journal.clear();
});

/**
 * Waits for a total, not for a new event: callers read the count before they break the link, then
 * wait for one more.
 */
const connected = (times: number) =>
  vi.waitFor(() => expect(main.page.received('realtime:connected')).toHaveLength(times), 5_000);
const hint = (body: unknown) => app.server.broker.publish(trainer, 'sync-hints', body);

const DOSES = 'supplement_completions';
const isTaken = (dose: string) => sdkStorage.getRawRowById(DOSES, dose) !== null;
/**
 * Writes straight to the server's database, for the client and company of the first contract in
 * the mirror, so the app learns of the dose only through its sync.
 */
function takeDose(): string {
  const [contract] = sdkStorage.getRows('client_contracts');
  const { client_id: user_id, company_id } = contract ?? expect.unreachable();
  return String(app.server.database.write(DOSES, { user_id, company_id }).id);
}

describe('a hint', () => {
  it('that arrives during its table’s pull leads to one more, however many arrive', async () => {
    const pull = 'GET /api/v1/sync/habits';
    let release = () => {};
    const until = new Promise<void>((resolve) => {
      release = resolve;
    });
    // The first pull is held open until `release`, so that the three later hints surely find the
    // table in flight.
    app.server.faults.next(pull, { after: until });
    hint({ t: 'habits', op: 'updated' });
    await app.server.journal.arrived(pull);
    const changes = () =>
      main.page
        .received('realtime:change')
        .filter((change) => JSON.stringify(change).includes('"habits"'));
    const told = changes().length;
    // Each hint must be through its debounce before the next is sent. Sent together, the three
    // would merge into one there, and the test would say nothing about hints that pile up behind a
    // pull.
    for (let more = 1; more <= 3; more += 1) {
      hint({ t: 'habits', op: 'updated' });
      await vi.waitFor(() => expect(changes()).toHaveLength(told + more), 15_000);
    }
    release();
    // The held pull and its one follow-up make two. Waiting for idle before the count gives a
    // wrong third one the time to show.
    await app.server.journal.ended(pull, 2);
    await app.server.journal.idle();
    expect(app.server.journal.of(pull)).toHaveLength(2);
  });

  it('with several operations for one table is emitted once, as the strongest', async () => {
    // All three fall into one debounce window: 'updated' ranks 1, 'CREATED' is lower-cased and
    // ranks 2, and the unknown 'batch_sync' counts as an update, so the create is kept and reaches
    // the page as INSERT.
    for (const op of ['updated', 'CREATED', 'batch_sync']) hint({ t: 'phases', op });
    const told = await vi.waitFor(() => {
      const changes = main.page.received('realtime:change').map((change) => JSON.stringify(change));
      const phases = changes.filter((change) => change.includes('"phases"'));
      expect(phases).not.toEqual([]);
      return phases;
    }, 15_000);
    expect(told).toHaveLength(1);
    expect(told[0]).toContain('"INSERT"');
  });

  it('of a dose that was undone removes it at once', async () => {
    const id = randomUUID();
    sdkStorage.storeServerRows('supplement_completions', [
      { id, updated_at: '2026-01-01T00:00:00Z' },
    ]);
    hint({ t: 'supplement_completions', op: 'updated', did: id });
    hint({ t: 'supplement_completions', op: 'deleted', did: id });
    await vi.waitFor(() =>
      expect(sdkStorage.getRawRowById('supplement_completions', id)).toBeNull(),
    );
    // The whole list is compared, so it also proves that nothing else about this table has reached
    // the page by then.
    expect(main.page.received('sync:changes:supplement_completions')).toEqual([
      { inserts: [], updates: [], deletes: [id] },
    ]);
  });

  it('of a dose that was undone outruns the page that still has it', async () => {
    const { database, faults, journal } = app.server;
    const { mainSdkService } = await import('../sdk/main-sdk-service');
    const pull = 'GET /api/v2/staff/sync/supplement-completions';
    const dose = takeDose();
    let release = () => {};
    const after = new Promise<void>((resolve) => {
      release = resolve;
    });
    faults.next(pull, { after });
    // Started directly rather than by a hint, so that the test holds the promise and knows when
    // the late page has been dealt with.
    const pulled = mainSdkService.getOfflineRepo(DOSES).pullFromServer();
    await journal.arrived(pull);
    // The server has read its page before it answers another request.
    await mainSdkService.getOfflineRepo('habits').pullFromServer();
    // The page was read while the dose still existed, so from here on its answer is out of date.
    database.remove(DOSES, dose);
    hint({ t: DOSES, op: 'deleted', did: dose });
    // The deletion has to be handled before the page is released; otherwise the page could simply
    // come first, and the test would pass without the race.
    await vi.waitFor(() =>
      expect(JSON.stringify(main.page.received(`sync:changes:${DOSES}`))).toContain(dose),
    );
    release();
    await pulled;
    expect(isTaken(dose)).toBe(false);
  });

  it('that is malformed is dropped, and the next one handled', async () => {
    for (const body of ['{', [], { t: 7 }, { t: '__health_purge' }, { t: 'no_such_table' }])
      hint(body);
    // Serves as a marker: it is published last, so its arrival shows that the bad hints before it
    // were taken and did not stop the handling.
    app.server.broker.publish(trainer, 'clock', { now: 1 });
    await vi.waitFor(() => expect(main.page.received('realtime:clock')).toEqual([{ now: 1 }]));
  });
});

it('an order to forget health data removes only the given categories of that client', async () => {
  const [client, other] = [randomUUID(), randomUUID()];
  const entry = (user_id: string, metric_key: string) => ({
    id: randomUUID(),
    user_id,
    metric_key,
    company_id: app.server.companyId,
    updated_at: '2026-01-01T00:00:00Z',
  });
  const weight = entry(client, 'body_weight');
  const deleted = { ...entry(client, 'body_weight'), deleted_at: '2026-01-01T00:00:00Z' };
  const kept = [
    entry(client, 'heart_rate'),
    entry(client, 'metric_mood'),
    entry(other, 'body_weight'),
  ];
  sdkStorage.storeServerRows('metric_entries', [weight, deleted, ...kept]);
  // The number among the categories must not spoil the valid one beside it. 'body' covers
  // `body_weight`, but neither `heart_rate` nor `metric_mood`.
  hint({ t: '__health_purge', puid: client, pcats: ['body', 3] });
  const isThere = ({ id }: { id: string }) =>
    sdkStorage.getRawRowById('metric_entries', id) !== null;
  await vi.waitFor(() => expect(isThere(weight)).toBe(false));
  // The row that carries `deleted_at` has to be gone as well, while the other client's weight
  // stays.
  expect([deleted, ...kept].map(isThere)).toEqual([false, true, true, true]);
});

describe('a lost link', () => {
  /** No pull tells that a dose was undone, only the message that the broker keeps meanwhile. */
  async function doseToUndo(): Promise<string> {
    const dose = takeDose();
    // The dose must be in the mirror first, or its later absence would prove nothing.
    await vi.waitFor(() => expect(isTaken(dose)).toBe(true), 5_000);
    return dose;
  }

  it('reconnects with a fresh token, and receives what was published meanwhile', async () => {
    const dose = await doseToUndo();
    const before = main.page.received('realtime:connected').length;
    // One refusal makes the first retry fail, which takes the count to attempt 2. That retry comes
    // after 2,000 ms ± 20%, at most 2.4 s, so the 5 s allowed below are enough.
    app.server.broker.refusals = 1;
    app.server.broker.cutLinks();
    await vi.waitFor(() =>
      expect(realtime.getConnectionState()).toMatchObject({ status: 'reconnecting', attempt: 1 }),
    );
    app.server.database.remove(DOSES, dose);
    await vi.waitFor(
      () => expect(realtime.getConnectionState()).toMatchObject({ attempt: 2 }),
      5_000,
    );
    // Doesn't wait for the second delay of 3.2 to 4.8 s: a manual reconnect cancels the timer and
    // connects at once.
    await realtime.reconnect();
    await connected(before + 1);
    await vi.waitFor(() => expect(isTaken(dose)).toBe(false));
  });

  it.each([
    ['the machine wakes up', () => app.desktop.power.emit('resume')],
    ['the machine joins another network', () => app.desktop.changeNetwork()],
  ])('that still looks alive is replaced when %s', async (_, event) => {
    const dose = await doseToUndo();
    const before = main.page.received('realtime:connected').length;
    // A muted link doesn't close, so no `close` event starts a reconnection; only the event under
    // test can bring the new link in time.
    app.server.broker.muteLinks();
    app.server.database.remove(DOSES, dose);
    event();
    await connected(before + 1);
    await vi.waitFor(() => expect(isTaken(dose)).toBe(false));
  });

  it('without a network costs no attempt', async () => {
    app.desktop.online = false;
    app.server.broker.cutLinks();
    await vi.waitFor(() =>
      expect(main.page.received('realtime:disconnected').at(-1)).toEqual({
        reason: 'network_offline',
        attempts: 0,
      }),
    );
    // Set before the reconnect, which also cancels the 5 s recheck that is still waiting.
    app.desktop.online = true;
    const before = main.page.received('realtime:connected').length;
    await realtime.reconnect();
    await connected(before + 1);
  });

  it('stays lost after a sign-out', async () => {
    expect(await app.signOut()).toEqual({ success: true });
    expect(realtime.getConnectionState()).toEqual({
      status: 'disconnected',
      reason: 'auth_required',
    });
    // The state alone could be right while a client lives on, so the broker's side is checked too.
    await vi.waitFor(() => expect(app.server.broker.clients).toEqual([]));
  });
});

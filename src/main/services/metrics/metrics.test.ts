/*
 * Runs the daily mirror, the health panel and a few other channels through a main process that is
 * started once and stays up for all the tests. The tests steer the server with faults and database
 * writes, and mostly judge by the journal of requests that reached it. Cached days, profile and
 * consent carry over from test to test, because only faults, journal and the memory of what is
 * fresh are reset. Order therefore matters: later tests build on ranges that earlier ones cached,
 * and the withdrawal of consent, which nothing undoes, comes last.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { addDays, daysBetween } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import type { HealthPanelModel } from '@shared/metrics/health-panel';
import { EMPTY_CHANGE_SET, type SyncChangeSet } from '@shared/sdk/change-set';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';

/**
 * Faults are set and journal entries are looked up under the same route pattern.
 */
const DAYS = 'GET /api/v2/staff/clients/:clientId/metric-daily-mirror';
const WINDOW = 'GET /api/v2/staff/clients/:clientId/metric-entries/window';

let app: RunningMain;
let clientId: string;
/**
 * An import type is erased, so it doesn't load the module; the module itself is loaded in
 * beforeAll.
 */
let mirror: import('./daily-mirror-service').MetricDailyMirrorService;
let MetricDailyMirrorService: typeof import('./daily-mirror-service').MetricDailyMirrorService;
let currentMetricReadContext: typeof import('./read-context').currentMetricReadContext;
let store: import('../persistence/sdk-storage').SdkStorageService;

beforeAll(async () => {
  app = await runMain(undefined, { size: 'company' });
  await app.signIn('trainer');
  clientId = app.server.account('client').userId;
  // Loaded only once the main process runs and somebody is signed in. A static import would
  // evaluate these modules before runMain is called.
  ({ MetricDailyMirrorService, metricDailyMirrorService: mirror } = await import(
    './daily-mirror-service'
  ));
  ({ currentMetricReadContext } = await import('./read-context'));
  store = (await import('../persistence/sdk-storage')).sdkStorage;
});
afterAll(() => app.release());
beforeEach(() => {
  app.server.faults.clear();
  app.server.journal.clear();
  // Forgets what was just fetched and which server lacks the route, so that no test is spared a
  // request by the one before it.
  mirror.invalidateReads();
});

const today = todayInZone('Europe/Berlin');
/**
 * Seven days fit into one chunk of 31, so a call that goes smoothly sends a single request.
 */
const lastWeek = () => mirror.ensureOutcome(clientId, addDays(today, -7), today);
const requests = () =>
  app.server.journal.of(DAYS).map(({ target }) => new URL(target, app.server.url).searchParams);

/**
 * Writes straight into the local store, past the server. The random id makes every call a new row,
 * and 10:00 UTC falls on the same civil day in Berlin and in Denver.
 */
const writeRawSteps = (day: string) =>
  store.storeRows('metric_entries', [
    {
      id: crypto.randomUUID(),
      user_id: clientId,
      company_id: app.server.companyId,
      metric_key: 'steps',
      source_type: 'device',
      value_number: 1,
      measured_at: `${day}T10:00:00Z`,
    },
  ]);

describe('the daily mirror', () => {
  it('fetches each chunk once, however many ask and however often', async () => {
    await Promise.all([mirror.ensureRecent(clientId, 92), mirror.ensureRecent(clientId, 92)]);
    await mirror.ensureRecent(clientId, 92);
    // 92 days and today make 93, which is exactly three chunks of 31. The second caller joins the
    // flights of the first, and the third finds the chunks fresh.
    expect(requests()).toHaveLength(3);
  });

  it('falls back to version 1 on a server that refuses version 2', async () => {
    app.server.faults.next(DAYS, { answer: { status: 400 } });
    expect(await lastWeek()).toBe('installed');
    // Both requests belong to one call: the refused one asked for ten keys, its successor for
    // seven.
    expect(requests().map((query) => query.get('keys')?.split(',').length)).toEqual([10, 7]);
  });

  it('leaves a server alone that lacks the route', async () => {
    app.server.faults.always(DAYS, { answer: { status: 404 } });
    expect([await lastWeek(), await lastWeek()]).toEqual(['unavailable', 'unavailable']);
    // The first 404 is remembered for the endpoint, so the second call returns before it sends
    // anything.
    expect(requests()).toHaveLength(1);
  });

  it("retries when the client's rows change during the request", async () => {
    const outcome = lastWeek();
    // The call above has noted the client's revision before it first waits, so this write moves
    // the revision while the request is out. The day lies far before the ranges cached here, so
    // the refresh of raw changes adds no request of its own.
    writeRawSteps('2020-01-01');
    expect(await outcome).toBe('installed');
    expect(requests()).toHaveLength(2);
  });

  it('refreshes only the cached ranges that a raw reading falls into', async () => {
    // Needs the chunks that the first test cached. They start 92, 61 and 30 days ago, and a
    // reading from 80 days ago falls only into the oldest.
    writeRawSteps(addDays(today, -80));
    await vi.waitFor(() => expect(requests()).toHaveLength(1));
    expect(requests()[0]?.get('from')).toBe(addDays(today, -92));
    // Asks for the same chunk among others, so it joins the refresh if that is still under way,
    // and the test doesn't end in the middle of it.
    await mirror.ensureRecent(clientId, 92);
  });

  it('replaces all cached days when the client has moved to another zone', async () => {
    app.server.database.write('profiles', { id: clientId, timezone: 'America/Denver' });
    // The new zone has to reach the local store first, since the profile was written on the
    // server.
    await vi.waitFor(
      () => expect(store.getRowById('profiles', clientId)?.timezone).toBe('America/Denver'),
      15_000,
    );
    const [oldest] = store.getMetricDailyMirrorCoverage(clientId);
    // Only a week is asked for, yet the zone in the response differs from that of the held ranges,
    // so the mirror fetches each of those again and replaces them together.
    expect(await lastWeek()).toBe('installed');
    const ranges = store.getMetricDailyMirrorCoverage(clientId);
    expect(ranges[0]?.from_day).toBe(oldest?.from_day);
    expect(new Set(ranges.map(({ timezone }) => timezone))).toEqual(new Set(['America/Denver']));
  });

  it('refreshes only what shows new values, and nothing when a client is opened again', async () => {
    const announced: SyncChangeSet[] = [];
    /** As after a while: what was fetched before no longer counts as fresh. */
    const openClient = async () => {
      // A new service starts with no memory of fresh chunks, while the store keeps its days.
      const service = new MetricDailyMirrorService(store, currentMetricReadContext, (changes) =>
        announced.push(changes),
      );
      app.server.journal.clear();
      await service.ensureRecent(clientId, 60);
      await service.ensureRecent(clientId, 30);
      // 60 days and today round up to 62, which is two chunks. 30 days and today are 31, the newer
      // of those two, so the second call sends nothing.
      expect(requests()).toHaveLength(2);
      // Emptying the list lets each opening report only its own announcements.
      return announced.splice(0);
    };
    store.purgeMetricDailyMirror(clientId);
    const sensors = { ...EMPTY_CHANGE_SET, sensorsOnly: true };
    // One announcement for each of the two chunks, as both bring values that the purged store
    // lacked.
    expect(await openClient()).toEqual([sensors, sensors]);
    // The same values are fetched and installed again, but they don't move the client's revision,
    // so nothing is announced.
    expect(await openClient()).toEqual([]);

    const { actor, company, generation } = currentMetricReadContext() ?? {};
    if (!actor || !company || !generation) throw new Error('Nobody is signed in');
    const refusal = { from: today, to: today, subject_timezone: 'Europe/Berlin', days: {} };
    // Goes directly to the store, so the refusal itself isn't announced to the list. The server
    // doesn't withhold the key, and the next install lifts it.
    store.applyMetricDailyMirrorDenials(
      { actorId: actor, companyId: company },
      clientId,
      { ...refusal, withheld: ['steps'], as_of: new Date().toISOString() },
      generation,
    );
    // The refusal had hidden the entries of every source.
    expect(await openClient()).toContainEqual(EMPTY_CHANGE_SET);
  });
});

describe('an expired access token', () => {
  // Fixed once, so that both requests of a test ask for the same span and their answers can be
  // compared.
  const hour = { fromMs: Date.now() - 3_600_000, toMs: Date.now() };
  // The table is built before beforeAll has run, when there is no client id yet, so each request
  // is a function that is called inside the test.
  it.each([
    ['clientActivity:healthPanel', () => ({ clientId })],
    [
      'clientActivity:metricDetail',
      () => ({ clientUserId: clientId, metricKey: 'resting_heart_rate', days: 30 }),
    ],
    [
      'clientActivity:sessionHeartRate',
      () => ({ clientUserId: clientId, sessionId: sessionId(), ...hour }),
    ],
    ['contracts:csv-export', () => 'contract-renewals'],
  ])('is renewed, and leaves nothing out of %s', async (channel, request) => {
    const fresh = await app.ask(channel, request());
    expect(fresh).toMatchObject({ success: true });
    // Without this the second answer could come from values that still count as fresh, and the
    // expired token would go unnoticed.
    mirror.invalidateReads();
    app.server.sessions.expireAccessTokens();
    expect(await app.ask(channel, request())).toEqual(fresh);
    // One renewal has to serve all the requests that a channel sends.
    expect(app.server.journal.of('POST /api/v2/auth/refresh')).toHaveLength(1);
  });

  const sessionId = () =>
    app.server.database.find('workout_sessions', (row) => row.user_id === clientId)[0]?.id;
});

describe('the health panel', () => {
  // Asks again until an answer succeeds, so a read that fails in passing doesn't fail the test.
  const panel = () =>
    vi.waitFor(async () => {
      const answer = await app.ask('clientActivity:healthPanel', { clientId });
      expect(answer).toMatchObject({ success: true });
      return asRecord(answer).data as HealthPanelModel;
    });
  const keysOf = ({ series }: HealthPanelModel) => series.map(({ metricKey }) => metricKey);

  it('holds steps and sleep in its first response', async () => {
    // Asked directly, because panel() would repeat a failed request and hide that the first one
    // had failed.
    const answer = await app.ask('clientActivity:healthPanel', { clientId });
    expect(answer).toMatchObject({ success: true, data: { incomplete: false } });
    const model = await panel();
    expect(keysOf(model)).toEqual(expect.arrayContaining(['steps', 'sleep_asleep_min']));
    const steps = model.series.find(({ metricKey }) => metricKey === 'steps');
    expect(steps).toMatchObject({ category: 'activity', sources: ['Pulsband'] });
    // If steps had no days, the difference would be 0 and the check would fail.
    expect(daysBetween(steps?.daily[0]?.day ?? today, today)).toBeGreaterThanOrEqual(58);
    const firstPages = app.server.journal
      .of(WINDOW)
      .filter(({ target }) => !target.includes('cursor='));
    // Later pages carry a cursor. The panel was asked twice, yet only one walk through the raw
    // readings was begun.
    expect(firstPages).toHaveLength(1);
  });

  it('asks for daily and for raw values at the same time', async () => {
    store.purgeMetricDailyMirror(clientId);
    const rawRequested = vi.waitFor(() =>
      expect(app.server.journal.of(WINDOW)).not.toHaveLength(0),
    );
    // The daily response is held back until a raw request has arrived. If the panel waited for the
    // daily values first, that request would never come and the wait would time out.
    app.server.faults.next(DAYS, { before: rawRequested });
    expect((await panel()).incomplete).toBe(false);
    await rawRequested;
  });

  it('shows what is cached while the server is out of reach, and says that it is not all', async () => {
    app.server.faults.always(DAYS, { before: 'cut' });
    app.server.faults.always(WINDOW, { before: 'cut' });
    const model = await panel();
    expect(model.incomplete).toBe(true);
    expect(keysOf(model)).toContain('steps');
  });

  it('has what is stored at once, however long the server takes', async () => {
    // The server never answers here, so a read that waited for it would hang instead of merely
    // failing.
    app.server.faults.always(DAYS, { before: 'silence' });
    app.server.faults.always(WINDOW, { before: 'silence' });
    app.server.journal.clear();
    const request = { clientId, storedOnly: true };
    const answer = await app.ask('clientActivity:healthPanel', request);
    // Not asking the server doesn't count as a gap when only stored values were wanted.
    expect(answer).toMatchObject({ success: true, data: { incomplete: false } });
    expect(keysOf(asRecord(answer).data as HealthPanelModel)).toContain('steps');
    expect([...requests(), ...app.server.journal.of(WINDOW)]).toEqual([]);
  });

  it('loses what the client withdraws, and then stops asking', async () => {
    const { database } = app.server;
    for (const { id } of database.find('health_data_consent', (row) => row.user_id === clientId)) {
      database.write('health_data_consent', { id, revoked_at: new Date().toISOString() });
    }
    // The withdrawal takes a while to reach the client, so the whole block is repeated until the
    // panel is empty.
    await vi.waitFor(async () => {
      const model = await panel();
      expect(model).toMatchObject({ series: [], nightDaily: {}, nightLatest: null, sources: [] });
      // One is read raw, the other as a daily value.
      expect(model.withheld).toEqual(expect.arrayContaining(['sleep_asleep_min', 'hrv_rmssd_ms']));
      // Cleared in each round, so that only the requests of the next panel count, which is asked
      // when the refusals are known.
      app.server.journal.clear();
      await panel();
      expect([...requests(), ...app.server.journal.of(WINDOW)]).toEqual([]);
    }, 5_000);
  });
});

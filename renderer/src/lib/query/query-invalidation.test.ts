/*
 * Checks which queries are fetched again, and when, after a table is announced, an account
 * changes, consent is withdrawn, the day turns or a connection returns. `openPage` puts named
 * queries on screen over a stubbed bridge and wires them with `setupSyncInvalidation`; a test then
 * triggers a change, advances the fake clock and compares `reads()` with the names it expects.
 * Since `reads()` clears its counts, a comparison covers just the time since the one before.
 */
import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { useSyncStore } from '@/stores/sync-store';
import { valuesOf } from '@/test/directory';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { queueAnalyticsRefresh } from './analytics-invalidation';
import { whereEquals } from './filters';
import { type QueryKey, queryKeys } from './keys';
import { createQueryClient } from './query-client';
import { setupSyncInvalidation } from './query-invalidation';

signedIn();
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * A page with these queries on screen; `reads()` returns how often each has run since the last
 * call.
 */
async function openPage(keys: Readonly<Record<string, QueryKey>>, members = {}) {
  const bridge = stubBridge(members);
  const cache = createQueryClient();
  const teardown = setupSyncInvalidation(cache);
  // Runs even when an assertion fails, so no listener outlives its test. One test calls the
  // teardown itself, which makes this a second call that has to be harmless.
  onTestFinished(teardown);
  const counts = new Map<string, number>();
  for (const [name, queryKey] of Object.entries(keys)) {
    const queryFn = async () => {
      counts.set(name, (counts.get(name) ?? 0) + 1);
      return name;
    };
    // The subscription makes the query active: it loads at once and stays within reach of
    // refreshes that fetch only what is on screen.
    new QueryObserver(cache, { queryKey, queryFn }).subscribe(() => {});
  }
  // Advancing by zero lets the first loads settle; the `reads()` below then drops them, so tests
  // count refreshes alone.
  await vi.advanceTimersByTimeAsync(0);
  // A query that has not run is absent from the result rather than 0, so `toEqual` also rules out
  // every query it does not list.
  const reads = () => {
    const seen = Object.fromEntries(counts);
    counts.clear();
    return seen;
  };
  reads();
  return { ...bridge, cache, teardown, reads };
}

const PLAN_VIEWS = {
  calendar: queryKeys.calendar.plans('a'),
  feed: queryKeys.clientActivity.feed('a', 'c', [], ''),
  compliance: queryKeys.workouts.compliance('c', '', ''),
  pillars: queryKeys.clients.insightsPillars('a'),
  notes: queryKeys.clients.notes('a'),
  figures: queryKeys.analytics.client('a'),
  exercises: queryKeys.analytics.portfolioExercises('t', 'c', ''),
};

describe('announced changes', () => {
  it('are shown 100 ms after the first of a burst, with one fetch per query', async () => {
    const page = await openPage(PLAN_VIEWS);
    for (const table of [
      'workout_plans',
      'workouts',
      'workout_exercises',
      'workout_session_sets',
    ]) {
      page.announce(table);
      await vi.advanceTimersByTimeAsync(10);
    }
    // The clock stands at 40 ms. The window opened by the first announcement closes at 100, which
    // the next 60 ms reach; had each announcement extended it, the last one at 30 would have moved
    // the end to 130.
    expect(page.reads()).toEqual({});
    await vi.advanceTimersByTimeAsync(60);
    expect(page.reads()).toEqual({
      calendar: 1,
      feed: 1,
      compliance: 1,
      pillars: 1,
      figures: 1,
      exercises: 1,
    });
  });

  it('of notes leave the roster and the measurements alone', async () => {
    const page = await openPage({
      ...PLAN_VIEWS,
      roster: queryKeys.clients.roster('t', 'c', 'trainer', {}),
      metric: queryKeys.clientActivity.metricDetail('a', 'steps', 'month', 0),
      unsent: queryKeys.sync.unsent(),
    });
    page.announce('client_notes');
    await vi.advanceTimersByTimeAsync(100);
    // The comparison is exact, so `roster`, `metric`, `compliance` and `exercises` must not have
    // run; the spreads only group the names.
    expect(page.reads()).toEqual({
      ...{ notes: 1, calendar: 1, feed: 1 },
      ...{ figures: 1, pillars: 1, unsent: 1 },
    });
  });

  it('of sensors leave the feed alone, which never shows them', async () => {
    const { clientActivity, calendar, clients } = queryKeys;
    const page = await openPage({
      ...PLAN_VIEWS,
      facts: calendar.facts('a', '', ''),
      metric: clientActivity.metricDetail('a', 'steps', 'month', 0),
      bands: clientActivity.metricBands('a', ['steps']),
      health: clients.healthPanel('a'),
    });
    // `sensorsOnly` replaces the table's own reads with the sensor reads, while the computed
    // figures are queued either way. Without the flag, further down, the feed is fetched too.
    page.announce('metric_entries', { sensorsOnly: true });
    await vi.advanceTimersByTimeAsync(100);
    expect(page.reads()).toEqual({
      ...{ facts: 1, metric: 1, bands: 1 },
      ...{ health: 1, pillars: 1, figures: 1 },
    });
    page.announce('metric_entries');
    await vi.advanceTimersByTimeAsync(100);
    expect(page.reads()).toMatchObject({ feed: 1, facts: 1, metric: 1 });
  });

  it('are not needed for what counts from today: it is fetched again when the day turns', async () => {
    // Local time, like the day it waits for: 60 s lead to 23:59:30, still the old day, and 31 s
    // more to 00:00:01, which leaves room for the batch window after midnight.
    vi.setSystemTime(new Date(2031, 0, 1, 23, 58, 30));
    const page = await openPage({
      figures: queryKeys.analytics.client('a'),
      roster: queryKeys.clients.roster('t', 'c', 'trainer', {}),
      renewals: queryKeys.contracts.renewals('', ''),
      churn: queryKeys.analytics.churn('c'),
      plans: queryKeys.calendar.plans('a'),
    });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(page.reads()).toEqual({});
    await vi.advanceTimersByTimeAsync(31_000);
    expect(page.reads()).toEqual({ figures: 1, roster: 1, renewals: 1, churn: 1 });
    // An hour later nothing runs again, though the data are far older than the 30 s of
    // `staleTime`: age alone starts no fetch.
    await vi.advanceTimersByTimeAsync(3_600_000);
    expect(page.reads()).toEqual({});
  });

  it('cannot put off a refresh by coming without pause', async () => {
    const page = await openPage(PLAN_VIEWS);
    // Announcements fall at 0, 10, … 110 ms. The first window closes at 100, and the announcement
    // at 100 opens a second one that closes at 200. So there is one fetch by 120 ms and one more
    // by 220.
    for (let change = 0; change < 12; change += 1) {
      page.announce('workouts');
      await vi.advanceTimersByTimeAsync(10);
    }
    expect(page.reads()).toMatchObject({ calendar: 1 });
    await vi.advanceTimersByTimeAsync(100);
    expect(page.reads()).toMatchObject({ calendar: 1 });
  });

  it.each([
    ['another company', () => useAuthStore.setState({ companyId: 'company-2' })],
    [
      'a sign-out and a sign-in of the same person',
      () => {
        // The account is the same afterwards as before, so comparing the two when the window
        // closes would not notice the change; the pending refresh has to be discarded as the
        // identity changes.
        useAuthStore.getState().clearAuth();
        useAuthStore.getState().setAuth(ACCOUNT);
      },
    ],
  ])('are dropped with %s', async (_case, change) => {
    const page = await openPage(PLAN_VIEWS);
    page.announce('workouts');
    change();
    await vi.advanceTimersByTimeAsync(200);
    expect(page.reads()).toEqual({});
    page.announce('workouts');
    await vi.advanceTimersByTimeAsync(100);
    expect(page.reads()).toMatchObject({ calendar: 1 });
  });

  it('refresh computed figures once for tables and chat together, never for an earlier role', async () => {
    const page = await openPage(PLAN_VIEWS);
    page.announce('metric_entries');
    // Asks for the computed figures a second time within the same window; `figures: 1` shows that
    // both requests end in one fetch.
    queueAnalyticsRefresh(page.cache);
    await vi.advanceTimersByTimeAsync(100);
    expect(page.reads()).toEqual({ feed: 1, pillars: 1, figures: 1 });
    queueAnalyticsRefresh(page.cache);
    // The role changes while the refresh is waiting, and what was queued for the earlier role must
    // not run under the new one.
    useAuthStore.setState({ role: 'manager' });
    await vi.advanceTimersByTimeAsync(200);
    expect(page.reads()).toEqual({});
  });

  it('end with the page: nothing is subscribed or refreshed any more', async () => {
    const page = await openPage(PLAN_VIEWS);
    page.announce('workouts');
    page.teardown();
    await vi.advanceTimersByTimeAsync(200);
    expect(page.reads()).toEqual({});
    expect(page.subscriptions()).toBe(0);
  });
});

describe('a withdrawn consent', () => {
  const readings = {
    own: queryKeys.activityEnergy.planDay('company-1', 't', 'trainer', 'a', 'c', '2026-03-01'),
    other: queryKeys.activityEnergy.planDay('company-1', 't', 'trainer', 'b', 'c', '2026-03-01'),
    figures: queryKeys.analytics.client('a'),
    otherFigures: queryKeys.analytics.client('b'),
    portfolio: queryKeys.analytics.portfolio('t', 'company-1'),
    goals: queryKeys.analytics.goalProgressBridge('a', 'company-1'),
    otherGoals: queryKeys.analytics.goalProgressBridge('b', 'company-1'),
    survey: queryKeys.analytics.surveyMetrics('a', 'company-1'),
    surveys: queryKeys.analytics.surveyPortfolio('company-1', 30),
  };
  const held = (cache: ReturnType<typeof createQueryClient>) =>
    Object.entries(readings).flatMap(([name, key]) => (cache.getQueryData(key) ? [name] : []));

  it('has emptied the queries of its client before anything else can happen', async () => {
    const page = await openPage(readings);
    page.announce('health_data_consent', {
      updates: [{ user_id: 'a', company_id: 'company-1' }],
    });
    // Nothing is awaited since the announcement: the data must be gone within the same call,
    // before a render could use them. The portfolio and the surveys go as well, because they cover
    // the whole company, client `a` included.
    expect(held(page.cache)).toEqual(['other', 'otherFigures', 'otherGoals']);
    await vi.advanceTimersByTimeAsync(0);
    expect(page.reads()).toMatchObject({ own: 1, figures: 1, portfolio: 1 });
    expect(Object.keys(page.reads())).not.toContain('other');
    expect(Object.keys(page.reads())).not.toContain('otherFigures');
  });

  it.each([
    ['the feed', (id: string) => queryKeys.clientActivity.feed(id, 'c', null, null)],
    ['a pulse curve', (id: string) => queryKeys.clientActivity.sessionHeartRate(id, 's', null)],
    ['the calendar', (id: string) => queryKeys.calendar.facts(id, '2026-03-01', '2026-03-31')],
    ['the profile', (id: string) => queryKeys.entity.detail('profiles', id)],
    [
      'the cycle',
      (id: string) =>
        queryKeys.entity.advancedList('cycleLogs', { filters: [whereEquals('user_id', id)] }),
    ],
  ])('leaves nothing in %s of a hidden tab', async (_, keyOf) => {
    // No query is on screen, so the values put in by hand are inactive and no refetch of active
    // queries would replace them; they have to be removed.
    const { cache, announce } = await openPage({});
    const clients = ['client-a', 'client-b'];
    for (const id of clients) cache.setQueryData(keyOf(id), 'values');
    // These keys name no client, so their data cannot be told apart by client and are emptied
    // whole.
    const ofAllClients = [queryKeys.audit.log('company-1', {}), queryKeys.ai.state('actor')];
    for (const key of ofAllClients) cache.setQueryData(key, 'values');
    announce('health_data_consent', {
      updates: [{ user_id: 'client-a', revoked_at: '2026-03-02T00:00:00Z' }],
    });
    expect(clients.map((id) => cache.getQueryData(keyOf(id)))).toEqual([undefined, 'values']);
    expect(ofAllClients.map((key) => cache.getQueryData(key))).toEqual([undefined, undefined]);
  });

  it('of an unknown client empties those of the whole company', async () => {
    const page = await openPage(readings);
    // A deletion brings only the row's own id, not whose consent it was, so the data of `b` are
    // given up along with those of `a`.
    page.announce('health_data_consent', { deletes: ['some-row'] });
    expect(held(page.cache)).toEqual([]);
  });
});

it('keeps the names of a page current, but never with older ones', async () => {
  const lookup = useLookupStore.getState();
  lookup.setCompany({ id: ACCOUNT.companyId });
  lookup.updateProfiles([{ id: 'a', first_name: 'Ada', updated_at: '2026-03-02T00:00:00Z' }]);
  const page = await openPage({});
  const announce = (first_name: string, updated_at: string) =>
    page.announce('profiles', { updates: [{ id: 'a', first_name, updated_at }] });
  announce('Older', '2026-03-01T00:00:00Z');
  expect(lookup.getDisplayName('a')).toBe('Ada');
  // The same instant as the name already held, written with milliseconds. Equal times must let the
  // new row win, and a comparison as text would fail here: '.' sorts before 'Z' and makes this one
  // look older.
  announce('Newer', '2026-03-02T00:00:00.000Z');
  expect(lookup.getDisplayName('a')).toBe('Newer');
  page.announce('profiles', { deletes: ['a'] });
  expect(lookup.getDisplayName('a')).toBeUndefined();
});

it('reads names again that come without rows, and the company and roles with each change', async () => {
  // Both are looked up at the time of each request, so assigning them later changes what the next
  // read returns.
  let [name, role] = ['Early Birds', 'trainer'];
  const getDirectory = async () => ({
    success: true,
    data: {
      people: valuesOf({ id: 'a', first_name: 'Ada' }),
      roles: [{ id: 'r', user_id: 'a', role }],
    },
  });
  const get = async (id: string) => ({ success: true, data: { id, name } });
  vi.stubGlobal('api', { entity: () => ({ get }) });
  const lookup = useLookupStore.getInitialState();
  useLookupStore.setState(lookup);
  const page = await openPage({}, { getDirectory });
  const knownAfter = async (table: string, changes = {}) => {
    page.announce(table, changes);
    await vi.advanceTimersByTimeAsync(100);
    // `company` is a plain value and is taken from the current state, whereas the functions on
    // `lookup` look into that state themselves, though the object is the initial one.
    const { company } = useLookupStore.getState();
    return [lookup.getDisplayName('a'), company?.name, lookup.getUserRole('a')];
  };
  // An announcement made before the account is initialized reads nothing; the one after it fills
  // in all three values, though it names only `companies`.
  useAuthStore.setState({ initialized: false });
  expect(await knownAfter('profiles')).toEqual([undefined, undefined, undefined]);
  useAuthStore.setState({ initialized: true });
  expect(await knownAfter('companies')).toEqual(['Ada', 'Early Birds', 'trainer']);
  lookup.removeProfile('a');
  expect(await knownAfter('profiles')).toEqual(['Ada', 'Early Birds', 'trainer']);
  name = 'Night Owls';
  const updates = [{ id: ACCOUNT.companyId, name }];
  expect(await knownAfter('companies', { updates })).toEqual(['Ada', name, 'trainer']);
  role = 'manager';
  expect(await knownAfter('user_company_roles', { updates: [{ id: 'r', role }] })).toContain(role);
});

it('reads names again that were changed while they were read', async () => {
  const named = (first_name: string) => ({
    success: true,
    data: { people: valuesOf({ id: 'a', first_name }), roles: [] },
  });
  const get = async (id: string) => ({ success: true, data: { id } });
  vi.stubGlobal('api', { entity: () => ({ get }) });
  useLookupStore.setState(useLookupStore.getInitialState());
  let answer = (_: unknown) => {};
  const getDirectory = vi.fn(async (): Promise<unknown> => named('Anna'));
  // The first read stays open until `answer` is called, which is the promise's own `resolve`;
  // later reads return 'Anna' straight away.
  getDirectory.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const page = await openPage({}, { getDirectory });
  void useLookupStore.getState().hydrate(ACCOUNT.companyId);
  page.announce('profiles', { updates: [{ id: 'a', first_name: 'Anna' }] });
  // Time enough for a batch window to pass while the first read is still open. Its late answer,
  // 'Ana', must not replace the name announced meanwhile.
  await vi.advanceTimersByTimeAsync(500);
  answer(named('Ana'));
  await vi.advanceTimersByTimeAsync(100);
  expect(useLookupStore.getState().getDisplayName('a')).toBe('Anna');
});

it('follows what this user changes in other windows, and nobody else', async () => {
  const page = await openPage({ offers: queryKeys.payments.offers() });
  page.send('onPaymentsChanged', { actor: 'somebody', companyId: 'company-1' });
  page.send('onPaymentsChanged', { actor: 'trainer-1', companyId: 'company-2' });
  await vi.advanceTimersByTimeAsync(0);
  expect(page.reads()).toEqual({});
  page.send('onPaymentsChanged', { actor: 'trainer-1', companyId: 'company-1' });
  // Zero is enough, since these messages refresh directly and don't wait for a batch window.
  await vi.advanceTimersByTimeAsync(0);
  expect(page.reads()).toEqual({ offers: 1 });
});

// One case for each kind of gap: a failed query, data marked `truncated`, and an unknown consent.
// The last two have succeeded as queries, so their status alone would not give them away.
it.each([
  ['data', () => Promise.reject(new Error('offline'))],
  ['server part', async () => ({ truncated: true })],
  ['consent', async () => ({ consent: 'unknown' })],
])('loads the %s that an outage kept away once the server is back', async (_, whileOffline) => {
  const page = await openPage({ notes: queryKeys.clients.notes('a') });
  const queryFn = vi.fn(async (): Promise<unknown> => 'steps').mockImplementationOnce(whileOffline);
  const meta = { background: true };
  const tile = new QueryObserver(page.cache, { queryKey: ['tile'], queryFn, meta });
  tile.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(0);

  page.send('onRealtimeConnected');
  await vi.advanceTimersByTimeAsync(0);
  expect(tile.getCurrentResult().data).toBe('steps');
  expect(page.reads()).toEqual({});
});

it.each([
  ['has failed by then', 0],
  ['still hangs', 5000],
])('loads what only the server kept away, not its broker, and %s', async (_, failsAfterMs) => {
  const page = await openPage({});
  const timeout = () =>
    new Promise((_, reject) => setTimeout(reject, failsAfterMs, new Error('timeout')));
  const queryFn = vi.fn().mockImplementationOnce(timeout).mockResolvedValue('steps');
  const tile = new QueryObserver(page.cache, {
    queryKey: ['tile'],
    queryFn,
    meta: { background: true },
  });
  tile.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(0);
  // The server goes away and comes back without any `onRealtimeConnected`: its return alone has to
  // start the repair.
  for (const isOnline of [false, true]) useSyncStore.getState().setOnline(isOnline);
  // With 5000 the read is still pending when the server returns and has no error to find yet, so
  // it is repeated only after it has ended and failed.
  await vi.advanceTimersByTimeAsync(failsAfterMs);
  expect(tile.getCurrentResult().data).toBe('steps');
});

/*
 * Runs the main process against a test server and looks at the diagnosis from several sides: the
 * channels that windows use, the requests the server has logged, and the trail itself. Modules
 * under test are imported inside the helpers and tests, after runMain has done its work.
 */
import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const CASES = 'POST /api/v2/diagnostics/sync/cases';
const SNAPSHOTS = 'POST /api/v2/diagnostics/sync/snapshots';
const EVENTS = 'POST /api/v2/diagnostics/sync/events';
const REQUESTS = 'GET /api/v2/diagnostics/sync/requests';

let app: RunningMain;

beforeEach(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterEach(() => app.release());

const read = async () => (await import('./sync-diagnosis')).readSyncDiagnosis();
const sendCase = () => app.ask('sync:diagnosis:send');
const observe = (observation: object) =>
  app.ask('sync:diagnosis:observe', { resource: 'all', stage: 'notice', ...observation });
/**
 * REQUESTS is not accepted here: it is a GET, without a body to parse.
 */
const bodiesOf = (route: typeof CASES | typeof SNAPSHOTS | typeof EVENTS) =>
  app.server.journal.of(route).map(({ body }) => JSON.parse(body));

async function trail() {
  const current = (await import('./trail')).currentTrail();
  if (!current) throw new Error('No trail');
  return current;
}
/**
 * Runs a pass at once, without the delay of the scheduled one.
 */
const flush = async () => (await import('./flush')).flush(await trail());

it('folds, bounds and filters what windows report', async () => {
  await observe({ attempts: 3 });
  await observe({ attempts: 1 });
  await observe({ stage: 'queued' });
  // Two equal notices fold into one event that keeps the higher number of attempts, 3, and not the
  // later 1. The queued report leaves no event.
  expect((await read()).events).toMatchObject([{ stage: 'notice', repeat_count: 2, attempts: 3 }]);

  const current = await trail();
  // Each revision differs, so these 101 don't fold. With the notice from above that makes 102, of
  // which one is left out and counted.
  for (let n = 0; n <= 100; n += 1)
    current.record({ resource: 'all', stage: 'notice', revision: String(n) });
  expect(await read()).toMatchObject({ events: { length: 101 }, snapshot: { omitted_events: 1 } });
  const [old] = current.store.events();
  // Differs from a stored event just in its id and its date in 2020, and is dropped and counted
  // for its age.
  if (old) current.persist([{ ...old, event_id: 'old', recorded_at: '2020-01-01T00:00:00Z' }]);
  expect(await read()).toMatchObject({ events: { length: 101 }, snapshot: { omitted_events: 2 } });
});

it('stores the newest 2,000 events, and fewer when they are large', async () => {
  await observe({});
  const [seen = expect.unreachable()] = (await read()).events;
  // The padding also sets the time: small events are 1 ms newer than the first one and large ones
  // 401 ms, so it is clear which are oldest.
  const many = (name: string, padding: string) =>
    Array.from({ length: 2_000 }, (_, n) => ({
      ...seen,
      event_id: `${name}-${n}${padding}`,
      recorded_at: new Date(Date.parse(seen.recorded_at) + 1 + padding.length).toISOString(),
    }));
  const current = await trail();
  current.persist(many('small', ''));
  // The first event and 2,000 small ones are one too many, and the oldest goes.
  expect(current.store.events()).not.toContainEqual(seen);
  expect(current.actor.omittedEvents).toBe(1);
  current.persist(many('large', 'x'.repeat(400)));
  // These 2,000 would fit by number, so it is their size that brings them down to 1,900.
  expect(current.store.events()).toHaveLength(1_900);
});

it('counts a waiting edit, and recovers it once however often it starts', async () => {
  // Keeps the edit in the queue, as no batch gets through.
  app.server.faults.always('POST /api/v1/sync/batch', { answer: { status: 503 } });
  const { mainSdkService } = await import('../../sdk/main-sdk-service');
  const { id } = await mainSdkService.getOfflineRepo('workout_plans').create({ name: 'Secret' });
  await vi.waitFor(async () =>
    expect((await read()).events.at(-1)).toMatchObject({ reason: 'server', http_status: 503 }),
  );
  expect((await read()).snapshot?.queues[0]).toMatchObject({
    resource: 'workout_plans',
    pending: 1,
    oldest_at: expect.any(String),
  });
  // Both starts find the same waiting edit, whose event id is derived from its data, so the second
  // adds nothing. A recovered event carries no reason of its own and shows as `unknown`, which
  // tells it from the failure with `server`.
  for (let start = 0; start < 2; start += 1) {
    app = await runMain(app);
    const recovered = (await read()).events.filter(({ reason }) => reason === 'unknown');
    expect(recovered).toMatchObject([{ object_id: id, stage: 'queued' }]);
  }
});

it('sends a case under one id until it is confirmed, and forgets it at sign-out', async () => {
  // The last reply has status 200 but a support code in lowercase, so it doesn't count as a
  // confirmation.
  for (const [status, body, reportState] of [
    [400, { message: 'unsupported_schema' }, 'unsupported'],
    [400, 'no JSON', 'failed'],
    [503, {}, 'prepared'],
    [200, { case_id: randomUUID(), support_code: 'D-abcdef123456' }, 'prepared'],
  ] as const) {
    app.server.faults.next(CASES, { answer: { status, body } });
    expect(await sendCase()).toMatchObject({ reportState });
  }
  expect(await sendCase()).toMatchObject({ reportState: 'sent', report: {} });
  await sendCase();
  const ids = bodiesOf(CASES).map((body) => body.client_case_id);
  // Four failed tries and the confirmed fifth share an id. The sixth is a new case.
  expect(ids.map((id) => id === ids[0])).toEqual([true, true, true, true, true, false]);

  await app.signOut();
  expect(await read()).toMatchObject({ state: 'signed_out' });
  await app.signIn('trainer');
  expect(await read()).toMatchObject({ state: 'ready', reportState: 'none', events: [] });
});

it('uploads each event once, responds to the server, and pauses when told to', async () => {
  await observe({});
  await sendCase();
  // Makes the poll due at once.
  (await trail()).actor.lastCheck = 0;
  await flush();
  // The second pass finds the events marked as sent, and too little time gone by for another
  // snapshot or poll.
  await flush();
  expect(bodiesOf(EVENTS)).toMatchObject([{ events: [{ stage: 'notice' }] }]);
  // The first is the automatic snapshot, the second the answer to the server's request.
  expect(bodiesOf(SNAPSHOTS).map((body) => 'request_id' in body)).toEqual([false, true]);

  // A pause set by a case the user sends also holds back the automatic uploads, so the dismissed
  // event stays unsent.
  app.server.faults.next(CASES, { answer: { status: 429, headers: { 'Retry-After': '120' } } });
  await sendCase();
  await observe({ stage: 'dismissed' });
  await flush();
  expect(bodiesOf(EVENTS)).toHaveLength(1);
  // 120 seconds are 120,000 ms, above the minimum of one minute. The lower bound leaves room for
  // the time the test takes.
  expect((await trail()).actor.nextAttempt - Date.now()).toBeGreaterThan(100_000);
});

it("still polls and sends a case when the day's budget is spent", async () => {
  const { actor, store } = await trail();
  const day = new Date().toISOString().slice(0, 10);
  // Fills the budget to the last byte, so that any automatic body is refused. The poll has no
  // body, and a case is sent as manual.
  store.putMeta(`budget:${actor.scope}`, JSON.stringify({ day, bytes: 1024 * 1024 }));
  actor.lastCheck = 0;
  app.server.journal.clear();
  await observe({});
  await flush();
  expect([...bodiesOf(SNAPSHOTS), ...bodiesOf(EVENTS)]).toEqual([]);
  expect(app.server.journal.of(REQUESTS)).toHaveLength(1);
  expect(await sendCase()).toMatchObject({ reportState: 'sent' });
});

it('returns nothing to a foreign page', async () => {
  const foreign = { frameUrl: 'https://elsewhere.example/' };
  // Both channels answer with an ordinary, empty diagnosis instead of an error.
  for (const channel of ['sync:diagnosis:get', 'sync:diagnosis:send'])
    expect(await app.desktop.requests.invokeFrom(foreign, channel)).toMatchObject({
      state: 'unavailable',
      snapshot: null,
    });
});

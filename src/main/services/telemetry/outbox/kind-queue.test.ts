/*
 * Runs KindQueue against a real SQLite store in memory, with `fetch` stubbed and only the date
 * faked. setUp returns the queue together with the store, a log of the requests and the levers of
 * a test: `world` and `answer` decide which token and response come next, and `open` makes another
 * queue on the same rows, as after a restart. The tests move the clock with `later`, then check
 * which events left and which rows stayed.
 */
import { captureLog } from '@main/testing/captured-log';
import Database from 'better-sqlite3-multiple-ciphers';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { usageAuthScope } from '../../performance/main-usage';
import { KindQueue } from './kind-queue';
import { type EventKindSpec, productUsageKind } from './kinds';
import { SqliteEventOutboxStore } from './store';
import { batchIdempotencyKey } from './upload';

const KIND = 'product_usage';
/**
 * Has the three parts of a JWT, with the claims in the middle one. Another nonce gives a different
 * token for the same user and company, as after a renewal.
 */
const tokenOf = (user_id: string, nonce = 0) =>
  `x.${Buffer.from(JSON.stringify({ user_id, company_id: 'c', nonce })).toString('base64url')}.y`;

function setUp(spec: Partial<EventKindSpec> = {}) {
  const db = new Database(':memory:');
  onTestFinished(() => void db.close());
  const store = new SqliteEventOutboxStore(() => db);
  // Both functions are looked up at each call, so a test can replace them after the queue has been
  // made.
  const world = { token: async () => tokenOf('anna'), reply: () => new Response() };
  const requests: { key: string | null; events: number[] }[] = [];
  vi.stubGlobal('fetch', async (_: string, { headers, body }: RequestInit) => {
    requests.push({
      key: new Headers(headers).get('Idempotency-Key'),
      ...JSON.parse(String(body)),
    });
    return world.reply();
  });
  // Each queue starts without a cooldown, failure count or rejected token, but sees the rows
  // already stored.
  const open = () =>
    new KindQueue({ ...productUsageKind(() => true), ...spec }, store, {
      getUserId: () => 'anna',
      getAccessToken: () => world.token(),
      getApiBaseUrl: () => 'http://server',
    });
  const answer = (status: number, headers = {}) => {
    world.reply = () => new Response(null, { status, headers });
  };
  return { db, store, world, requests, open, answer, queue: open() };
}

const later = (ms: number) => vi.setSystemTime(Date.now() + ms);

beforeEach(() => {
  // Real timers and setImmediate must go on, because the queue uses them to give way between
  // slices.
  vi.useFakeTimers({ toFake: ['Date'] });
  // The same user and company as in `tokenOf('anna')`; otherwise the queue would hold its events
  // back.
  usageAuthScope('anna', 'c');
  return captureLog().release;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('derives the key from the set of ids', () => {
  expect(batchIdempotencyKey(['b', 'a'])).toBe('0eab8a0a-3380-5bf4-87d1-fb0b43b66aaf');
});

it('keeps the newest up to the cap and drains them in order, also after a wipe', async () => {
  const { db, queue, requests, store } = setUp({ cap: 250 });
  // Makes the store remember that its table exists, so that the drop below leads it to a missing
  // table.
  await store.ready();
  db.exec('DROP TABLE _event_outbox');
  // Of 255 events the cap of 250 drops the oldest five, 0 to 4. The other 250 leave as 100, 100
  // and 50.
  const numbers = Array.from({ length: 255 }, (_, n) => n);
  await queue.enqueue(numbers);
  // The second call finds the first in flight and returns at once, so no batch goes out twice.
  await Promise.all([queue.flush(), queue.flush()]);
  expect(requests.map(({ events }) => events.length)).toEqual([100, 100, 50]);
  expect(requests.flatMap(({ events }) => events)).toEqual(numbers.slice(5));
  expect(store.count(KIND)).toBe(0);
});

it('repeats a batch unchanged when the process ended before its response', async () => {
  const { queue, open, world, requests, answer } = setUp({ idempotency: 'per-batch' });
  await queue.enqueue([1, 2]);
  // A reply that never settles leaves the rows sealed, but neither removed nor marked as failed.
  Object.assign(world, { reply: () => new Promise(() => {}) });
  void queue.flush();
  await vi.waitUntil(() => requests.length === 1);
  answer(204);
  const nextRun = open();
  await nextRun.enqueue([3]);
  await nextRun.flush();
  // The new queue repeats 1 and 2 alone under their stored key, although 3 is waiting by then; 3
  // follows under a key of its own.
  expect(requests.map(({ events }) => events)).toEqual([[1, 2], [1, 2], [3]]);
  expect(requests.map(({ key }) => key === requests[0]?.key)).toEqual([true, true, false]);
});

// The last two columns are the rows left after the first failure and the seconds before each
// further request. The 503 waits double from 10 up to 160; the next would be 320 and is cut to
// 300.
it.each([
  [503, {}, 1, [10, 20, 40, 80, 160, 300, 300]],
  [429, { 'Retry-After': '120' }, 1, [120]],
  [429, { 'Retry-After': '900' }, 1, [300]],
  [409, {}, 1, [30]],
  [409, { 'X-Idempotency-Cache': 'MISMATCH' }, 0, [10]],
  [400, {}, 0, [10]],
])('after %i %j keeps %i rows and waits %j s', async (status, headers, kept, waits) => {
  const { queue, store, requests, answer } = setUp();
  answer(status, headers);
  await queue.enqueue([1]);
  await queue.flush();
  expect(store.count(KIND)).toBe(kept);
  // Gives the cases that dropped the first event something to send, so that the end of the wait
  // shows as a request.
  await queue.enqueue([2]);
  for (const [failures, seconds] of waits.entries()) {
    // One millisecond before the end of the wait nothing may leave; at its end exactly one request
    // must.
    later(seconds * 1000 - 1);
    await queue.flush();
    expect(requests).toHaveLength(failures + 1);
    later(1);
    await queue.flush();
    expect(requests).toHaveLength(failures + 2);
  }
});

it('pauses after a 401 until the token is another', async () => {
  const { queue, store, world, requests, answer } = setUp();
  answer(401);
  await queue.enqueue([1]);
  await queue.flush();
  // Ten minutes exceed the longest cooldown of 300 s, so only the rejected token can hold back the
  // next flush.
  later(600_000);
  await queue.flush();
  expect(store.take(KIND, 9)).toMatchObject([{ attempts: 1, last_error: 'HTTP 401' }]);
  world.token = async () => tokenOf('anna', 1);
  await queue.flush();
  expect(requests).toHaveLength(2);
});

it.each<[string, (queue: KindQueue) => string]>([
  ["the token is another user's", () => tokenOf('ben')],
  [
    'the kind was cleared meanwhile',
    (queue) => {
      queue.clear();
      return tokenOf('anna');
    },
  ],
  [
    'the company changed meanwhile',
    () => {
      usageAuthScope('anna', 'other');
      return tokenOf('anna');
    },
  ],
])('sends nothing when %s', async (_, duringWait) => {
  const { queue, world, requests } = setUp();
  await queue.enqueue([1]);
  // The change happens while the queue waits for the token, after it has taken its rows and
  // captured its state.
  world.token = async () => duringWait(queue);
  await queue.flush();
  expect(requests).toEqual([]);
});

it('deletes unsent what is too old or was queued by another actor, and voids a waiting write', async () => {
  const { queue, requests, store } = setUp();
  // `enqueue` pauses at its wait for the store, so the clear comes before anything is written.
  const waiting = queue.enqueue([0]);
  queue.clear();
  expect(await waiting).toBe(0);
  await queue.enqueue([1]);
  later(86_400_000);
  await queue.enqueue([2]);
  usageAuthScope('ben', 'c');
  await queue.enqueue([3]);
  usageAuthScope('anna', 'c');
  // The flush comes on day 7. Event 1 from day 0 is past the limit of 7 days less 5 minutes, event
  // 2 from day 1 is 6 days old and goes, and event 3 belongs to ben.
  later(6 * 86_400_000);
  await queue.flush();
  expect(requests.flatMap(({ events }) => events)).toEqual([2]);
  expect(store.count(KIND)).toBe(0);
});

it('lets other work run while it queues a backlog, and writes all of it or nothing', async () => {
  const { queue, store } = setUp({ cap: 5000, flushAtDepth: Number.POSITIVE_INFINITY });
  // One more than fits in a turn, so `enqueue` gives way between two slices. The clear runs in
  // that gap, and not even the finished slice may be written.
  const backlog = Array.from({ length: 1001 }, (_, n) => n);
  setImmediate(() => queue.clear());
  expect(await queue.enqueue(backlog)).toBe(0);
  expect(store.count(KIND)).toBe(0);
  await queue.enqueue(backlog);
  expect(store.take(KIND, 5000).map(({ payload }) => JSON.parse(payload).value)).toEqual(backlog);
});

import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import { DayOverridesQueue, type ReplayOutcome } from './day-overrides-queue';
import { isSameWrite, type PendingDayOverrideOp as Op } from './pending-op';

const test = eachTestStore();
const OFFLINE: ReplayOutcome = { kind: 'retry', reason: 'offline' };
let tick = 0;

/** "upsert A", on Monday unless another day follows. */
function op(text: string, fields: Partial<Op> = {}): Op {
  const [kind, id = '', override_date = '2026-03-02'] = text.split(' ');
  return {
    ...(kind === 'delete'
      ? { op: kind }
      : { op: 'upsert', input: { id, feature: 'workout', override_date, mode: 'skip' } }),
    id,
    ns: 'staff',
    feature: 'workout',
    override_date,
    client_contract_id: 'contract',
    timestamp: new Date(++tick).toISOString(),
    retryCount: 0,
    ...fields,
  };
}

function setUp() {
  const replay = vi.fn(async (_op: Op) => OFFLINE);
  const options = {
    store: test.store,
    isReady: vi.fn(() => true),
    isHeld: vi.fn((_: Op) => false),
  };
  const queue = new DayOverridesQueue({
    ...options,
    catchUp: async () => {},
    async replay(op) {
      const outcome = await replay(op);
      if (outcome.kind !== 'retry') queue.discard((queued) => isSameWrite(queued, op));
      return outcome;
    },
  });
  const pending = () => queue.getPending().map((queued) => `${queued.op} ${queued.id}`);
  return { ...options, replay, queue, pending };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('two writes of one day', () => {
  it.each([
    ['upsert A', 'upsert A', [], []],
    ['upsert A', 'delete A', [], []],
    ['delete A', 'upsert A', [], []],
    ['delete A', 'upsert B', ['delete A'], []],
    ['upsert A', 'delete B', ['upsert A'], []],
    ['delete A', 'delete B', ['delete A'], []],
    ['upsert A', 'upsert B', [], ['A']],
    ['upsert A 2026-03-02T00:00:00.000Z', 'upsert B', [], ['A']],
    ['upsert A 2026-03-03', 'upsert B', ['upsert A'], []],
  ] as const)('%s, then %s, leaves %j', (first, second, left, lost) => {
    const { queue, pending } = setUp();
    queue.enqueue(op(first));
    const displaced = queue.enqueue(op(second)).map(({ id }) => id);
    expect([pending(), displaced]).toEqual([[...left, second], lost]);
  });

  it.each([null, { id: 'A', note: 'server' }])('keeps the first prior row %j', (priorRow) => {
    const { queue } = setUp();
    queue.enqueue(op('upsert A', { priorRow }));
    queue.enqueue(op('delete A', { priorRow: { id: 'A', note: 'optimistic' } }));
    expect(queue.getPending()[0]?.priorRow).toEqual(priorRow);
  });
});

describe('a drain', () => {
  it('goes on after a refusal and pauses at a transient failure', async () => {
    const { queue, replay, pending } = setUp();
    for (const id of 'ABCD') queue.enqueue(op(`delete ${id}`));
    replay.mockResolvedValueOnce({ kind: 'drop' });
    replay.mockResolvedValueOnce({ kind: 'success' });
    expect(await queue.drain()).toEqual({ replayed: 1, dropped: 1, remaining: 2 });
    expect(pending()).toEqual(['delete C', 'delete D']);
    expect(replay).toHaveBeenCalledTimes(3);
  });

  it('keeps a write that replaced the one in flight, and leaves alone what somebody else sends', async () => {
    const { queue, isHeld, replay, pending } = setUp();
    queue.enqueue(op('upsert A'), op('delete B'));
    isHeld.mockImplementation(({ id }) => id === 'B');
    replay.mockImplementationOnce(async () => {
      queue.enqueue(op('delete A'));
      return { kind: 'success' };
    });
    await queue.drain();
    expect(replay).toHaveBeenCalledOnce();
    expect(pending()).toEqual(['delete B', 'delete A']);
  });

  it('leaves the stored queue alone when a forced sign-out interrupts it', async () => {
    const { queue, replay, pending } = setUp();
    queue.enqueue(op('upsert A'));
    replay.mockImplementationOnce(async () => {
      queue.clearForLogout({ keepPersisted: true });
      return OFFLINE;
    });
    await queue.drain();
    expect([pending(), vi.getTimerCount()]).toEqual([['upsert A'], 0]);
    queue.clearForLogout();
    expect(pending()).toEqual([]);
  });

  it('neither reads nor writes while the store is not ours', async () => {
    const { queue, isReady, pending } = setUp();
    queue.enqueue(op('upsert A'));
    isReady.mockReturnValue(false);
    expect(await queue.drain()).toEqual({ replayed: 0, dropped: 0, remaining: 0 });
    expect(() => queue.enqueue(op('delete B'))).toThrow('not ready');
    isReady.mockReturnValue(true);
    expect(pending()).toEqual(['upsert A']);
  });
});

describe('retries', () => {
  async function secondsToNextRetry(): Promise<number> {
    const before = Date.now();
    await vi.advanceTimersToNextTimerAsync();
    return (Date.now() - before) / 1000;
  }

  it('are ten, until an outside trigger renews them', async () => {
    const { queue } = setUp();
    queue.enqueue(op('upsert A'));
    queue.scheduleRetry();
    const waits = [];
    while (vi.getTimerCount() > 0) waits.push(await secondsToNextRetry());
    expect(waits).toEqual([2, 4, 8, 16, 32, 64, 120, 120, 120, 120]);
    await queue.drain();
    expect(await secondsToNextRetry()).toBe(2);
  });

  it("honour the server's wait up to five minutes, and never move earlier", async () => {
    const { queue, replay } = setUp();
    queue.enqueue(op('upsert A'));
    replay.mockResolvedValueOnce({ ...OFFLINE, retryAfterMs: 900_000 });
    await queue.drain();
    await queue.drain();
    expect(await secondsToNextRetry()).toBe(300);
  });
});

it('adopts kept writes except where a newer one is queued', () => {
  const { queue, pending } = setUp();
  const kept = [
    op('upsert A'),
    op('delete B 2026-03-03'),
    op('upsert C 2026-03-03'),
    { id: 'junk' },
  ];
  queue.enqueue(op('upsert N'));
  expect(queue.adoptKept(kept)).toHaveLength(2);
  expect(pending()).toEqual(['delete B', 'upsert C', 'upsert N']);
});

it('reads again only the month that has changed, since a vacation may last a year', () => {
  const { queue, pending } = setUp();
  queue.enqueue(op('upsert A 2026-01-01'), op('upsert B 2026-02-01'), op('upsert C 2026-03-01'));
  expect(pending()).toHaveLength(3);
  const parse = vi.spyOn(JSON, 'parse');
  queue.enqueue(op('upsert D 2026-02-02'));
  expect(pending()).toEqual(['upsert A', 'upsert B', 'upsert C', 'upsert D']);
  const texts = parse.mock.calls.map(([text]) => text);
  expect(texts.filter((text) => /2026-0[13]/.test(text))).toEqual([]);
  expect(texts.filter((text) => text.includes('2026-02'))).not.toEqual([]);
});

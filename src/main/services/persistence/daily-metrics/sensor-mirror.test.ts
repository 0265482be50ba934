import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { testId } from '@main/testing/test-id';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { registerLocalReadCache } from '../query/read-caches';
import type { MirrorRow } from '../sdk-storage';
import { eachTestStore } from '../testing/each-test-store';
import { parseSensorMirrorPolicy, SensorMirrorPolicyStore } from './sensor-policy';

const NOW = Date.parse('2026-09-04T12:00:00Z');
const scope = { actorId: testId(1), companyId: testId(2) };

const daysAgo = (days: number): string => new Date(NOW - days * 86_400_000).toISOString();

/**
 * A valid answer, in which the cutoff agrees with the 90 days counted from NOW. Tests override
 * single fields to break it or to shift it.
 */
const answer = (own: Readonly<Record<string, unknown>> = {}) => ({
  sensor_history_days: 90,
  sensor_history_before: daysAgo(90),
  omitted_metric_keys: ['heart_rate'],
  ...own,
});

/**
 * By default a reading that the policy covers: a sensor key from a device, in the account's
 * company. Its id is 100 + n, so reading 5 is testId(105).
 */
const reading = (n: number, measured_at: string, own: MirrorRow = {}): MirrorRow => ({
  id: testId(100 + n),
  user_id: testId(3),
  company_id: scope.companyId,
  metric_key: 'steps',
  measured_at,
  source_type: 'device',
  ...own,
});

const held = eachTestStore();
let window: ReturnType<ReturnType<typeof createStandInDesktop>['windows']['add']>;
let release: () => void;

beforeEach(() => {
  // The clock must stand at NOW before an answer is parsed, since its cutoff is judged against the
  // current time.
  vi.useFakeTimers({ now: NOW });
  const desktop = createStandInDesktop();
  release = installDesktop(desktop);
  window = desktop.windows.add();
  held.store.setAccountSource(() => scope);
  held.store.bindOwner(scope.actorId);
});
afterEach(() => {
  release();
  vi.useRealTimers();
});

/**
 * Both helpers are functions because the messages and rows must be read afresh after each step of
 * the clock.
 */
const rereads = () => window.page.received('sync:changes:metric_entries');
const ids = (): unknown[] => held.store.getRows('metric_entries').map(({ id }) => id);

describe('a sensor policy', () => {
  it.each([
    ['with the days as text', { sensor_history_days: '90' }],
    ['with other days', { sensor_history_days: 30 }],
    ['that cuts recent history', { sensor_history_before: daysAgo(89) }],
    ['that omits more than sensors', { omitted_metric_keys: ['heart_rate', 'mood'] }],
    ['that omits nothing named', { omitted_metric_keys: undefined }],
  ])('%s is rejected', (_, own) => {
    expect(parseSensorMirrorPolicy(answer(own))).toBeNull();
  });

  // The cutoff lies 60 seconds later than the local clock allows for, which is tolerated, whereas
  // the full day in the case of 89 days is not.
  it('may come from a server whose clock is a minute ahead', () => {
    const before = new Date(Date.parse(daysAgo(90)) + 60_000).toISOString();
    expect(parseSensorMirrorPolicy(answer({ sensor_history_before: before }))).not.toBeNull();
  });

  it('deletes in small rounds and refreshes the windows at the end', () => {
    const rows = Array.from({ length: 2500 }, (_, n) => reading(n, daysAgo(200)));
    held.store.storeRows('metric_entries', [...rows, reading(2500, daysAgo(1))]);
    const cache = { clearCache: vi.fn() };
    const unregister = registerLocalReadCache(cache);
    // Of 2501 rows the call itself deletes 1000, the next round leaves 501, and the third takes
    // the last 500 old ones, so only the recent reading 2500 remains.
    expect(held.store.applySensorMirrorPolicy(answer())).toBe(1000);
    vi.advanceTimersByTime(25);
    expect(ids()).toHaveLength(501);
    vi.advanceTimersByTime(25);
    expect(ids()).toEqual([testId(2600)]);
    // Cached results are dropped after each round, but the windows hear of it once, after the
    // last, so they don't reread for every round.
    expect(cache.clearCache).toHaveBeenCalledTimes(3);
    expect(rereads()).toEqual([]);
    vi.advanceTimersByTime(1000);
    expect(rereads()).toHaveLength(1);
    unregister();
  });

  it('spares what people wrote, what is unsent and what it can not place in time', () => {
    const kept = [
      reading(1, daysAgo(200), { source_type: 'trainer' }),
      reading(2, daysAgo(200), { metric_key: 'body_weight' }),
      reading(3, daysAgo(200), { company_id: testId(9) }),
      reading(4, 'long ago'),
      reading(5, daysAgo(200)),
    ];
    held.store.storeRows('metric_entries', [...kept, reading(6, daysAgo(200))]);
    // The pending change names reading 5, which would otherwise be deleted just like reading 6.
    const change = {
      id: testId(105),
      table: 'metric_entries',
      operation: 'update',
      timestamp: daysAgo(0),
    };
    held.store.storeRows('_pending_changes', [
      { id: 'metric_entries', table_name: 'metric_entries', changes: JSON.stringify([change]) },
    ]);
    expect(held.store.applySensorMirrorPolicy(answer())).toBe(1);
    vi.advanceTimersByTime(1000);
    expect(ids()).toEqual(kept.map(({ id }) => id));
  });

  it('only tightens, and admits no row that it would delete', () => {
    const policies = new SensorMirrorPolicyStore(held.db);
    held.store.storeRows('metric_entries', [reading(1, daysAgo(1), { metric_key: 'heart_rate' })]);
    // This reading is only a day old, so it goes because its key is omitted and not because of its
    // age.
    expect(held.store.applySensorMirrorPolicy(answer())).toBe(1);
    held.store.applySensorMirrorPolicy(
      answer({ sensor_history_before: daysAgo(100), omitted_metric_keys: ['steps'] }),
    );
    // The second answer has an earlier cutoff, which would let older readings back in, so the
    // cutoff of 90 days stays. The omitted keys are united.
    const policy = policies.read(scope.actorId, scope.companyId);
    expect(policy).toEqual({
      before: '2026-06-06T12:00:00.000000000Z',
      omitted: ['heart_rate', 'steps'],
    });
    // Only narrows the type, as the expectation above has already failed on null.
    if (!policy) return;
    // Reading 1 is refused for its omitted key and reading 3 for lying half a day before the
    // cutoff. Manual entries and deleted rows pass whatever their age.
    const admitted = [
      reading(1, daysAgo(1)),
      reading(2, daysAgo(1), { metric_key: 'hrv_sdnn_ms' }),
      reading(3, daysAgo(90.5), { metric_key: 'hrv_sdnn_ms' }),
      reading(4, daysAgo(200), { source_type: 'manual' }),
      reading(5, daysAgo(200), { deleted_at: daysAgo(0) }),
    ].filter((row) => policies.admits(row, policy));
    expect(admitted.map(({ id }) => id)).toEqual([102, 104, 105].map(testId));
  });

  it('stops cleaning up when somebody else signs in', () => {
    const rows = Array.from({ length: 1500 }, (_, n) => reading(n, daysAgo(200)));
    held.store.storeRows('metric_entries', rows);
    held.store.applySensorMirrorPolicy(answer());
    held.store.setAccountSource(() => ({ ...scope, companyId: testId(9) }));
    vi.advanceTimersByTime(1000);
    // The first 1000 went within the call. The pending round finds another company and leaves the
    // rest.
    expect(ids()).toHaveLength(500);
  });
});

it('fetches the readings again, once, when the server drops the policy', () => {
  const rows = Array.from({ length: 1500 }, (_, n) => reading(n, daysAgo(200)));
  held.store.storeRows('metric_entries', rows);
  held.store.setSyncCursor('metric_entries', 'cursor');
  const fallback = { sensor_policy_fallback: true };
  // With no policy held there is nothing to fall back from, so the cursor stays.
  expect(held.store.consumeSensorMirrorFallback(fallback)).toBe(false);
  held.store.applySensorMirrorPolicy(answer());
  expect(held.store.consumeSensorMirrorFallback({})).toBe(false);
  expect(held.store.getSyncCursor('metric_entries')).toBe('cursor');
  expect(held.store.consumeSensorMirrorFallback(fallback)).toBe(true);
  // Without a cursor the next sync starts from the beginning and brings back the deleted readings.
  expect(held.store.getSyncCursor('metric_entries')).toBeNull();
  vi.advanceTimersByTime(1000);
  // Dropping the policy also ends the cleanup, so the 500 rows that were still due survive.
  expect(ids()).toHaveLength(500);
  expect(held.store.consumeSensorMirrorFallback(fallback)).toBe(false);
});

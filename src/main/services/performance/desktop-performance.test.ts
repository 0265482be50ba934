/*
 * Tests performance telemetry from the timing calls to the incidents that the watchdog reports.
 * The watchdog, its ring reader and its journal are real but run on the test's own thread, driven
 * by a clock that the tests move by hand. `block` lets time pass without timers, as a stalled main
 * thread would, and `run` lets timers fire as well. Incidents collect in a shared list, which
 * `story` condenses into kind and recovery.
 */
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ProcessMetric } from '../../platform/desktop';
import { Aggregates } from './aggregates';
import * as telemetry from './desktop-performance';
import { RingReader } from './ring/reader';
import { createProcessResourceSampler } from './samplers';
import { Journal } from './watchdog/journal';
import type { Incident } from './watchdog/protocol';
import { CHECK_INTERVAL_MS, Watchdog } from './watchdog/watchdog';

let incidents: Incident[];
let watchdog: Watchdog;
let now: number;
let isDeaf: boolean;

/** The real watchdog on the test's thread, and a clock that can run while no timer does. */
function start(directory = temporaryFolder()): string {
  // The processor time grows by 0.2 seconds per second of the clock. Spread over two logical
  // processors, that is the 10 percent expected further down.
  const processes = async (): Promise<ProcessMetric[]> => [
    { role: 'main', pid: 1, createdAt: 0, cpuSeconds: now / 5000, workingSetKib: 2 },
  ];
  telemetry.startDesktopPerformance({
    enabled: true,
    directory,
    logicalProcessors: 2,
    sampleProcesses: createProcessResourceSampler(processes, 2),
    sampleSystemMemory: async () => ({ freeRamBytes: 7 }),
    onIncident: (incident) => incidents.push(incident),
    spawnWatchdog({ shared, catalogs }, onMessage) {
      const mine = new Watchdog({
        ring: new RingReader(shared, catalogs),
        journal: new Journal(directory),
        now: () => now,
        post: (message) => void Promise.resolve(message).then(onMessage),
      });
      // Kept so that `block` and `run` can drive the watchdog of the latest start.
      watchdog = mine;
      return (message) => message.type === 'batch' && !isDeaf && mine.receive(message);
    },
  });
  return directory;
}

/**
 * Moves the clock in steps of the check interval and lets the watchdog look after each, so it sees
 * the stall grow while the main thread's timers stand still.
 */
function block(ms: number): void {
  for (let left = ms; left > 0; left -= CHECK_INTERVAL_MS) {
    now += Math.min(left, CHECK_INTERVAL_MS);
    watchdog.check();
  }
}

/**
 * The test's clock and the fake timers are separate, so each second has to be passed on both. The
 * last check lets the watchdog see what the timers have just written.
 */
async function run(seconds: number): Promise<void> {
  for (let second = 0; second < seconds; second++) {
    block(1000);
    await vi.advanceTimersByTimeAsync(1000);
    watchdog.check();
  }
}

const read = (table: string, ms: number) =>
  telemetry.measureDesktopPerformance('storage.read', { table }, () => block(ms));

const story = () => incidents.map(({ kind, recovered }) => `${kind} ${recovered}`);

beforeEach(() => {
  incidents = [];
  isDeaf = false;
  // Just before the ring's clock turns negative.
  now = 2 ** 31 - 3000;
  vi.useFakeTimers({
    toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date'],
  });
  // Timings read this clock, while `Date` follows the fake timers.
  vi.spyOn(performance, 'now').mockImplementation(() => now);
});

afterEach(() => {
  // Stops the telemetry while the fake timers are still in place, since its own timers were made
  // with them.
  telemetry.stopDesktopPerformance();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('names what ran during a stall and just before it, and reports when it ended', async () => {
  start();
  await run(1);
  // Of the two short reads, only the one of 16 ms is expected among the recent operations; the one
  // of 15 ms is too short to be kept.
  read('tasks', 16);
  read('profiles', 15);
  read('client_notes', 6000);
  await run(2);
  expect(story().toSorted()).toEqual([
    'main.stall false',
    'main.stall true',
    'operation.slow true',
  ]);
  expect(incidents[0]).toMatchObject({
    operation: 'storage.read',
    metadata: { table: 'client_notes' },
    context: {
      activeOperations: [{ metadata: { table: 'client_notes' } }],
      recentOperations: [{ metadata: { table: 'tasks' }, durationMs: 16, outcome: 'ok' }],
    },
  });
});

it('names the cause of a stall during which the watchdog was held up, too', async () => {
  start();
  telemetry.measureDesktopPerformance('storage.write', {}, () => {
    // Four seconds pass without a check, as if the watchdog's thread had stood still too; only the
    // six after them are watched.
    now += 4000;
    block(6000);
  });
  await run(1);
  expect(incidents[0]).toMatchObject({ kind: 'main.stall', operation: 'storage.write' });
});

it('reports at the next start a stall that the process did not survive, once', async () => {
  const directory = start();
  block(6000);
  // Both restarts use the same directory. The first reports the stall from the journal, and the
  // second must not report it again.
  for (const _restart of [1, 2]) {
    telemetry.stopDesktopPerformance();
    start(directory);
    await run(1);
  }
  expect(story()).toEqual(['main.stall false']);
});

it('mistakes neither a sleep nor the moments after it for slowness', async () => {
  start();
  // This operation spans the whole pause of 20 seconds. Neither it nor the read of 500 ms straight
  // after the resume may count as slow.
  const finish = telemetry.beginDesktopPerformance('sync.pull');
  telemetry.pauseDesktopPerformance();
  block(20_000);
  telemetry.resumeDesktopPerformance();
  read('tasks', 500);
  await run(6);
  finish();
  await run(1);
  expect(story()).toEqual([]);
});

// Rounded to hundredths, the two durations are 99.99 and 100.00 ms. The second read of the same
// table must not add another incident.
it.each([
  [99.994, 0],
  [99.996, 1],
])('a query of %s ms gives %i incidents, however often it repeats', async (ms, count) => {
  start();
  read('tasks', ms);
  read('tasks', ms);
  await run(1);
  expect(incidents).toHaveLength(count);
});

it('passes three slow incidents a minute, and still a stall after them', async () => {
  start();
  // Four different operations are slow within the same minute, so one incident is held back. The
  // stall that follows must still get through.
  for (const operation of ['storage.read', 'storage.write', 'ui.action', 'sync.apply'] as const)
    telemetry.measureDesktopPerformance(operation, {}, () => block(250));
  await run(1);
  expect(incidents).toHaveLength(3);
  block(6000);
  await run(1);
  expect(story()).toContain('main.stall false');
});

it('judges only a visible page hung, and takes no more than 128 samples a second', async () => {
  start();
  const sample = { operation: 'ui.longtask', durationMs: 1 };
  const tell = (id: number, visible: boolean, count = 0) =>
    telemetry.ingestRendererPerformance(
      { version: 1, heartbeat: true, visible, screen: 'home', samples: Array(count).fill(sample) },
      id,
    );
  // Four batches of 30 make 120 samples. Ten more would make 130, over the limit of 128, so that
  // batch is refused.
  expect([30, 30, 30, 30, 10].map((count) => tell(1, false, count))).toEqual([
    true,
    true,
    true,
    true,
    false,
  ]);
  tell(2, true);
  // Both pages are silent for these 47 seconds, but page 1 was last reported as hidden, so only
  // page 2 counts as hung. Its next message ends the hang.
  await run(47);
  expect(tell(2, true, 10)).toBe(true);
  await run(2);
  expect(story()).toEqual(['renderer.hang false', 'renderer.hang true']);
});

it('ends a flush after two seconds when the watchdog is silent', async () => {
  start();
  // With a watchdog that answers, this resolves although no fake timer is advanced.
  await telemetry.flushDesktopPerformance();
  isDeaf = true;
  const ended = vi.fn();
  void telemetry.flushDesktopPerformance().then(ended);
  await vi.advanceTimersByTimeAsync(1999);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).toHaveBeenCalled();
});

it('gives the sync diagnosis a summary from the second process sample, while it is fresh', async () => {
  start();
  // Two seconds are too few for a second process sample, which the summary needs; the 15 that
  // follow are enough.
  await run(2);
  expect(telemetry.getSyncDiagnosticPerformance()).toBeUndefined();
  await run(15);
  expect(telemetry.getSyncDiagnosticPerformance()).toMatchObject({
    process_cpu_percent: 10,
    process_rss_bytes: 2048,
    system_free_bytes: 7,
  });
  // Only `Date` jumps ahead here, and 61 seconds make the summary too old to be given out.
  vi.setSystemTime(Date.now() + 61_000);
  expect(telemetry.getSyncDiagnosticPerformance()).toBeUndefined();
});

it('merges the dimensions that find no room', () => {
  const aggregates = new Aggregates();
  // Of the 1015 tables, 1013 get an aggregate of their own and the last two share the overflow.
  // That makes 1014 in all, with both timings of 16 ms in the overflow's first bucket.
  for (let n = 0; n < 1015; n++) aggregates.add('storage.read', { table: `t${n}` }, 16, 'ok');
  expect(aggregates.all()).toHaveLength(1014);
  expect(aggregates.all().at(-1)).toMatchObject({
    dimensionMixed: true,
    buckets: [2, 0, 0, 0, 0, 0, 0],
  });
});

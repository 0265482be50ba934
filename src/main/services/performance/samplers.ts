/** Turn cumulative counters into shares of the time between two readings. */
import { cpus } from 'node:os';
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { hundredths, within } from '@shared/performance/limits';
import type { ProcessMetric, ProcessRole } from '../../platform/desktop';

const MIN_INTERVAL_MS = 250;
const MAX_PROCESSES = 64;
const MAX_KIBIBYTES = 2 ** 40;

const monotonic = () => performance.now();

/**
 * The first reading is taken at creation, so the first call already has an interval to measure.
 * The counters are in microseconds: 30,000 user and 20,000 system over 1,000 ms give 30 ms, 20 ms
 * and 5 percent. Work on several threads can exceed 100.
 */
export function createMainCpuSampler(clock = monotonic, read = () => process.cpuUsage()) {
  let before = { at: clock(), ...read() };
  return () => {
    const at = clock();
    const interval = at - before.at;
    // Too short an interval leaves `before` untouched, so the next call covers the whole time
    // since the last accepted reading.
    if (interval < MIN_INTERVAL_MS) return undefined;
    const { user, system } = read();
    const userMs = Math.max(0, user - before.user) / 1000;
    const systemMs = Math.max(0, system - before.system) / 1000;
    before = { at, user, system };
    return {
      scope: 'main-process',
      normalization: 'single-logical-core',
      intervalMs: Math.round(interval),
      userMs,
      systemMs,
      utilizationPercent: hundredths(((userMs + systemMs) / interval) * 100),
    };
  };
}

/** How busy the whole machine was since the last call, in percent. */
export function createSystemCpuSampler(): () => number | undefined {
  const read = () => {
    const times = cpus().map((cpu) => cpu.times);
    // Times are added over all cores, so 600 idle out of 800 passed gives 25 percent busy.
    return { idle: sum(times.map(({ idle }) => idle)), all: sum(times.flatMap(Object.values)) };
  };
  let before = read();
  return () => {
    const now = read();
    const [idle, all] = [now.idle - before.idle, now.all - before.all];
    before = now;
    // Two calls in quick succession may see no time pass, and dividing by 0 would give NaN.
    return all > 0 ? hundredths(100 - (idle / all) * 100) : undefined;
  };
}

export interface RoleEntry {
  readonly role: ProcessRole;
  readonly count: number;
  readonly workingSetBytes?: number;
  readonly privateBytes?: number;
  /** Of the whole machine; only when every process of the role was read before. */
  readonly cpuPercent?: number;
  readonly cpuIntervalMs?: number;
}

/**
 * Unknown sizes are left out of the sum; with none known the result is undefined rather than 0.
 */
function totalBytes(kibibytes: readonly (number | undefined)[]): number | undefined {
  const known = kibibytes.filter((value) => within(value, MAX_KIBIBYTES));
  return known.length > 0 ? Math.round(sum(known) * 1024) : undefined;
}

/**
 * The system can give a process id to a new process, so the creation time is part of the key.
 */
const identityOf = ({ pid, createdAt }: ProcessMetric) => `${pid}:${createdAt}`;

export function createProcessResourceSampler(
  read: () => Promise<readonly ProcessMetric[]>,
  logicalProcessors: number,
  clock = monotonic,
): () => Promise<readonly RoleEntry[]> {
  let before = { at: 0, seconds: new Map<string, number>() };
  return async () => {
    const metrics = (await read()).slice(0, MAX_PROCESSES);
    const at = clock();
    const elapsed = at - before.at;
    const shareOf = (metric: ProcessMetric) => {
      // A process with no earlier reading gets NaN, which withholds the CPU figures of its whole
      // role, so the first call has none.
      const used = metric.cpuSeconds - (before.seconds.get(identityOf(metric)) ?? Number.NaN);
      // The factor is 1,000 ms a second times 100 percent: 2 s used in 10,000 ms on 8 processors
      // is 200,000 / 80,000 = 2.5 percent of the machine.
      return (used * 100_000) / (elapsed * Math.max(1, logicalProcessors));
    };
    const entries = [...groupBy(metrics, ({ role }) => role)].map(([role, same]) => {
      const shares = same.map(shareOf);
      return {
        role,
        count: same.length,
        workingSetBytes: totalBytes(same.map((each) => each.workingSetKib)),
        privateBytes: totalBytes(same.map((each) => each.privateKib)),
        ...(shares.every((share) => within(share, Number.MAX_VALUE)) && {
          cpuPercent: Math.min(100, hundredths(sum(shares))),
          cpuIntervalMs: Math.round(elapsed),
        }),
      };
    });
    const readable = metrics.filter(({ cpuSeconds }) => within(cpuSeconds, Number.MAX_VALUE));
    // Replacing the whole map forgets processes that have ended.
    before = { at, seconds: new Map(readable.map((each) => [identityOf(each), each.cpuSeconds])) };
    return entries;
  };
}

/*
 * Joins figures taken at two different times. readMachine waits for the processes and the memory
 * and keeps them with their time; sample reads the main thread at once and adds the kept figures
 * with their age. Delay and utilization cover the span since the last reset, which sample itself
 * ends. diagnosis measures nothing: it returns the kept reading and the delay of the last sample.
 */
import { freemem, totalmem } from 'node:os';
import { monitorEventLoopDelay, performance } from 'node:perf_hooks';
import { sum } from '@shared/core/numbers';
import type { DiagnosticPerformance } from '@shared/mirror/sync-diagnosis';
import { hundredths } from '@shared/performance/limits';
import type { SystemMemory } from '../../platform/desktop';
import { type ResourceSample, sanitizeDesktopPerformanceResourceSample } from './incident-context';
import { createMainCpuSampler, createSystemCpuSampler, type RoleEntry } from './samplers';
import type { TimedHeap } from './window-table';

/**
 * Part of every measured distance, so it is subtracted: a maximum of 350,000,000 ns is 350 ms and
 * leaves a delay of 250 ms. Just after a reset the result would be negative and becomes 0.
 */
const DELAY_RESOLUTION_MS = 100;
const DIAGNOSIS_MAX_AGE_MS = 60_000;

export interface ResourceSources {
  readonly logicalProcessors: number;
  sampleProcesses(): Promise<readonly RoleEntry[]>;
  sampleSystemMemory(): Promise<SystemMemory>;
}

/** Keeps the latest figures of the main thread, the application's processes and the machine. */
export class ResourceMonitor {
  readonly #delays = monitorEventLoopDelay({ resolution: DELAY_RESOLUTION_MS });
  readonly #mainCpu = createMainCpuSampler();
  readonly #systemCpu = createSystemCpuSampler();
  #utilization = performance.eventLoopUtilization();
  #eventLoopDelayMs = 0;
  /**
   * Replaced as a whole, so roles, memory and time belong to the same reading.
   */
  #machine: { at: number; roles: readonly RoleEntry[]; memory: SystemMemory } | undefined;

  constructor(private readonly sources: ResourceSources) {
    this.#delays.enable();
  }

  async readMachine(): Promise<void> {
    const { sources } = this;
    try {
      // If either source fails, neither result is kept.
      const [roles, memory] = await Promise.all([
        sources.sampleProcesses(),
        sources.sampleSystemMemory(),
      ]);
      this.#machine = { at: Date.now(), roles, memory };
    } catch {
      // The last reading stays, and its age shows.
    }
  }

  /** Covers the time since the last sample. */
  sample(pageHeap: TimedHeap | undefined): ResourceSample | undefined {
    const cpu = this.#mainCpu();
    // Leaves before the reset, so the next sample also covers this span's delay and utilization.
    if (!cpu) return undefined;
    // With the earlier reading as argument the result covers only the time since then.
    const { utilization } = performance.eventLoopUtilization(this.#utilization);
    // The monitor measures the whole distance between two of its own timers.
    this.#eventLoopDelayMs = hundredths(Math.max(0, this.#delays.max / 1e6 - DELAY_RESOLUTION_MS));
    // Must come after both values are read, because it clears them.
    this.reset();
    const now = Date.now();
    // Undefined until the first reading; the sanitizer then leaves the ages out.
    const machineAge = this.#machine && now - this.#machine.at;
    // Turns the main thread's figure into a share of the whole machine: 200 percent on 8
    // processors is 25.
    const { logicalProcessors } = this.sources;
    const memory = process.memoryUsage();
    const heap = pageHeap && {
      heapScope: 'sampled-renderer-isolate',
      heapAgeMs: now - pageHeap.at,
      heapUsedBytes: pageHeap.usedBytes,
      heapTotalBytes: pageHeap.totalBytes,
    };
    // Free memory is required, so until the first reading it comes from freemem; without it the
    // sanitizer would refuse the sample.
    return sanitizeDesktopPerformanceResourceSample({
      sampledAtMs: now,
      intervalMs: cpu.intervalMs,
      system: {
        logicalProcessors,
        cpuPercent: this.#systemCpu(),
        totalRamBytes: totalmem(),
        ...(this.#machine?.memory ?? { freeRamBytes: freemem() }),
        nativeMemoryAgeMs: machineAge,
      },
      main: {
        cpuPercent: Math.min(100, hundredths(cpu.utilizationPercent / logicalProcessors)),
        rssBytes: memory.rss,
        heapUsedBytes: memory.heapUsed,
        heapTotalBytes: memory.heapTotal,
        externalBytes: memory.external,
        arrayBuffersBytes: memory.arrayBuffers,
        eventLoopDelayMs: this.#eventLoopDelayMs,
        eventLoopUtilizationPercent: hundredths(utilization * 100),
      },
      processes: this.#machine?.roles.map((entry) =>
        entry.role === 'renderer' ? { ...entry, ...heap } : entry,
      ),
      processesAgeMs: machineAge,
    });
  }

  diagnosis(): DiagnosticPerformance | undefined {
    if (!this.#machine || Date.now() - this.#machine.at > DIAGNOSIS_MAX_AGE_MS) return undefined;
    const { at, roles, memory } = this.#machine;
    // Without any processor figure the sum below would be 0 and look like an idle application. An
    // empty list also ends here, since every is true for it.
    if (roles.every(({ cpuPercent }) => cpuPercent === undefined)) return undefined;
    // A process that lacks one figure counts as 0 in that sum.
    return {
      captured_at: new Date(at).toISOString(),
      process_rss_bytes: sum(roles.map(({ workingSetBytes = 0 }) => workingSetBytes)),
      process_cpu_percent: hundredths(sum(roles.map(({ cpuPercent = 0 }) => cpuPercent))),
      system_available_bytes: memory.availableRamBytes,
      system_free_bytes: memory.freeRamBytes,
      event_loop_delay_ms: this.#eventLoopDelayMs,
    };
  }

  /**
   * Starts a new span for delay and utilization together. The last delay and the machine reading
   * stay, so diagnosis still has them.
   */
  reset(): void {
    this.#delays.reset();
    this.#utilization = performance.eventLoopUtilization();
  }

  stop(): void {
    this.#delays.disable();
  }
}

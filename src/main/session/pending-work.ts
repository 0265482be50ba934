import type { PendingWorkCounts } from '@shared/bridge/members/session';
import { sum } from '@shared/core/numbers';
import { logger } from '../logger';
import { sdkStorage } from '../services/persistence/sdk-storage';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { unsentLedger } from '../services/sdk/offline/queues/unsent-ledger';
import { sideQueues } from '../services/sync/side-queues';
import { studioCommands } from '../services/training/programs/studio-commands';

/** A sign-out waits at most this long for work to reach the server. */
const LOGOUT_FLUSH_TIMEOUT_MS = 8_000;

/** One place where work waits that is not on the server yet. */
export interface PendingWorkSource {
  readonly name: string;
  count(): number;
  breakdown?(): ReadonlyMap<string, number>;
  flush?(): Promise<unknown>;
}

const sources = new Map<string, PendingWorkSource>();

export function registerPendingWorkSource(source: PendingWorkSource): void {
  sources.set(source.name, source);
}

const defaultSources: readonly PendingWorkSource[] = [
  {
    name: 'outbox',
    count: () => sum(sdkStorage.getPendingOutboxCounts().values()),
    breakdown: () => sdkStorage.getPendingOutboxCounts(),
    flush: () => mainSdkService.drainOutbox('logout'),
  },
  { name: 'unsent', count: () => unsentLedger.list().length },
  { name: 'program_drafts', count: () => studioCommands.countUnsaved() },
  {
    name: 'kept',
    count: () => {
      const userId = mainSdkService.getUserId();
      return userId ? sdkStorage.countKeptWorkFor(userId) : 0;
    },
  },
];
for (const source of defaultSources) registerPendingWorkSource(source);

const allSources = (): PendingWorkSource[] => [
  ...sources.values(),
  ...sideQueues().map(({ name, count, drain }) => ({ name, count, flush: drain })),
];

export function countPendingWork(): PendingWorkCounts {
  const bySource: Record<string, number> = {};
  const perTable: Record<string, number> = {};
  for (const source of allSources()) {
    try {
      bySource[source.name] = Math.max(0, Math.floor(source.count()));
    } catch (error) {
      logger.error(`[PendingWork] count of ${source.name} failed:`, error);
      bySource[source.name] = 0;
    }
    try {
      for (const [table, count] of source.breakdown?.() ?? [])
        if (count > 0) perTable[table] = (perTable[table] ?? 0) + count;
    } catch {
      // The total above is still correct; only its breakdown is missing.
    }
  }
  return { total: sum(Object.values(bySource)), bySource, perTable };
}

async function flushSources({ bySource }: PendingWorkCounts): Promise<void> {
  const waiting = allSources().filter(({ name }) => (bySource[name] ?? 0) > 0);
  await Promise.all(
    waiting.map(async (source) => {
      try {
        await source.flush?.();
      } catch (error) {
        logger.error(`[PendingWork] flush of ${source.name} failed:`, error);
      }
    }),
  );
}

/** Tries to send everything, for at most the given time; returns what is left. */
export async function flushPendingWork(
  timeoutMs = LOGOUT_FLUSH_TIMEOUT_MS,
): Promise<PendingWorkCounts> {
  let left = countPendingWork();
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, timeoutMs);
    timer.unref();
  });
  // What the server takes may be what others wait for, such as a goal for its milestones, or bring as
  // much to send, as a deleted course does with its only module.
  for (let before = ''; left.total > 0 && before !== JSON.stringify(left); ) {
    before = JSON.stringify(left);
    await Promise.race([flushSources(left), limit]);
    left = countPendingWork();
  }
  clearTimeout(timer);
  return left;
}

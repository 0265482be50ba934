import type { Release } from '@shared/core/release';
import { logger } from '../../logger';
import type { MirrorRow } from '../persistence/sdk-storage';

/**
 * A durable queue beside the outbox, for writes with routes of their own. Once registered it
 * counts as pending work, is drained with the outbox and gets back what a forced sign-out kept.
 */
export interface SideQueue {
  /** Its key in the pending-work counts. */
  readonly name: string;
  count(): number;
  drain(): Promise<unknown>;
  /** By table: restores one kept row. When it throws, the row stays kept for the next start. */
  readonly restore: Readonly<Record<string, (row: MirrorRow) => unknown>>;
}

const queues = new Set<SideQueue>();

export function registerSideQueue(queue: SideQueue): Release {
  queues.add(queue);
  return () => void queues.delete(queue);
}

export const sideQueues = (): SideQueue[] => [...queues];

/** Starts every queue's drain without waiting for it. */
export function drainSideQueues(): void {
  for (const queue of queues) {
    queue.drain().catch((error) => logger.warn(`[SdkSync] Drain of ${queue.name} failed:`, error));
  }
}

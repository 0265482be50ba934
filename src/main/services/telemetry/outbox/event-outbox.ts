/** The queues of all event kinds. Producers only queue; triggers decide when to send. */

import type { EventKind } from '@shared/bridge/performance-names';
import type { Release } from '@shared/core/release';
import { logger } from '../../../logger';
import { measureDesktopPerformance } from '../../performance/telemetry';
import { sdkAuthService } from '../../sdk/auth/sdk-auth-service';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { KindQueue, type OutboxSession } from './kind-queue';
import { BUILT_IN_KINDS, type EventKindSpec, type FlushTrigger } from './kinds';
import { activeStore } from './store';

const queues = new Map<EventKind, KindQueue>();
/**
 * Once true it stays true, and the session below then takes its tokens from mainSdkService.
 */
let isQuitting = false;

const session: OutboxSession = {
  getUserId: () => sdkAuthService.getUserId(),
  // By the time of the last flush the credential store has shut down.
  getAccessToken: async () =>
    isQuitting ? mainSdkService.getAuthToken() : sdkAuthService.getAccessToken(),
  getApiBaseUrl: () => mainSdkService.getApiBaseUrl(),
};

/**
 * Registering a kind again replaces its queue and so forgets the cooldown, failure count and
 * rejected token held in memory. The rows stay, because the queues share one store.
 */
export function registerEventKind(spec: EventKindSpec): void {
  queues.set(spec.kind, new KindQueue(spec, activeStore, session));
}

export const listEventKinds = (): readonly EventKindSpec[] =>
  [...queues.values()].map(({ spec }) => spec);

/**
 * Skips kinds that already have a queue, so a repeated call does not reset their state in memory.
 */
export function ensureBuiltInEventKinds(): void {
  for (const spec of BUILT_IN_KINDS) if (!queues.has(spec.kind)) registerEventKind(spec);
}

/** Returns how many were queued: 0 when they were refused. */
export function enqueueEvents(kind: EventKind, payloads: readonly unknown[]): Promise<number> {
  const metadata = { phase: 'enqueue', queue: kind, count: payloads.length };
  return measureDesktopPerformance('analytics.flush', metadata, async () => {
    const queue = queues.get(kind);
    if (queue) return queue.enqueue(payloads);
    // An unknown kind counts as refused and does not throw; recordAppOpen, for one, reacts to the
    // 0 by restoring its earlier time.
    logger.warn(`[event-outbox] refusing to queue unknown kind "${kind}"`);
    return 0;
  });
}

export const enqueueEvent = (kind: EventKind, payload: unknown): Promise<number> =>
  enqueueEvents(kind, [payload]);

/**
 * Does nothing for an unregistered kind, and returns at once during a cooldown or while another
 * flush is running. Awaiting it therefore does not prove that the queue is empty.
 */
export const flushEventOutbox = async (kind: EventKind): Promise<void> => queues.get(kind)?.flush();

export const clearEventOutboxKind = (kind: EventKind): void => queues.get(kind)?.clear();

export function flushEventOutboxForTrigger(trigger: FlushTrigger): void {
  // `||=` keeps the flag set when another trigger, such as a window blur, follows the quit.
  isQuitting ||= trigger === 'quit';
  for (const queue of queues.values())
    if (queue.spec.triggers.includes(trigger)) queue.flushInBackground();
}

/** Only the kinds that are registered by now get timers. */
export function armFlushTimers(): Release {
  const timers = listEventKinds().flatMap(
    ({ kind, triggers, startDelayMs, periodicIntervalMs }) => {
      // The queue is looked up when the timer fires, so a kind registered anew meanwhile is
      // flushed through its current queue.
      const flush = () => queues.get(kind)?.flushInBackground();
      // A periodic kind without an interval gets no timer: Node would treat an undefined delay as
      // 1 ms.
      const isPeriodic = triggers.includes('periodic') && periodicIntervalMs !== undefined;
      // `unref` keeps these timers from holding the process open.
      return [
        ...(triggers.includes('start') ? [setTimeout(flush, startDelayMs).unref()] : []),
        ...(isPeriodic ? [setInterval(flush, periodicIntervalMs).unref()] : []),
      ];
    },
  );
  // Node's clearTimeout also stops intervals, so one call ends both sorts of timer.
  return () => timers.forEach(clearTimeout);
}

import { type ConsentEpochs, epochOf, type HealthScope } from '@shared/health-consent';

export type HealthPurgeListener = (
  actor: string,
  scope: HealthScope,
  cutoff: string | undefined,
  epoch: number,
) => void;

const listeners = new Set<HealthPurgeListener>();

/** Whoever holds queued health data in memory hears of every erasure; returns the release. */
export function onHealthPurge(listener: HealthPurgeListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const clearHealthPurgeListeners = () => listeners.clear();

export const notifyHealthPurge: HealthPurgeListener = (...order) => {
  for (const listener of [...listeners]) listener(...order);
};

/**
 * True when a queued change came after what an erasure covers: later than its cutoff, and
 * under the consent that counts now. `time` is an ISO text or milliseconds.
 */
export function healthIntentAfterCutoff(
  time: string | number,
  captured: ConsentEpochs | undefined,
  scope: HealthScope,
  epoch: number,
  cutoff: string | undefined,
): boolean {
  if (cutoff === undefined) return false;
  return (
    new Date(time).getTime() > new Date(cutoff).getTime() && epochOf(captured ?? {}, scope) >= epoch
  );
}

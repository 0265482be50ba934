import type { HealthScope } from '@shared/health/health-consent';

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

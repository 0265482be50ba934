import type { HealthScope } from '@shared/sdk/health-consent';

export type HealthPurgeListener = (
  actor: string,
  scope: HealthScope,
  cutoff: string | undefined,
  epoch: number,
) => void;

const listeners = new Set<HealthPurgeListener>();

/** Notifies holders of in-memory health data of every erasure; returns the unsubscribe function. */
export function onHealthPurge(listener: HealthPurgeListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const clearHealthPurgeListeners = () => listeners.clear();

export const notifyHealthPurge: HealthPurgeListener = (...order) => {
  for (const listener of [...listeners]) listener(...order);
};

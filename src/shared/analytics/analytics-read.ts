import type { IpcResponse } from '../core/ipc-response';

/** Code of a response that was abandoned because its inputs changed while it was computed. */
export const ANALYTICS_READ_SUPERSEDED = 'ANALYTICS_READ_SUPERSEDED';

const supersededReasons = ['identity', 'inputs', 'protection', 'cache'] as const;

export type SupersededReason = (typeof supersededReasons)[number];

/** Not a failure to show: a newer query takes the place of this one. */
export class AnalyticsReadSupersededError extends Error {
  override readonly name = 'AnalyticsReadSupersededError';
  /** The same query can succeed when it is retried right away. */
  readonly retryable: boolean;

  constructor(readonly reason: SupersededReason) {
    super(
      reason === 'identity'
        ? 'Analytics account context changed during the read'
        : 'Analytics inputs changed during the read',
    );
    this.retryable = reason === 'inputs' || reason === 'protection';
  }
}

/** Why a query was abandoned, or null when the response isn't of that kind. */
export function analyticsReadSupersededReason(response: IpcResponse): SupersededReason | null {
  if (response.success || response.code !== ANALYTICS_READ_SUPERSEDED) return null;
  // An unknown reason is a cache that moved on: nothing to show, nothing to retry.
  return supersededReasons.find((reason) => reason === response.details?.reason) ?? 'cache';
}

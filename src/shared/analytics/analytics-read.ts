import type { IpcResponse } from '../bridge/ipc-response';

/** Code of an answer that was given up because its premises changed while it was computed. */
export const ANALYTICS_READ_SUPERSEDED = 'ANALYTICS_READ_SUPERSEDED';

const supersededReasons = ['identity', 'inputs', 'protection', 'cache'] as const;

export type SupersededReason = (typeof supersededReasons)[number];

/** Not a failure to show: a newer read takes the place of this one. */
export class AnalyticsReadSupersededError extends Error {
  override readonly name = 'AnalyticsReadSupersededError';
  /** The same read can succeed when it is asked again right away. */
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

/** Why a read was given up, or null when the answer says nothing of the kind. */
export function analyticsReadSupersededReason(response: IpcResponse): SupersededReason | null {
  if (response.success || response.code !== ANALYTICS_READ_SUPERSEDED) return null;
  // An unknown reason is a cache that moved on: nothing to show, nothing to retry.
  return supersededReasons.find((reason) => reason === response.details?.reason) ?? 'cache';
}

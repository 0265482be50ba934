import { type ConsentEpochs, epochOf, type HealthScope } from '@shared/sdk/health-consent';

/** What is to be erased on this machine: one scope of one user, up to the cutoff if there is one. */
export interface ErasureOrder {
  readonly actor: string;
  readonly scope: HealthScope;
  /** The scope's epoch at the time of the order. */
  readonly epoch: number;
  readonly cutoff?: string;
}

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

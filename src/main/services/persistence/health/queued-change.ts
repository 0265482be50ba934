import type { ConsentEpochs } from '@shared/health/health-consent';
import { redactHealthRow } from '@shared/health/health-redaction';
import type { MirrorRow } from '../store/rows';
import { type ErasureOrder, healthIntentAfterCutoff } from './erasure-order';

/** A write that waits to be sent, in whichever queue. */
export interface QueuedChange {
  readonly table: string;
  readonly id: string;
  /** The fields that it writes. */
  readonly data?: MirrorRow;
  /** Fields that only a restore of the row would write. */
  readonly withdrawn?: MirrorRow;
  /** An ISO text or milliseconds. */
  readonly timestamp: string | number;
  readonly healthConsentEpochs?: ConsentEpochs;
  /** A revision that the server may not have got. */
  readonly earlier?: QueuedChange;
}

/** Whether sending the change would bring erased data back. */
export function isCoveredByErasure(
  order: ErasureOrder,
  change: QueuedChange,
  storedRow: (table: string, id: string) => MirrorRow | null,
): boolean {
  const { table, id, timestamp, healthConsentEpochs: captured, earlier } = change;
  const data = { ...change.data, ...change.withdrawn };
  if (earlier && isCoveredByErasure(order, earlier, storedRow)) return true;
  const { actor, scope, epoch, cutoff } = order;
  if (healthIntentAfterCutoff(timestamp, captured, scope, epoch, cutoff)) return false;
  const written = { ...storedRow(table, id), ...data };
  const left = redactHealthRow(table, written, actor, scope);
  // A row that stays loses some fields; an edit of its other fields has nothing to do with them.
  return !left || Object.keys(data).some((field) => left[field] !== written[field]);
}

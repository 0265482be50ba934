import { uuidFromHex } from '@shared/core/uuid-from-hex';
import { sha256 } from '../../../sha256';
import { type PendingChange, revisionOf } from './pending-change';

/**
 * The text by which one revision of a change is recognised, made from stored fields alone: it
 * has to survive a restart and a forced sign-out. Times don't tell two computers apart: where
 * clocks are behind, both stamp their edits just after the version that they have seen.
 */
export const idempotencyKeyFor = (change: PendingChange): string =>
  JSON.stringify([
    change.table,
    change.id,
    change.origin,
    change.operation,
    change.timestamp,
    revisionOf(change),
    change.idempotencyRenewCount ?? 0,
  ]);

/** Whether a response to one of them also applies to the other. */
export const isSameRevision = (a: PendingChange | undefined, b: PendingChange): boolean =>
  a !== undefined && idempotencyKeyFor(a) === idempotencyKeyFor(b);

/** The mutation id on the wire, shaped like a UUID. */
export const mutationIdFor = (change: PendingChange): string =>
  uuidFromHex(sha256(idempotencyKeyFor(change)));

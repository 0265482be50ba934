import type { DayOverrideUpsertInput } from '@shared/bridge/members/day-overrides';
import { asRecord, isText } from '@shared/core/guards';
import type { MirrorRow } from '../../persistence/sdk-storage';

/** One write of a day override, on its way to the server or waiting in the queue. */
export interface PendingDayOverrideOp {
  readonly op: 'upsert' | 'delete';
  readonly id: string;
  /** The route namespace of the account when the write was made. */
  readonly ns: string;
  /** Null, like the date, for a delete of a row that the mirror didn't have. */
  readonly feature: string | null;
  readonly override_date: string | null;
  readonly client_contract_id: string | null;
  readonly input?: DayOverrideUpsertInput;
  /** The server's row before the first queued edit; null when that edit created it; absent when unknown. */
  readonly priorRow?: MirrorRow | null;
  /** When the user made the write. Every replay sends it, so the server can tell what is newer. */
  readonly timestamp: string;
  readonly retryCount: number;
  readonly firstFailedAt?: string;
  readonly lastError?: {
    readonly reason: string;
    readonly retryable: boolean;
    readonly at: string;
  };
}

type Op = PendingDayOverrideOp;

export function isPendingDayOverrideOp(value: unknown): value is Op {
  const { op, id, timestamp } = asRecord(value);
  return (op === 'upsert' || op === 'delete') && isText(id) && isText(timestamp);
}

/** One day, one feature, one contract. A pulled row may hold its day as a midnight instant. */
const slotOf = ({ feature, override_date, client_contract_id }: Op): string | null =>
  feature && override_date
    ? `${feature}|${override_date.slice(0, 10)}|${client_contract_id ?? ''}`
    : null;

export const sharesSlot = (a: Op, b: Op): boolean => slotOf(a) !== null && slotOf(a) === slotOf(b);

export const isSameWrite = (a: Op, b: Op): boolean =>
  a.id === b.id && a.op === b.op && a.timestamp === b.timestamp;

export const inReplayOrder = (ops: readonly Op[]): Op[] =>
  ops.toSorted((a, b) => Number(a.timestamp > b.timestamp) - Number(a.timestamp < b.timestamp));

export interface QueueChange {
  readonly ops: readonly Op[];
  /** Upserts of other rows that lost their slot and will never be sent. */
  readonly displaced: readonly Op[];
}

/** A slow request can end after the next edit of its row has been queued. */
export const isLaterEdit = (op: Op, than: Op): boolean =>
  op.id === than.id && op.timestamp > than.timestamp;

/**
 * Drops what a newer write makes obsolete: the writes of its own row, and another row's upsert of
 * its slot if it is an upsert too. Any other write of another row must still reach the server.
 */
export function withoutSuperseded(ops: readonly Op[], newer: Op): QueueChange {
  if (ops.some((op) => isLaterEdit(op, newer))) return { ops, displaced: [] };
  const others = ops.filter((op) => op.id !== newer.id);
  const isDisplaced = (op: Op) =>
    newer.op === 'upsert' && op.op === 'upsert' && sharesSlot(op, newer);
  return { ops: others.filter((op) => !isDisplaced(op)), displaced: others.filter(isDisplaced) };
}

/** An edit may have taken the optimistic row of an earlier one for the server's version. */
export const rebased = (op: Op, earlier: Op): Op =>
  op.id === earlier.id && op.priorRow?.updated_at === earlier.timestamp
    ? { ...op, priorRow: earlier.priorRow }
    : op;

export function withOp(ops: readonly Op[], op: Op): QueueChange {
  if (ops.some((queued) => isLaterEdit(queued, op))) {
    return { ops: ops.map((queued) => rebased(queued, op)), displaced: [] };
  }
  const { priorRow } = ops.find(({ id }) => id === op.id) ?? {};
  const rest = withoutSuperseded(ops, op);
  const queued = { ...op, ...(priorRow !== undefined && { priorRow }), retryCount: 0 };
  return { ...rest, ops: [...rest.ops, queued] };
}

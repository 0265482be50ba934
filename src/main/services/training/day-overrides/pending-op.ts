import type { DayOverrideUpsertInput } from '@shared/bridge/members/day-overrides';
import { asRecord, isRecord, isText } from '@shared/core/guards';
import type { MirrorRow } from '../../persistence/sdk-storage';

/** One write of a day override, from the moment it shows until the server has responded to it. */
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
  /**
   * A creation that may have arrived. The server keeps one row for each day, so it may hold this
   * one under the id of another that has not been pulled yet.
   */
  readonly inDoubt?: boolean;
}

type Op = PendingDayOverrideOp;
type Slot = Pick<Op, 'feature' | 'override_date' | 'client_contract_id'>;

export function isPendingDayOverrideOp(value: unknown): value is Op {
  const { op, id, timestamp, input } = asRecord(value);
  const isWhole = op === 'delete' || (op === 'upsert' && isRecord(input));
  return isWhole && isText(id) && isText(timestamp);
}

/** A pulled row may hold its day as a midnight instant. */
const dayOf = ({ override_date }: Slot): string | undefined => override_date?.slice(0, 10);

/** One day, one feature, one contract. */
export const sharesSlot = (a: Slot, b: Slot): boolean =>
  Boolean(a.feature && a.override_date) &&
  a.feature === b.feature &&
  dayOf(a) === dayOf(b) &&
  (a.client_contract_id ?? '') === (b.client_contract_id ?? '');

/** The server may have moved a write to another row of its day meanwhile. */
export const isSameWrite = (a: Op, b: Op): boolean =>
  a.op === b.op && a.timestamp === b.timestamp && (a.id === b.id || sharesSlot(a, b));

export const inReplayOrder = (ops: readonly Op[]): Op[] =>
  ops.toSorted((a, b) => Number(a.timestamp > b.timestamp) - Number(a.timestamp < b.timestamp));

/** Whether two writes are about one row, or both say what one day shall be. */
export const competes = (a: Op, b: Op): boolean =>
  a.id === b.id || (a.op === 'upsert' && b.op === 'upsert' && sharesSlot(a, b));

export interface QueueChange {
  readonly ops: readonly Op[];
  /** Upserts of other rows that lost their day. */
  readonly displaced: readonly Op[];
}

/**
 * Queues the newest write, which replaces those that it competes with. Only a creation in doubt
 * stays before the deletion of its row: the response to it tells where the server has that row.
 */
export function withOp(ops: readonly Op[], op: Op): QueueChange {
  const replaced = ops.filter((older) => competes(older, op));
  const isNeeded = (older: Op) => op.op === 'delete' && older.inDoubt === true;
  const { priorRow } = replaced.find(({ id }) => id === op.id) ?? {};
  const inDoubt = op.op === 'upsert' && replaced.some((older) => older.inDoubt);
  const queued = {
    ...op,
    ...(priorRow !== undefined && { priorRow }),
    ...(inDoubt && { inDoubt }),
  };
  return {
    ops: [...ops.filter((older) => !replaced.includes(older) || isNeeded(older)), queued],
    displaced: replaced.filter(({ id }) => id !== op.id),
  };
}

/** What the server has made of a write: the row that it stored, or null once it is deleted. */
export interface Committed {
  readonly op: Op;
  readonly id: string;
  readonly row: MirrorRow | null;
}

/**
 * What is left to send after a write was committed, each with what it was before. Older writes of
 * the row are obsolete. Later ones go to the row that the server has for their day, and would fall
 * back to its version, up to the first that deletes it.
 */
export function afterCommit(ops: readonly Op[], { op: committed, id, row }: Committed) {
  const followers = new Set([id]);
  let isDeleted = false;
  return ops
    .filter((op) => !isSameWrite(op, committed) && (op.id !== id || isLater(op, committed)))
    .map((before) => {
      const follows = followers.has(before.id) || competes(before, committed);
      if (isDeleted || !follows || !isLater(before, committed)) return { before, op: before };
      followers.add(before.id);
      isDeleted = before.op === 'delete';
      const { inDoubt: _, ...rest } = before;
      const input = before.input && { input: { ...before.input, id } };
      return { before, op: { ...rest, id, ...input, priorRow: row } };
    });
}

const isLater = (op: Op, than: Op): boolean => op.timestamp > than.timestamp;

import { redactHealthRow } from '@shared/health/health-redaction';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import type { MirrorRow } from '../store/rows';
import { type ErasureOrder, healthIntentAfterCutoff } from './erasure-order';

/** Under these a change holds fields of its row: new, former and other people's values alike. */
const HELD_FIELDS = ['data', 'withdrawn', 'base', 'theirs'] as const;

/** A write that waits to be sent, in whichever queue. */
export interface QueuedChange
  extends Readonly<Partial<Record<(typeof HELD_FIELDS)[number], MirrorRow>>> {
  readonly table: string;
  readonly id: string;
  readonly operation?: string;
  /** An ISO text or milliseconds. */
  readonly timestamp: string | number;
  readonly healthConsentEpochs?: ConsentEpochs;
  /** A revision that the server may not have got. */
  readonly earlier?: QueuedChange;
}

type StoredRow = (table: string, id: string) => MirrorRow | null;
type Revised<Change> = QueuedChange & { readonly earlier?: Change };

const isEmptyUpdate = ({ operation, data = {}, earlier }: QueuedChange): boolean =>
  operation === 'update' &&
  !earlier &&
  Object.keys(data).every((field) => field === 'id' || field === 'updated_at');

/**
 * What of a change may still be sent without bringing erased data back: the change itself, a copy
 * without the erased fields, or null. What else the user has edited in the same row must not be lost.
 */
export function unerasedChange<Change extends Revised<Change>>(
  order: ErasureOrder,
  change: Change,
  storedRow: StoredRow,
): Change | null {
  const left = withoutErased(order, change, storedRow);
  return left && left !== change && isEmptyUpdate(left) ? null : left;
}

function withoutErased<Change extends Revised<Change>>(
  order: ErasureOrder,
  change: Change,
  storedRow: StoredRow,
): Change | null {
  const earlier = change.earlier && withoutErased(order, change.earlier, storedRow);
  if (earlier === null) return null;
  const kept = earlier === change.earlier ? change : { ...change, earlier };

  const { table, id, timestamp, healthConsentEpochs: captured, data, withdrawn } = change;
  const { actor, scope, epoch, cutoff } = order;
  if (healthIntentAfterCutoff(timestamp, captured, scope, epoch, cutoff)) return kept;
  const written = { ...storedRow(table, id), ...data, ...withdrawn };
  if (!redactHealthRow(table, written, actor, scope)) return null;
  const shortened = HELD_FIELDS.flatMap((name) => {
    const fields = Object.entries(change[name] ?? {});
    const row = redactHealthRow(table, { ...written, ...change[name] }, actor, scope);
    const left = fields.filter(([field, value]) => row?.[field] === value);
    return left.length < fields.length ? [[name, Object.fromEntries(left)] as const] : [];
  });
  return shortened.length > 0 ? { ...kept, ...Object.fromEntries(shortened) } : kept;
}

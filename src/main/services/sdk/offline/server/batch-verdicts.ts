import { asRecord, isRecord, textOrNull } from '@shared/core/guards';
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { rowKeyFor } from '../../../persistence/store/rows';
import type { BatchResponse } from '../../send-batch';
import type { Verdict } from '../change/pending-change';
import { UNCONFIRMED } from './failures';

const NOT_NAMED: Verdict = {
  code: UNCONFIRMED,
  message: 'The response did not name this change',
};

function verdictFrom(error: unknown): Verdict {
  const details = asRecord(error);
  const skeleton = asRecord(details.server_row);
  const reason = textOrNull(details.permission_reason);
  const stamp = textOrNull(details.server_updated_at) ?? textOrNull(skeleton.updated_at);
  return {
    code: textOrNull(details.code) ?? '',
    message: textOrNull(details.message) ?? '',
    ...(reason && { permission_reason: reason }),
    ...(stamp && { server_updated_at: stamp }),
  };
}

/** The server's result for each mutation of one request. */
export class BatchVerdicts {
  private readonly accepted: ReadonlySet<unknown>;
  private readonly refused: ReadonlyMap<unknown, Verdict>;
  private readonly stamps: ReadonlyMap<string, string>;
  private readonly deleted: ReadonlySet<unknown>;

  constructor(table: string, response: BatchResponse) {
    this.accepted = new Set(
      (response.successes ?? []).map((entry) => (isRecord(entry) ? entry.id : entry)),
    );
    this.refused = new Map(
      (response.failures ?? []).flatMap((entry) =>
        isRecord(entry) ? [[entry.id, verdictFrom(entry.error)] as const] : [],
      ),
    );
    const written = [response.data].flat().filter(isRecord);
    this.stamps = new Map(
      written.flatMap((row: MirrorRow) => {
        const key = rowKeyFor(table, row);
        const stamp = textOrNull(row.updated_at);
        return key && stamp ? [[key, stamp] as const] : [];
      }),
    );
    this.deleted = new Set(
      written.filter((row) => row.deleted_at).map((row) => rowKeyFor(table, row)),
    );
  }

  /** Null when the server has stored the mutation. One missing from the response was not stored. */
  refusalOf(mutationId: string): Verdict | null {
    const refusal = this.refused.get(mutationId);
    if (refusal) return refusal;
    return this.accepted.has(mutationId) ? null : NOT_NAMED;
  }

  /** The stamp that the server has given to a written row. */
  stampOf(rowId: string): string | undefined {
    return this.stamps.get(rowId);
  }

  /** Whether the server has stored a written row as a deleted one. */
  isDeletedThere(rowId: string): boolean {
    return this.deleted.has(rowId);
  }
}

/*
 * Turns changes found in the outbox and the unsent ledger into trail events, from their metadata
 * alone. Each one passes through sanitizeObservation, like other observations, under an id derived
 * from the work itself.
 */
import { isOneOf } from '@shared/core/guards';
import { uuidFromHex } from '@shared/core/uuid-from-hex';
import { type DiagnosticEvent, TRACED_TABLES } from '@shared/mirror/sync-diagnosis';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { isConflictEntry, unsentLedger } from '../../sdk/offline/queues/unsent-ledger';
import { sha256 } from '../../sha256';
import { sanitizeObservation } from './sanitize-observation';

const MAX_RECOVERED = 50;

/** Events for work that was waiting before the trail began. The same work gets the same ids. */
export function recoverPendingMetadata(actor: string): DiagnosticEvent[] {
  const queued = TRACED_TABLES.flatMap((resource) =>
    storedOutbox.changesOf(resource).map((change) => ({
      resource,
      object_id: change.id,
      revision: change.timestamp,
      attempts: change.retryCount,
      stage: 'queued',
    })),
  );
  const parked = unsentLedger
    .list()
    .filter(({ table }) => isOneOf(TRACED_TABLES, table))
    .map((entry) => ({
      resource: entry.table,
      object_id: entry.row_id,
      revision: entry.updated_at,
      attempts: entry.attempts,
      stage: 'blocked',
      reason: isConflictEntry(entry) ? 'conflict' : 'parked',
    }));
  // The limit holds for each list by itself: 80 queued and 10 parked changes give at most 60
  // events.
  return [...queued.slice(0, MAX_RECOVERED), ...parked.slice(0, MAX_RECOVERED)].flatMap((work) => {
    const origin = work.stage === 'blocked' ? 'parked' : 'recovered';
    // The hash covers these values in this order, so another order would give known work new ids.
    // Attempts are left out, so a retry keeps its id, while a new revision or a move from the
    // queue to the ledger gets another.
    const facts = [actor, work.resource, work.object_id, work.revision, origin];
    const id = uuidFromHex(sha256(JSON.stringify(facts)));
    return sanitizeObservation(work, id, new Date()) ?? [];
  });
}

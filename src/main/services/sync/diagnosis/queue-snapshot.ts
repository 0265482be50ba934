/*
 * Counts what waits in each local queue and gives all of them the same shape. Queued mutations are
 * grouped by resource, parked changes are split into conflicts and the rest, and the other queues
 * add little more than a number. The result holds counts, resource names and instants, not the
 * contents of rows.
 */
import { groupBy } from '@shared/core/group-by';
import type { DiagnosticResource, QueueSnapshot } from '@shared/mirror/sync-diagnosis';
import { peekOfflineMessageCount } from '../../chat/outbox/current-queue';
import { sdkStorage } from '../../persistence/sdk-storage';
import {
  PENDING_DAY_OVERRIDES,
  PROGRAM_ADOPTIONS,
  UNSENT_CHANGES,
} from '../../persistence/store/queue-tables';
import { queuedChanges } from '../../persistence/store/queued-changes';
import { rowsHaving } from '../../persistence/store/rows-having';
import { diagnosticResource } from '../../sdk/offline/observations';
import { UNCONFIRMED } from '../../sdk/offline/program-guards';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { isConflictEntry, unsentLedger } from '../../sdk/offline/queues/unsent-ledger';

const MAX_TABLES = 24;

/** A queue that can't be counted has `pending` null. */
const entry = (
  queue: QueueSnapshot['queue'],
  resource: DiagnosticResource,
  pending: number | null | undefined,
  details: Partial<QueueSnapshot> = {},
): QueueSnapshot => ({
  queue,
  resource,
  supported: pending != null,
  pending: pending ?? 0,
  blocked: 0,
  conflicts: 0,
  ...details,
});

/**
 * Sorting as text finds the earliest instant as long as all are written in the same ISO form.
 * Empty strings would sort first and are removed. With nothing left, the key is absent rather than
 * null.
 */
function oldestOf(instants: readonly string[]) {
  const [oldest_at] = instants.filter(Boolean).sort();
  return oldest_at ? { oldest_at } : {};
}

function mutations(): QueueSnapshot[] {
  // Changes in tables beyond the first 24 are not in the counts.
  const tables = storedOutbox.tables().slice(0, MAX_TABLES);
  if (tables.length === 0) return [entry('mutations', 'all', 0)];
  // Tables with the same resource share an entry: two of them with 3 and 2 changes give one with 5
  // pending.
  return [...groupBy(tables, diagnosticResource)].map(([resource, alike]) => {
    const changes = alike.flatMap((table) => storedOutbox.changesOf(table));
    return entry('mutations', resource, changes.length, {
      blocked: changes.filter(({ fkWaitCount = 0 }) => fkWaitCount > 0).length,
      ...oldestOf(changes.map(({ timestamp }) => timestamp)),
    });
  });
}

function unsent(): QueueSnapshot {
  // Each parked change counts as either a conflict or blocked: 5 parked with 2 conflicts give 3
  // blocked.
  const parked = unsentLedger.list();
  const conflicts = parked.filter(isConflictEntry).length;
  return entry('unsent', 'all', parked.length, {
    blocked: parked.length - conflicts,
    conflicts,
    ...oldestOf(parked.map(({ first_failed_at }) => first_failed_at)),
  });
}

/**
 * Null for a table that doesn't exist, so that `entry` reports the queue as unsupported instead of
 * empty.
 */
const rowsOf = (table: string) => (sdkStorage.hasTable(table) ? sdkStorage.getRows(table) : null);

function chatCount(): number | null {
  // A chat queue that can't be read must not cost the whole snapshot.
  try {
    return peekOfflineMessageCount();
  } catch {
    return null;
  }
}

/** How much waits in each local queue, and since when. */
export function queueSnapshot(userId: string): QueueSnapshot[] {
  const adoptions = rowsHaving(sdkStorage, PROGRAM_ADOPTIONS, 'status', UNCONFIRMED);
  const kept = sdkStorage.countKeptWorkFor(userId);
  // The queue name is no unique key: `unsent` can occur twice, with the resource `all` for the
  // ledger and `other` for kept work. Media has no count here and is reported as unsupported.
  return [
    ...mutations(),
    ...(sdkStorage.hasTable(UNSENT_CHANGES) ? [unsent()] : []),
    entry('programs', 'all', sdkStorage.hasTable(PROGRAM_ADOPTIONS) ? adoptions.length : null),
    entry('day_overrides', 'all', rowsOf(PENDING_DAY_OVERRIDES)?.flatMap(queuedChanges).length),
    entry('chat', 'chat', chatCount()),
    entry('media', 'media', null),
    ...(kept > 0 ? [entry('unsent', 'other', kept, { blocked: kept })] : []),
  ];
}

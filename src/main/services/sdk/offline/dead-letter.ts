import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { textOrNull } from '@shared/core/guards';
import { textColumnsOf } from '@shared/sdk/generated/tables';
import { type PendingChange, type Verdict, waitingFields } from './pending-change';

/** The columns in which people write sentences, beside those that the catalogue names. */
const WRITTEN = ['name', 'title', 'content', 'description', 'notes', 'note', 'comment', 'bio'];

function writtenText(change: PendingChange): string {
  if (change.operation === 'delete') return '';
  const fields = waitingFields(change);
  const written = new Set([...WRITTEN, ...textColumnsOf(change.table)]);
  return [...written].flatMap((name) => textOrNull(fields[name]) ?? []).join('\n');
}

/** Tells the windows of a change that will never reach the server, and hands back its words. */
export function deadLetterOf(
  change: PendingChange,
  verdict?: Partial<Verdict>,
  clientId?: string | null,
): SyncDeadLetterEvent {
  const text = writtenText(change);
  return {
    table: change.table,
    id: change.id,
    operation: change.operation,
    code: verdict?.code || 'unknown',
    permissionReason: verdict?.permission_reason ?? null,
    message: verdict?.message ?? null,
    changedAt: change.timestamp,
    ...(change.about && { about: change.about }),
    ...(clientId && { clientId }),
    ...(text && { text }),
  };
}

import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { isText } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { textColumnsOf } from '@shared/sdk/generated/tables';
import { type PendingChange, type Verdict, waitingBase, waitingFields } from './pending-change';

/** Where people write sentences, in a column or within a document, beside what the catalogue names. */
const WRITTEN = 'name title text content description notes note comment bio'.split(' ');

function writtenText(change: PendingChange): string {
  if (change.operation === 'delete') return '';
  const written = new Set([...WRITTEN, ...textColumnsOf(change.table)]);
  const textsIn = (fields: object): readonly string[] =>
    Object.entries(fields).flatMap(([name, value]) =>
      isText(value) && written.has(name) ? value : textsIn(Object(jsonValue(value))),
    );
  const before = new Set(['', ...textsIn(waitingBase(change))]);
  return textsIn(waitingFields(change))
    .filter((text) => !before.has(text))
    .join('\n');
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

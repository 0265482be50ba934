import type { SyncDeadLetterEvent } from '@shared/bridge/members/sync';
import { i18n } from '@/i18n';
import { tableWords } from './labels/table-words';
import { refusalReason } from './refusal-reason';

/** Says that the server has refused a change for good, and why. */
export function droppedWriteText(letter: SyncDeadLetterEvent): string {
  const { table } = letter;
  const reason = refusalReason(letter);
  return tableWords.names.includes(table)
    ? i18n.t('sync.writeDroppedOf', { record: tableWords.label(i18n.t, table), reason })
    : i18n.t('sync.writeDropped', { reason });
}

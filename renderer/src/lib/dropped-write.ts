import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import type { TFunction } from 'i18next';
import { i18n } from '@/i18n';
import { tableWords } from './labels/table-words';
import { refusalReason } from './refusal-reason';

/** Says that the server has refused a change for good, and why. */
export function droppedWriteText(letter: SyncDeadLetterEvent, t: TFunction = i18n.t): string {
  const { table } = letter;
  const reason = refusalReason(letter, t);
  return tableWords.names.includes(table)
    ? t('sync.writeDroppedOf', { record: tableWords.label(t, table), reason })
    : t('sync.writeDropped', { reason });
}

import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { i18n } from '@/i18n';
import { formatDate } from './format';
import { tableWords } from './labels/table-words';
import { refusalReason } from './refusal-reason';

type Wording = (letter: SyncDeadLetterEvent, t: TFunction) => string | undefined;

/** Those of the open screens that word the refused writes of their records themselves. */
const wordings = new Set<Wording>();

/** Until released, `wording` replaces the general sentence wherever it returns one. */
export function wordDroppedWrites(wording: Wording): () => void {
  wordings.add(wording);
  return () => void wordings.delete(wording);
}

/** Says that the server has refused a change for good, and why. */
export function droppedWriteText(letter: SyncDeadLetterEvent, t: TFunction = i18n.t): string {
  for (const wording of wordings) {
    const sentence = wording(letter, t);
    if (sentence) return sentence;
  }
  const { about, changedAt, table } = letter;
  const label = tableWords.names.includes(table) && tableWords.label(t, table);
  const record = joinFacts(label, about, changedAt && formatDate(changedAt));
  const reason = refusalReason(letter, t);
  if (table === 'chat_messages' && letter.operation === 'insert')
    return t('sync.messageNotSent', { record, reason });
  return record ? t('sync.writeDroppedOf', { record, reason }) : t('sync.writeDropped', { reason });
}

import { isOneOf } from '@shared/core/guards';
import { useEffect } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { offerWords } from '@/lib/offer-words';
import { handleWriteErrorsOf } from '@/lib/query/handled-write-errors';
import { refusalReason } from '@/lib/refusal-reason';

const TABLES = [
  'kb_categories',
  'kb_courses',
  'kb_modules',
  'kb_lessons',
  'kb_assignments',
  'kb_progress',
] as const;

/** Says which kind of item the server refused, in place of the general notice. */
export function useKBDeadLetterToasts(): void {
  useEffect(() => handleWriteErrorsOf(TABLES), []);
  useEffect(
    () =>
      ipc.sync.onDeadLetter((letter) => {
        const { table, id, text } = letter;
        if (!isOneOf(TABLES, table)) return;
        const reason = refusalReason(letter);
        // Library and panels may all be listening; the id makes that one toast.
        const key = `refused:${table}:${id}`;
        const notice = i18n.t(`kb.refused.${table}`, { reason });
        if (text) offerWords(notice, text, undefined, key);
        else toast.error(notice, { id: key });
      }),
    [],
  );
}

import { isOneOf } from '@shared/core/guards';
import type { TFunction } from 'i18next';
import { useEffect } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { handleWriteErrorsOf } from '@/lib/query/handled-write-errors';
import { refusalReason } from '@/lib/refusal-reason';
import { offerWords } from '@/stores/unsaved-words';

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
  useEffect(
    () =>
      handleWriteErrorsOf(TABLES, (letter) => {
        const { table, id, about, text } = letter;
        if (!isOneOf(TABLES, table)) return;
        const notice = (t: TFunction) => {
          const reason = [about, refusalReason(letter, t)].filter(Boolean).join(': ');
          return t(`kb.refused.${table}`, { reason });
        };
        if (text) offerWords(notice, text);
        // One refusal often drops several writes of the same row; the id makes that one toast.
        else toast.error(notice(i18n.t), { id: `refused:${table}:${id}` });
      }),
    [],
  );
}

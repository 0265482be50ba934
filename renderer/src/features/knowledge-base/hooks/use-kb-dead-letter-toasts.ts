import { isOneOf } from '@shared/core/guards';
import { useEffect } from 'react';
import { wordWriteErrorsOf } from '@/lib/query/handled-write-errors';
import { refusalReason } from '@/lib/refusal-reason';

const TABLES = [
  'kb_categories',
  'kb_courses',
  'kb_modules',
  'kb_lessons',
  'kb_assignments',
  'kb_progress',
] as const;

/** Says which kind of item the server refused, in place of the general sentence. */
export function useKBDeadLetterToasts(): void {
  useEffect(
    () =>
      wordWriteErrorsOf(TABLES, (letter, t) => {
        const { table, about } = letter;
        const reason = [about, refusalReason(letter, t)].filter(Boolean).join(': ');
        return isOneOf(TABLES, table) ? t(`kb.refused.${table}`, { reason }) : reason;
      }),
    [],
  );
}

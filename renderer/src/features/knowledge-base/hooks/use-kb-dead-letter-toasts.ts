import { isOneOf } from '@shared/core/guards';
import { useEffect } from 'react';
import { wordDroppedWrites } from '@/lib/dropped-write';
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
      wordDroppedWrites((letter, t) => {
        const { table, about } = letter;
        if (!isOneOf(TABLES, table)) return;
        const reason = [about, refusalReason(letter, t)].filter(Boolean).join(': ');
        return t(`kb.refused.${table}`, { reason });
      }),
    [],
  );
}

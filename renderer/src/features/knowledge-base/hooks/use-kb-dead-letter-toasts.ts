import { isOneOf } from '@shared/core/guards';
import { useEffect } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { handleWriteErrorsOf } from '@/lib/query/handled-write-errors';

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
      ipc.sync.onDeadLetter(({ table, id, permissionReason, message, code }) => {
        if (!isOneOf(TABLES, table)) return;
        const isDenied = code === 'permission_denied';
        const reason = friendlyError(
          isDenied ? { status: 403 } : permissionReason || message || code,
        );
        // Library and panels may all be listening; the id makes that one toast.
        toast.error(i18n.t(`kb.refused.${table}`, { reason }), { id: `refused:${table}:${id}` });
      }),
    [],
  );
}

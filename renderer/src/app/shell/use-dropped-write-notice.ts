import type { SyncDeadLetterEvent } from '@shared/bridge/members/sync';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { observeSync } from '@/lib/observe-sync';
import { isWriteErrorHandled } from '@/lib/query/handled-write-errors';

/** One refusal often drops several writes of the same row. */
const REPEAT_MS = 3000;

const observe = (stage: 'notice' | 'dismissed', facts: object = {}) =>
  observeSync({ resource: 'all', stage, notice_key: 'sync_rejected', ...facts });

/** Says that the server has refused a change for good: the one notice of the application. */
export function useDroppedWriteNotice(): void {
  const { t } = useTranslation();
  useEffect(() => {
    const noticed = new Map<string, number>();
    const notice = (letter: SyncDeadLetterEvent) => {
      const { table, id, operation, permissionReason, message, code } = letter;
      if (isWriteErrorHandled(table)) return;
      const key = `${table}:${id}:${operation}`;
      const now = Date.now();
      if (now - (noticed.get(key) ?? Number.NEGATIVE_INFINITY) < REPEAT_MS) return;
      noticed.set(key, now);

      void observe('notice');
      toast.error(
        t('sync.writeDropped', { reason: friendlyError(permissionReason || message || code) }),
        {
          onDismiss: () => void observe('dismissed', { dismissed_at: new Date().toISOString() }),
        },
      );
    };
    return ipc.sync.onDeadLetter(notice);
  }, [t]);
}

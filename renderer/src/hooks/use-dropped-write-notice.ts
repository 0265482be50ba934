import type { SyncDeadLetterEvent } from '@shared/bridge/members/sync';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { isWriteErrorHandled } from '@/lib/query/handled-write-errors';

/** One refusal often drops several writes of the same row. */
const REPEAT_MS = 3000;

/** Tells the sync diagnosis what the user has seen; it never blocks the notice. */
async function observe(stage: 'notice' | 'dismissed', facts: object = {}): Promise<void> {
  try {
    const notice = { resource: 'all', stage, notice_key: 'sync_rejected', ...facts };
    await window.desktopApi?.observeSyncDiagnosis?.(notice);
  } catch {
    // There may be no diagnosis to report to.
  }
}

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

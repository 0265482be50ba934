import { useEffect } from 'react';
import { countUnsentAnnotations } from '@/features/session-review/lib/account-annotations';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { useSyncStore } from '@/stores/sync-store';

export const PENDING_COUNT_POLL_MS = 5000;

/** Keeps the count of changes that still wait for the server; a failed read keeps the last one. */
export function usePendingCountPoll(enabled: boolean): void {
  useEffect(() => {
    if (!enabled) return;
    let ended = false;
    const read = async () => {
      try {
        const response = await ipc.mutations.getQueueCount();
        if (!ended && response.success && response.data) {
          const { total, bySource } = response.data;
          const { unsent = 0, program_drafts: drafts = 0, chat_failed: messages = 0 } = bySource;
          // Comments on videos wait in the pages' own storage.
          const comments = countUnsentAnnotations(useAuthStore.getState().userId ?? '');
          useSyncStore
            .getState()
            .setPendingCount(total + comments.total, unsent + drafts + messages + comments.refused);
        }
      } catch {
        // The next tick asks again.
      }
    };
    void read();
    const timer = setInterval(read, PENDING_COUNT_POLL_MS);
    return () => {
      ended = true;
      clearInterval(timer);
    };
  }, [enabled]);
}

import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { useEffect } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { droppedWriteText } from '@/lib/dropped-write';
import { ipc } from '@/lib/ipc';
import { observeSync } from '@/lib/observe-sync';
import { personNameOf } from '@/lib/person-name';
import { useLookupStore } from '@/stores/lookup-store';
import { offerWords } from '@/stores/unsaved-words';

/** One refusal often drops several writes of the same row. */
const REPEAT_MS = 3000;

/** Somebody has lost an edit, perhaps one of hours ago: it must not be missed. */
const NOTICE_MS = 20_000;

const observe = (stage: 'notice' | 'dismissed', facts: object = {}) =>
  observeSync({ resource: 'all', stage, notice_key: 'sync_rejected', ...facts });

/**
 * Of many refusals at once, as after an action for forty clients, the notices can't all be read. By
 * client, since each may have a dozen doses in the plan.
 */
function listRefused(refused: Map<string, string>): void {
  if (refused.size < 2) return;
  const records = [...new Set(refused.values())].join(', ');
  toast.error(i18n.t('sync.writesDropped', { records }), {
    id: 'refused-records',
    onDismiss: () => refused.clear(),
    duration: Number.POSITIVE_INFINITY,
  });
}

/** Says that the server has refused a change for good, in the window that the user works in. */
export function useDroppedWriteNotice(): void {
  useEffect(() => {
    const noticed = new Map<string, number>();
    /** Whose each record is, if it is a client's, by what it is called. */
    const refused = new Map<string, string>();
    const notice = (letter: SyncDeadLetterEvent) => {
      const { about = '', clientId, id, operation, table, text } = letter;
      const onDismiss = () => void observe('dismissed', { dismissed_at: new Date().toISOString() });
      // Each may hold other words than the one before.
      if (text) offerWords((t) => droppedWriteText(letter, t), text, onDismiss, about);
      const key = `${table}:${id}:${operation}`;
      const now = Date.now();
      if (now - (noticed.get(key) ?? Number.NEGATIVE_INFINITY) < REPEAT_MS) return;
      noticed.set(key, now);

      void observe('notice');
      if (text) return;
      const sentence = droppedWriteText(letter);
      toast.error(sentence, { id: sentence, onDismiss, duration: NOTICE_MS });
      if (!about) return;
      const client = useLookupStore.getState().getProfile(clientId ?? '');
      refused.set(about, personNameOf(client) || about);
      listRefused(refused);
    };
    const report = async () => {
      const letters = await ipc.sync.takeDeadLetters();
      for (const letter of (letters.success && letters.data) || []) notice(letter);
    };
    // Some may have been refused before this window listened.
    void report();
    return ipc.sync.onDeadLetter(() => void report());
  }, []);
}

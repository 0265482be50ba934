import { swapFollowUp } from '@shared/training/swap-follow-up';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { useAction } from '@/hooks/use-action';
import { useSentence } from '@/hooks/use-sentence';
import { ipc, unwrap } from '@/lib/ipc';
import { trackUsage } from '@/lib/usage/reporting';
import { refusalText } from '../lib/refusals';
import { clearTypedLoads } from '../lib/replaced-targets';
import { addEntry, isOpenSet, type NewEntry, type SessionEntry } from '../lib/session-writes';
import type { SessionWriter } from './use-session-tracker';

const firstOpen = (entries: readonly SessionEntry[]) =>
  entries.find(({ sets }) => sets.some(isOpenSet));

/** The entry of a session that is shown in full, and the changes that bring up another one. */
export function useFocusedEntry(
  sessionId: string,
  entries: readonly SessionEntry[],
  write: SessionWriter,
) {
  // By id: after a swap two entries share one position.
  const [focusId, setFocusId] = useState(() => firstOpen(entries)?.row.id);
  const [swapError, saySwapError] = useSentence();
  const swapping = useAction();
  const [swappedId, setSwappedId] = useState<string>();

  async function requestSwap(entryId: string, exerciseId: string): Promise<void> {
    try {
      const result = unwrap(await ipc.workouts.swapSessionExercise(sessionId, entryId, exerciseId));
      await clearTypedLoads(sessionId, entryId);
      const { focusExerciseId } = swapFollowUp(result);
      // During a slow swap the trainer may have gone on to another exercise.
      setFocusId((shown) => (shown === entryId ? (focusExerciseId ?? entryId) : shown));
      trackUsage('exercise_swapped', { by: 'staff', context: 'session' });
    } catch (error) {
      saySwapError((t) => `${t('workouts.session.swapFailed')} ${refusalText(error, t)}`);
    }
  }

  const focused = entries.find(({ row }) => row.id === focusId) ?? entries[0];
  return {
    focused,
    swapError,
    swappingId: swapping.isBusy ? swappedId : undefined,
    focus(entryId: string) {
      setFocusId(entryId);
      saySwapError();
    },
    /** To the next exercise that is still to be done, at once, so that its sets can take the focus. */
    goOn(): (() => void) | null {
      const next = focused && firstOpen(entries.slice(entries.indexOf(focused) + 1));
      if (!next) return null;
      flushSync(() => setFocusId(next.row.id));
      return () => flushSync(() => setFocusId(focused.row.id));
    },
    add: (entry: NewEntry) => write(async () => setFocusId(await addEntry(sessionId, entry))),
    swap(entryId: string, exerciseId: string) {
      setFocusId(entryId);
      setSwappedId(entryId);
      saySwapError();
      return swapping.run(() => write(() => requestSwap(entryId, exerciseId)));
    },
  };
}

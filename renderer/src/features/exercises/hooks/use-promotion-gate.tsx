/*
 * Asks for confirmation before exercises are added, when some of them call for the promotion
 * prompt. admit reads the owners, opens the dialog by setting the names, and waits on a promise
 * whose resolver is kept in a ref; the dialog's buttons settle it through answer. Nothing is asked
 * when no exercise qualifies.
 */
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { showErrorToast } from '@/lib/feedback';
import { useAuthStore } from '@/stores/auth-store';
import {
  ExercisePromotionDialog,
  type PromotionMoment,
} from '../components/exercise-promotion-dialog';
import type { ExerciseIds } from '../lib/catalog-reads';
import {
  isPromotionPromptDismissed,
  setPromotionPromptDismissed,
  shouldAskPromotion,
} from '../lib/promotion';
import { useReadExerciseDetails } from './use-exercise-catalog';

/**
 * What every editor passes before it adds exercises: `if (await gate.admit([id])) add(id)`, with
 * `gate.dialog` rendered. Owners are looked up here, since not every pick knows its own.
 */
export function usePromotionGate(moment: PromotionMoment = {}) {
  const { language } = useTranslation().i18n;
  const readDetails = useReadExerciseDetails();
  const [names, setNames] = useState<string | null>(null);
  const pending = useRef<(confirmed: boolean) => void>(null);
  // Unmounting counts as declining; otherwise a caller awaiting admit would wait forever.
  useEffect(() => () => pending.current?.(false), []);

  const answer = (confirmed: boolean) => {
    pending.current?.(confirmed);
    pending.current = null;
    setNames(null);
  };

  /** False when the trainer declines or the owners can't be read. */
  async function admit(ids: ExerciseIds): Promise<boolean> {
    // Taken before the first wait and compared again at the end, so a confirmation doesn't count
    // if the actor scope has changed meanwhile.
    const actor = currentActorScope();
    const exercises = await readDetails(ids).catch(showErrorToast);
    if (!exercises) return false;
    // Read from the store after the wait, since a value captured at render could be out of date.
    const { userId } = useAuthStore.getState();
    const dismissed = isPromotionPromptDismissed();
    const own = exercises.filter(({ ownerUserId }) =>
      shouldAskPromotion(ownerUserId, userId, dismissed),
    );
    if (own.length === 0) return true;

    // A second admit while the dialog is open declines the first, whose resolver would otherwise
    // be overwritten and never called.
    answer(false);
    setNames(own.map((exercise) => exerciseDisplayName(exercise, language)).join(', '));
    const confirmed = await new Promise<boolean>((resolve) => {
      pending.current = resolve;
    });
    return confirmed && actor === currentActorScope();
  }

  const dialog = names !== null && (
    <ExercisePromotionDialog
      {...moment}
      key={names}
      exerciseName={names}
      onCancel={() => answer(false)}
      onConfirm={(remember) => {
        if (remember) setPromotionPromptDismissed();
        answer(true);
      }}
    />
  );
  return { admit, dialog };
}

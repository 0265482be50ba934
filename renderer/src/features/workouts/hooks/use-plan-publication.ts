/*
 * Switches a plan between published and hidden, but only if the stored row still matches what the
 * user saw when pressing. flip() saves pending edits, reads the row, checks it and writes, and
 * returns a reason when it refuses. toggle() puts that reason into words, while exceptions reach
 * the same message through useAction.
 */
import { useEffect, useRef, useState } from 'react';
import type { WorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import { useAction } from '@/hooks/use-action';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useSentence } from '@/hooks/use-sentence';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { friendlyError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { useUpdateWorkoutPlan } from './use-workout-plans';

type Refusal = 'unavailable' | 'clientOwnedHint' | 'changed';

/** Shows a plan to its client, or hides it. Key the caller by plan. */
export function usePlanPublication(plan: WorkoutPlanView, clientId: string) {
  // Kept from the first render, so that a later change of account shows up as a difference.
  const [actor] = useState(useActorScope());
  const update = useUpdateWorkoutPlan();
  const [error, sayError] = useSentence();
  const { run, isBusy } = useAction((failure) => sayError((t) => friendlyError(failure, t)));
  const isMounted = useRef(true);
  useEffect(() => {
    // Set again here because strict mode runs the cleanup and then the effect once more on the
    // same refs.
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  /** Reads the row afresh: it may have been deleted, moved or published elsewhere. */
  async function flip(): Promise<Refusal | null> {
    await flushPendingEditorWrite(plan.id);
    const row = unwrap(await ipc.entity('workoutPlans').get(plan.id));
    // Returns null, as a success does, since nobody is left to read a refusal.
    if (!isMounted.current || currentActorScope() !== actor) return null;
    const { companyId } = useAuthStore.getState();
    if (
      !row ||
      row.is_template ||
      (row.client_contract_id ?? null) !== plan.contractId ||
      row.company_id !== companyId
    )
      return 'unavailable';
    if (row.created_by === clientId) return 'clientOwnedHint';
    // If the view says hidden but the row has been published meanwhile, a press meant to show the
    // plan would hide it. So it is refused.
    if ((row.published_at ?? null) !== plan.publishedAt) return 'changed';
    const published_at = row.published_at ? null : new Date().toISOString();
    const saved = await update.mutateAsync({ id: plan.id, updates: { published_at } });
    return saved ? null : 'unavailable';
  }

  async function toggle(): Promise<void> {
    sayError();
    const refusal = await flip();
    if (refusal) sayError((t) => t(`workouts.plans.publication.${refusal}`));
  }

  return {
    isRunning: isBusy,
    error,
    isClientOwned: plan.createdBy === clientId,
    toggle: () => run(toggle),
  };
}

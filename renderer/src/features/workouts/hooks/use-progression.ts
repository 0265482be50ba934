/*
 * Reads and changes progression rules, templates and suggestion history through the shared entity
 * hooks. The lists are complete rather than paged, and each row is turned into a view on the way
 * out. Accepting and dismissing a suggestion share one mutation, which first saves the plan's
 * pending edits and then marks history and workout entries as stale.
 */
import type { PageFilter } from '@shared/mirror/page-query';
import { toProgressionHistoryView } from '@shared/training/progression-suggestion';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityCreate, useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc } from '@/lib/ipc';
import { whereEquals, whereIn, whereMissing } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import {
  isSuggestionNotApplied,
  type ReviewAction,
  reviewErrorMessage,
} from '../lib/progression-history';
import { progressionTemplateList, toProgressionRuleView } from '../lib/progression-rules';

const newestFirst = (...filters: PageFilter[]) =>
  ({ filters, orderBy: 'created_at', orderDir: 'DESC' }) as const;

/**
 * Without a plan id the query is off and the list is empty. The mapped array is a new one in each
 * render, so it shouldn't serve as a dependency of an effect.
 */
export function useProgressionRules(planId: string | undefined) {
  const { data, isLoading, error, refetch } = useCompletePlanRows(
    'progressionRules',
    newestFirst(whereEquals('workout_plan_id', planId)),
    Boolean(planId),
  );
  return { rules: data?.items.map(toProgressionRuleView) ?? [], isLoading, error, refetch };
}

export const useCreateProgressionRule = () => useEntityCreate('progressionRules');

export const useUpdateProgressionRule = () => useEntityUpdate('progressionRules');

export const useDeleteProgressionRule = () => useEntityDelete('progressionRules');

/** The company's saved starting points for a rule, then the built-in ones. */
export function useProgressionTemplates() {
  // Rules tied to neither a plan nor an exercise are the templates. orderBy has to follow the
  // spread to replace created_at; the descending direction is kept.
  const query = {
    ...newestFirst(whereMissing('workout_plan_id'), whereMissing('exercise_id')),
    orderBy: 'updated_at',
  };
  const { data, isLoading, error } = useCompletePlanRows('progressionRules', query);
  return {
    templates: progressionTemplateList(data?.items.map(toProgressionRuleView) ?? []),
    isLoading,
    error,
  };
}

export function useProgressionHistory(workoutExerciseId: string) {
  const { data, isLoading, error, refetch } = useCompletePlanRows(
    'progressionHistory',
    newestFirst(whereEquals('workout_exercise_id', workoutExerciseId)),
  );
  return { history: data?.items.map(toProgressionHistoryView) ?? [], isLoading, error, refetch };
}

/** The entries with at least one accepted decision. */
export function useProgressedExerciseIds(
  workoutExerciseIds: readonly string[],
): ReadonlySet<string> {
  // Sorted, so that the same entries in another order ask the same query. toSorted copies, which
  // leaves the caller's array alone.
  const query = newestFirst(whereIn('workout_exercise_id', workoutExerciseIds.toSorted()));
  const { data } = useCompletePlanRows('progressionHistory', query, workoutExerciseIds.length > 0);
  // Rows not accepted, or without an entry, become an empty array and vanish. Two accepted rows
  // for entry A and a dismissed one for B give a set of just A.
  return new Set(data?.items.flatMap((row) => (row.was_accepted && row.workout_exercise_id) || []));
}

/**
 * Shared by both uses below: what a successful review makes stale, and what is read again when a
 * suggestion turns out not to have been applied.
 */
const REVIEWED = [
  queryKeys.entity.all('progressionHistory'),
  queryKeys.entity.all('workoutExercises'),
];

/** The server must judge a suggestion by what the trainer has just typed. */
function useSuggestionReview(action: ReviewAction, planId: string) {
  const { t } = useTranslation();
  return useIpcMutation(
    async (suggestionId: string) => {
      // Awaited before the request is made. If saving fails, the suggestion isn't reviewed at all,
      // and the error goes to onError.
      await flushPendingEditorWrite(planId);
      return ipc.progression[action](suggestionId);
    },
    {
      invalidate: REVIEWED,
      meta: { silent: true },
      // Words the failure for the action that was tried. The lists are read again only for a
      // suggestion that was not applied, since what is on screen may then be out of date.
      async onError(error, _id, _prepared, { client }) {
        toast.error(reviewErrorMessage(action, error, t));
        if (isSuggestionNotApplied(error)) await refreshReads(client, REVIEWED);
      },
    },
  );
}

/**
 * The plan id serves only to find the pending edits; the server gets just the suggestion's id.
 */
export const useAcceptProgressionSuggestion = (planId: string) =>
  useSuggestionReview('accept', planId);

export const useDismissProgressionSuggestion = (planId: string) =>
  useSuggestionReview('dismiss', planId);

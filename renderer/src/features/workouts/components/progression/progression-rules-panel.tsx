/*
 * Shows the progression rules that apply to one exercise of a plan and, below them, the decisions
 * recorded for that workout entry. Two reads feed it, the rules by plan and the history by workout
 * exercise. Both are narrowed to the current exercise, the rules inside `RuleList` and the history
 * here. Adding, toggling, deleting and reviewing go out as mutations, and the lists are drawn from
 * what the two read hooks return, with no local copy.
 */
import { forExercise } from '@shared/training/progression-suggestion';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useTranslation } from 'react-i18next';
import { ErrorState, Spinner } from '@/components/ui';
import { combineReads } from '@/lib/query/read-state';
import {
  useAcceptProgressionSuggestion,
  useCreateProgressionRule,
  useDeleteProgressionRule,
  useDismissProgressionSuggestion,
  useProgressionHistory,
  useProgressionRules,
  useUpdateProgressionRule,
} from '../../hooks/use-progression';
import { buildRulePayload } from '../../lib/progression-rules';
import { HistoryRow } from './history-row';
import { RuleList } from './rule-list';

interface ProgressionRulesPanelProps {
  planId: string;
  workoutExerciseId: string;
  sets: readonly SetPrescription[];
  loadUnit?: string | null | undefined;
  exerciseId?: string;
  exerciseName?: string;
}

/** The rules for one entry of a client's plan, and what the engine has made of them. */
export function ProgressionRulesPanel({
  planId,
  workoutExerciseId,
  sets,
  ...entry
}: ProgressionRulesPanelProps) {
  // Kept together as `entry` in the parameters so that the same three props can also be spread
  // into `RuleList` in one go.
  const { exerciseId, exerciseName, loadUnit } = entry;
  const { t } = useTranslation();
  const rules = useProgressionRules(planId);
  const decisions = useProgressionHistory(workoutExerciseId);
  const creation = useCreateProgressionRule();
  const update = useUpdateProgressionRule();
  const deletion = useDeleteProgressionRule();
  // The keys are the action names that a history row hands to `onReview`, so `reviews[action]`
  // finds the mutation without a branch. A renamed action needs the same key here.
  const reviews = {
    accept: useAcceptProgressionSuggestion(planId),
    dismiss: useDismissProgressionSuggestion(planId),
  };
  // One flag for the whole list: while either mutation runs, each row is told so, not just the one
  // that was clicked.
  const isReviewing = reviews.accept.isPending || reviews.dismiss.isPending;
  const { error, isLoading, refetch } = combineReads(rules, decisions);
  // Another program can have put another exercise in the place of the one that they were made for.
  const history = forExercise(decisions.history, exerciseId);
  // Has to stay below the hook calls, since React needs the same hooks in the same order on each
  // render. An error does not return early: it is shown above whatever rules and decisions there
  // are.
  if (isLoading) return <Spinner size="sm" />;
  return (
    <>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      <RuleList
        {...entry}
        rules={rules.rules}
        help={t('workouts.progressionRules.planHelp')}
        onAdd={(name, type, config, id, label) =>
          creation.mutateAsync(buildRulePayload(name, type, config, id, label, planId))
        }
        onToggle={({ id, isActive }) => update.mutate({ id, updates: { is_active: !isActive } })}
        onDelete={deletion.mutate}
      />
      <h5 className="mt-1 text-2xs text-foreground-subtle">
        {t(
          history.length > 0
            ? 'workouts.progressionRules.history'
            : 'workouts.progressionRules.noHistory',
        )}
      </h5>
      <ul className="-mx-2 max-h-80 overflow-y-auto empty:hidden">
        {history.map((view) => (
          <HistoryRow
            key={view.id}
            // The stored name is in the engine's language, not in the reader's.
            view={{ ...view, exerciseName: exerciseName ?? view.exerciseName }}
            sets={sets}
            loadUnit={loadUnit}
            isReviewing={isReviewing}
            onReview={(action) => reviews[action].mutate(view.id)}
          />
        ))}
      </ul>
    </>
  );
}

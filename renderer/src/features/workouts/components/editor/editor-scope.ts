/*
 * Defines the context that the parts of the workout editor share, and builds its value.
 * useNewEditorScope gathers operations, rights, exercises and the plan's dates from the edited
 * workout; components further down read them with useEditorScope instead of getting them as props.
 * The value is memoised on what it is made of, because a new object would redraw each component
 * that reads it.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { planAnchorDay, workoutPlanTerm } from '@shared/training/planned-days';
import type { TemplateProgressionRuleData } from '@shared/training/template-data';
import { createContext, use, useMemo } from 'react';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useClientDay } from '@/hooks/use-client-day';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { useTablePermission } from '@/hooks/use-table-permission';
import { type EntryExercises, useEntryExercises } from '../../hooks/use-entry-exercises';
import type { SetDraftRecoveryScope } from '../../hooks/use-raw-field-recovery';
import type {
  PlanStructureEditor,
  TemplateStructureEditor,
} from '../../hooks/use-structure-editor';
import type { StructureOperations, WorkoutStructure } from '../../lib/structure-operations';

export interface EditedPlan {
  readonly id: string;
  readonly clientId: string | null;
  readonly contractId: string | null;
  /** The day that the rules of its days count from. */
  readonly firstDay: string | null;
  /**
   * Null when the plan's term has no end.
   */
  readonly lastDay: string | null;
}

/** What all entries share. Nothing in it changes with a keystroke in one of them. */
export interface EditorScope {
  readonly operations: StructureOperations;
  readonly readOnly: boolean;
  readonly draftRecovery: SetDraftRecoveryScope;
  readonly exercises: EntryExercises;
  readonly templateRules: readonly TemplateProgressionRuleData[];
  readonly dictatedIds: readonly string[];
  /** Null in a template. */
  readonly plan: EditedPlan | null;
}

export const EditorScopeContext = createContext<EditorScope | null>(null);

/**
 * The context starts out as null, so a component used without the provider fails here at once,
 * with a clear message, and callers needn't check for null.
 */
export function useEditorScope(): EditorScope {
  const scope = use(EditorScopeContext);
  if (!scope) throw new Error('Only inside the workout editor');
  return scope;
}

export interface EditedWorkout {
  readonly id: string;
  readonly mode: PlanEditorMode;
  readonly editor: TemplateStructureEditor | PlanStructureEditor;
  readonly plan: TableRow<'workout_plans'> | null;
}

/** Puts the scope together, for the editor itself to provide. */
export function useNewEditorScope(
  { id, mode, editor: { operations, readBlocked }, plan }: EditedWorkout,
  { days, rules }: WorkoutStructure,
  dictatedIds: readonly string[],
): EditorScope {
  const actor = useActorScope();
  const { canEdit } = useTablePermission(plan ? 'workout_plans' : 'workout_templates');
  // Rights are those of the table that is edited, the plans' or the templates'. Even with them,
  // nothing can be edited while reading is blocked.
  const readOnly = readBlocked || !canEdit;
  const exercises = useEntryExercises(days);
  // Taken out as plain strings for the memo's dependencies: a refetched row may be a new object
  // although these are the same.
  const [clientId, contractId] = [plan?.user_id ?? null, plan?.client_contract_id ?? null];
  const { timezone } = useClientDay(clientId);
  // Both days are worked out in the time zone that goes with the client.
  const firstDay = plan && planAnchorDay(plan, timezone);
  const lastDay = (plan && workoutPlanTerm(plan, timezone)?.to) ?? null;
  // readBlocked is a dependency besides readOnly because it alone makes the recovery of drafts
  // unavailable; a lack of rights doesn't. The source id joins actor and workout, so drafts of two
  // users or two workouts stay apart.
  return useMemo(
    () => ({
      operations,
      readOnly,
      exercises,
      dictatedIds,
      templateRules: rules,
      draftRecovery: {
        sourceId: `${actor}:${id}`,
        unavailable: readBlocked,
        // Compares the actor of the moment of the call with the one this scope was built for, so
        // that work which ends after a change of user can tell it is out of date.
        isCurrent: () => currentActorScope() === actor,
      },
      plan: mode === 'plan' ? { id, clientId, contractId, firstDay, lastDay } : null,
    }),
    [
      operations,
      readOnly,
      readBlocked,
      exercises,
      dictatedIds,
      rules,
      actor,
      id,
      mode,
      clientId,
      contractId,
      firstDay,
      lastDay,
    ],
  );
}

/*
 * Looks up the edit rules of a table by its name. RULES is partial: a table without an entry gets
 * an empty object, so callers can ask for a hook without first checking whether the table has
 * rules at all.
 */
import type { TableName } from '@shared/sdk/schema/tables';
import { clientContracts } from './client-contracts';
import { clientTrainerAssignments } from './client-trainer-assignments';
import type { EditRules } from './edit-rules';
import { habits } from './habits';
import { kbAssignments } from './kb-assignments';
import { metricEntries } from './metric-entries';
import { nutritionPlans } from './nutrition-plans';
import { profiles } from './profiles';
import { supplementPlanItems } from './supplement-plan-items';
import { supplementPlans } from './supplement-plans';
import { surveys } from './surveys';
import { workoutPlans } from './workout-plans';
import { workouts } from './workouts';

const RULES: { readonly [Table in TableName]?: EditRules } = {
  client_contracts: clientContracts,
  client_trainer_assignments: clientTrainerAssignments,
  habits,
  kb_assignments: kbAssignments,
  metric_entries: metricEntries,
  nutrition_plans: nutritionPlans,
  profiles,
  supplement_plan_items: supplementPlanItems,
  supplement_plans: supplementPlans,
  surveys,
  workout_plans: workoutPlans,
  workouts,
};

/**
 * The name is any string, so the lookup goes through a Map of the object's own entries. Indexing
 * RULES directly with a name such as 'constructor' would find an inherited member instead of
 * nothing.
 */
export const editRulesOf = (table: string): EditRules =>
  new Map<string, EditRules>(Object.entries(RULES)).get(table) ?? {};

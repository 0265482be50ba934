/** The kinds of plan that a client gets. Each is the id of its panel in the workspace. */
export const PLAN_KINDS = {
  workoutPlan: {
    table: 'workout_plans',
    family: 'Workout',
    icon: 'dumbbell',
    texts: 'workouts.plans',
  },
  nutritionPlan: {
    table: 'nutrition_plans',
    family: 'Nutrition',
    icon: 'carrot',
    texts: 'nutrition.plan',
  },
  supplementPlan: {
    table: 'supplement_plans',
    family: 'Supplement',
    icon: 'flask',
    texts: 'supplements.plan',
  },
} as const;

export type PlanKind = keyof typeof PLAN_KINDS;

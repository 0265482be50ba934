/*
 * Pairs each step of the setup guide with what the client already has for it. The reads and their
 * filtered rows are gathered in `given` by step id, and the steps are then mapped over it in their
 * own order. The three plan steps share one combined read, so they settle, fail and retry
 * together.
 */
import { isOneOf } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { hasEnded } from '@shared/days/day-term';
import { CLOSED_GOAL_STATUSES } from '@shared/goals/progress';
import { onClientCalendar } from '@shared/habits/habit-days';
import { useHabitCalendar } from '@/features/habits/hooks/use-habit-calendar';
import { useHabitsForUser } from '@/features/habits/hooks/use-habits';
import { useKBAssignmentsForClient } from '@/features/knowledge-base/hooks/use-knowledge-base';
import { useClientSurveys } from '@/features/surveys/hooks/use-surveys';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientGoals } from '@/hooks/use-client-goals';
import type { PhaseBoundPlan } from '../lib/rollover-decisions';
import { SETUP_STEPS, type SetupStep } from '../lib/setup-steps';
import { usePhaseBoundPlans } from './use-phase-rollover';

/**
 * A read with those of its rows that count. Undefined rows mean not known yet, an empty list means
 * none.
 */
type Given = readonly [
  read: { readonly error: Error | null; readonly isLoading?: boolean; refetch(): unknown },
  rows: readonly unknown[] | undefined,
];

/** Each step of the guide, and how much the client has of it that runs or is to come. */
export function useSetupSteps(clientId: string) {
  const { today } = useClientDay(clientId);
  const plans = usePhaseBoundPlans(clientId);
  const habits = useHabitsForUser(clientId);
  const { calendar } = useHabitCalendar(clientId);
  const surveys = useClientSurveys(clientId);
  const goals = useClientGoals(clientId);
  const courses = useKBAssignmentsForClient(clientId);

  // The plans are an array even while they load, so a count of 0 says nothing until `isSettled`
  // has checked the loading flag too.
  const plansOf = (kind: PhaseBoundPlan['kind']): Given => [
    plans,
    plans.plans.filter((plan) => plan.kind === kind && plan.isActive),
  ];
  // Days are inclusive: a goal due on 10 May counts through that day, and one without a deadline
  // counts until its status closes it. Courses are counted unfiltered.
  const given: Partial<Record<SetupStep['id'], Given>> = {
    workoutPlan: plansOf('workout_plan'),
    nutritionPlan: plansOf('nutrition_plan'),
    supplementPlan: plansOf('supplement_plan'),
    habits: [
      habits,
      habits.habits.filter((habit) => !hasEnded(onClientCalendar(habit, calendar).term, today)),
    ],
    surveys: [surveys, surveys.data?.filter(({ isActive }) => isActive)],
    goals: [
      goals,
      goals.data?.filter(
        ({ status, deadline }) =>
          !isOneOf(CLOSED_GOAL_STATUSES, status) && today <= (dateOnly(deadline) ?? today),
      ),
    ],
    knowledgeBase: [courses, courses.data],
  };
  return SETUP_STEPS.map((step) => {
    // A step without an entry gets neither read nor rows: it is settled from the start, its count
    // is undefined and its retry does nothing.
    const [read, rows] = given[step.id] ?? [];
    return {
      ...step,
      /** Undefined where only the coach's review completes the step. */
      count: rows?.length,
      hasFailed: Boolean(read?.error),
      isSettled: !read || (rows !== undefined && !read.isLoading && !read.error),
      retry: () => void read?.refetch(),
    };
  });
}

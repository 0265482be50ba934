/** The calendar's rows from the mirror. Every read goes to its end: a cut list would mark days as missed. */

import type { CalendarFacts } from '@shared/activity/calendar-facts';
import { addDays } from '@shared/days/civil-day';
import type { PageFilter } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereDays, whereEquals, whereIn } from '@/lib/query/filters';

export interface DayRange {
  readonly from: string;
  readonly to: string;
}

const PULSE_INPUT_KEYS = ['cardiovascular_day_input', 'health.cardiovascular_day_input'];

const rows = <E extends EntityName>(entity: E, ...filters: PageFilter[]) =>
  fetchAllEntityRows(entity, { filters });

const rowsIn = async <E extends EntityName>(entity: E, field: string, ids: readonly string[]) =>
  ids.length > 0 ? rows(entity, whereIn(field, [...new Set(ids)])) : [];

const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);

export async function readCalendarPlans(clientId: string, contractId: string | null) {
  const ofClient = whereEquals('user_id', clientId);
  const ofContract = whereEquals('client_contract_id', contractId);
  const [workoutPlans, nutritionPlans, surveys, supplementPlans, habits, phases] =
    await Promise.all([
      rows('workoutPlans', ofContract),
      rows('nutritionPlans', ofContract),
      rows('surveys', ofContract),
      rows('supplementPlans', ofClient),
      rows('habits', ofClient),
      rows('phases', ofClient),
    ]);
  const [workouts, supplementItems] = await Promise.all([
    rowsIn('workouts', 'workout_plan_id', idsOf(workoutPlans)),
    rowsIn('supplementPlanItems', 'plan_id', idsOf(supplementPlans)),
  ]);
  const plannedExercises = await rowsIn('workoutExercises', 'workout_id', idsOf(workouts));
  return {
    workoutPlans,
    workouts,
    plannedExercises,
    nutritionPlans,
    surveys,
    supplementPlans,
    supplementItems,
    habits,
    phases,
  };
}

/** What people entered or a formula derived. A device's samples are no calendar facts. */
export const readClientCalendarMetrics = (clientId: string, { from, to }: DayRange) =>
  rows(
    'metricEntries',
    whereEquals('user_id', clientId),
    // Stored in UTC and placed by the viewer's day, so one more day is read on each side.
    ...whereDays('measured_at', addDays(from, -1), addDays(to, 1)),
    whereIn('source_type', ['manual', 'trainer', 'formula']),
    { field: 'metric_key', type: 'text', op: 'notIn', value: PULSE_INPUT_KEYS },
  );

export type CalendarRows = Awaited<ReturnType<typeof readCalendarPlans>> &
  CalendarFacts & {
    readonly metrics: Awaited<ReturnType<typeof readClientCalendarMetrics>>;
  };

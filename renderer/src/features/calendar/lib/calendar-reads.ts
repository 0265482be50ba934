/**
 * The calendar's plans from the mirror. Every query goes to its end: a cut list would mark days as
 * missed.
 */

import type { CalendarFacts } from '@shared/activity/calendar-facts';
import { contractHistory } from '@shared/contracts/contract-life';
import type { PageFilter } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereDeleted, whereEquals, whereIn, whereMissing } from '@/lib/query/filters';

export interface DayRange {
  readonly from: string;
  readonly to: string;
}

const rows = <E extends EntityName>(entity: E, ...filters: PageFilter[]) =>
  fetchAllEntityRows(entity, { filters });

const rowsIn = async <E extends EntityName>(entity: E, field: string, ids: readonly string[]) =>
  ids.length > 0
    ? fetchAllEntityRows(entity, { filters: [whereIn(field, [...new Set(ids)])], withPast: true })
    : [];

const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);

export async function readCalendarPlans(clientId: string, contractId: string | null) {
  const ofClient = whereEquals('user_id', clientId);
  const contracts = await rows('clientContracts', whereEquals('client_id', clientId));
  const history = contractId === null ? [] : contractHistory(contracts, contractId);
  const [
    workoutPlans,
    nutritionPlans,
    ownNutritionPlans,
    surveys,
    supplementPlans,
    habits,
    phases,
  ] = await Promise.all([
    rowsIn('workoutPlans', 'client_contract_id', history),
    rowsIn('nutritionPlans', 'client_contract_id', history),
    rows('nutritionPlans', ofClient, whereMissing('client_contract_id')),
    rowsIn('surveys', 'client_contract_id', idsOf(contracts)),
    rowsIn('supplementPlans', 'user_id', [clientId]),
    rows('habits', ofClient),
    rows('phases', ofClient),
  ]);
  const [workouts, supplementItems, removedItems] = await Promise.all([
    rowsIn('workouts', 'workout_plan_id', idsOf(workoutPlans)),
    rowsIn('supplementPlanItems', 'plan_id', idsOf(supplementPlans)),
    // What the client has taken keeps its name.
    rows('supplementPlanItems', ofClient, whereDeleted),
  ]);
  const plannedExercises = await rowsIn('workoutExercises', 'workout_id', idsOf(workouts));
  return {
    contracts,
    workoutPlans,
    workouts,
    plannedExercises,
    nutritionPlans: [...nutritionPlans, ...ownNutritionPlans],
    surveys,
    supplementPlans,
    supplementItems: [...supplementItems, ...removedItems],
    habits,
    phases,
  };
}

export type CalendarRows = Awaited<ReturnType<typeof readCalendarPlans>> & CalendarFacts;

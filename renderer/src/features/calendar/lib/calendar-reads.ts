/**
 * The calendar's plans from the mirror. Every query goes to its end: a cut list would mark days as
 * missed.
 */

import type { CalendarFacts } from '@shared/activity/calendar-facts';
import type { PageFilter } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { readClientRows } from '@/lib/query/client-rows';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { whereDeleted, whereEquals, whereIn } from '@/lib/query/filters';

export interface DayRange {
  readonly from: string;
  readonly to: string;
}

const rows = <E extends EntityName>(entity: E, ...filters: PageFilter[]) =>
  fetchAllEntityRows(entity, { filters });

/**
 * Without ids there is nothing to look for, so no query is sent. Repeated ids are asked for once.
 */
const rowsIn = async <E extends EntityName>(entity: E, field: string, ids: readonly string[]) =>
  ids.length > 0
    ? fetchAllEntityRows(entity, { filters: [whereIn(field, [...new Set(ids)])], withPast: true })
    : [];

const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);

/**
 * Reads in waves, because each needs the ids of the one before: contracts, then plans, then
 * workouts and supplement items, then exercises. Within a wave the reads run side by side, and one
 * that fails rejects the whole result.
 */
export async function readCalendarPlans(clientId: string) {
  const ofClient = whereEquals('user_id', clientId);
  const contracts = await rows('clientContracts', whereEquals('client_id', clientId));
  const contractIds = idsOf(contracts);
  // The names on the left pair with the reads by position, so the two lists must change together.
  // `removedPlans` isn't returned: it only serves to find the items of deleted plans below.
  const [workoutPlans, nutritionPlans, surveys, supplementPlans, removedPlans, habits, phases] =
    await Promise.all([
      readClientRows('workoutPlans', [clientId], contractIds, { withPast: true }),
      readClientRows('nutritionPlans', [clientId], contractIds, { withPast: true }),
      rowsIn('surveys', 'client_contract_id', contractIds),
      rowsIn('supplementPlans', 'user_id', [clientId]),
      rows('supplementPlans', ofClient, whereDeleted),
      rowsIn('habits', 'user_id', [clientId]),
      rows('phases', ofClient),
    ]);
  // Items are looked up for current and deleted plans alike, and those deleted themselves are read
  // apart and joined in the result.
  const [workouts, supplementItems, removedItems] = await Promise.all([
    rowsIn('workouts', 'workout_plan_id', idsOf(workoutPlans)),
    rowsIn('supplementPlanItems', 'plan_id', idsOf([...supplementPlans, ...removedPlans])),
    // What the client has taken keeps its name.
    rows('supplementPlanItems', ofClient, whereDeleted),
  ]);
  const plannedExercises = await rowsIn('workoutExercises', 'workout_id', idsOf(workouts));
  return {
    contracts,
    workoutPlans,
    workouts,
    plannedExercises,
    nutritionPlans,
    surveys,
    supplementPlans,
    supplementItems: [...supplementItems, ...removedItems],
    habits,
    phases,
  };
}

/**
 * What the plans ask for, with the facts that are laid against it.
 */
export type CalendarRows = Awaited<ReturnType<typeof readCalendarPlans>> & CalendarFacts;

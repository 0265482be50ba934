/*
 * Fetches staff, goal and churn reports from the server and turns each response body into typed
 * data by parsing it with a shared schema. Small helpers gather the arguments into query
 * parameters, `apiFetch` sends them, and the parser that belongs to the endpoint runs on the
 * result. A failed request or a body that the parser rejects therefore surfaces as a rejected
 * promise. Churn predictions take a longer path, since their list is checked in portions with a
 * pause before each.
 */
import {
  type ChurnPrediction,
  type CompanyChurnPredictionsResponse,
  churnResponseSchema,
} from '@shared/analytics/churn-predictions';
import {
  type GoalQueryFilters,
  type GoalScope,
  goalResponses,
} from '@shared/analytics/goal-rollups';
import { type StaffActivityFilters, staffResponses } from '@shared/analytics/staff-reports';
import { serverList } from '@shared/core/lenient';
import { slices } from '@shared/core/slices';
import { z } from 'zod';
import { heavyTurn } from '../../heavy-turn';
import type { Endpoint } from '../../sdk/call-endpoint';
import { apiFetch, queryOf } from './api-fetch';

const STAFF = '/api/v1/analytics/staff';

/**
 * `days` goes into the query of each staff report, while `params` carries the value for an `:id`
 * in the path and stays undefined for lists and comparisons.
 */
const staffReport = (endpoint: Endpoint, days: number, params?: { readonly id: string }) =>
  apiFetch(endpoint, { params, query: queryOf({ days }) });

export const listStaffTrainers = (days: number) =>
  staffReport(`GET ${STAFF}/trainers`, days).then(staffResponses.trainers.parse);

export const getStaffTrainer = (id: string, days: number) =>
  staffReport(`GET ${STAFF}/trainers/:id`, days, { id }).then(staffResponses.trainer.parse);

export const compareStaffTrainers = (days: number) =>
  staffReport(`GET ${STAFF}/trainers/compare`, days).then(staffResponses.comparison.parse);

export const listStaffManagers = (days: number) =>
  staffReport(`GET ${STAFF}/managers`, days).then(staffResponses.managers.parse);

export const getStaffManager = (id: string, days: number) =>
  staffReport(`GET ${STAFF}/managers/:id`, days, { id }).then(staffResponses.manager.parse);

export function queryStaffActivity(filters: StaffActivityFilters) {
  const { from, to, bucket, userId: user_id, clientId: client_id, featureArea } = filters;
  // The endpoint takes snake_case names, so the two ids and the feature area are renamed here; the
  // other filters pass under their own names.
  const query = queryOf({ from, to, bucket, user_id, client_id, feature_area: featureArea });
  // This path is a sibling of `STAFF`, not below it, so it is written out in full.
  return apiFetch('GET /api/v1/analytics/staff-activity', { query }).then(
    staffResponses.activity.parse,
  );
}

/**
 * The defaults let a caller leave out any trailing argument. A limit of 25 is passed on as 25,
 * while an omitted, zero or negative one becomes `false`.
 */
const buildGoalQuery = (
  { all_time, from, to, category }: GoalQueryFilters = {},
  { managerId, trainerId, clientId }: GoalScope = {},
  limit = 0,
) =>
  queryOf({
    all_time,
    from,
    to,
    category,
    manager_id: managerId,
    trainer_id: trainerId,
    client_id: clientId,
    limit: limit > 0 && limit,
  });

/**
 * Taking the parameter types from `buildGoalQuery` keeps both in step: a new argument there can be
 * passed here at once.
 */
const goalReport = (endpoint: Endpoint, ...narrowing: Parameters<typeof buildGoalQuery>) =>
  apiFetch(endpoint, { query: buildGoalQuery(...narrowing) });

export const listGoalsByManager = (filters?: GoalQueryFilters) =>
  goalReport(`GET ${STAFF}/goals/by-manager`, filters).then(goalResponses.manager.parse);

export const listGoalsByTrainer = (filters?: GoalQueryFilters, managerId?: string) =>
  goalReport(`GET ${STAFF}/goals/by-trainer`, filters, { managerId }).then(
    goalResponses.trainer.parse,
  );

export const listGoalsByClient = (filters?: GoalQueryFilters, trainerId?: string) =>
  goalReport(`GET ${STAFF}/goals/by-client`, filters, { trainerId }).then(
    goalResponses.client.parse,
  );

export const listGoalCategories = () =>
  goalReport(`GET ${STAFF}/goals/categories`).then(goalResponses.categories.parse);

export const listGoalCompletionEvents = (
  filters?: GoalQueryFilters,
  scope?: GoalScope,
  limit?: number,
) =>
  goalReport(`GET ${STAFF}/goals/completion-events`, filters, scope, limit).then(
    goalResponses.events.parse,
  );

/** What is checked within a few milliseconds. */
const PREDICTIONS_A_TURN = 200;
/**
 * Checks only the envelope. The entries stay `unknown` until `churnResponseSchema` sees them, so
 * that the expensive part can be split up.
 */
const sentPredictions = z.object({ predictions: serverList(z.unknown()) });

export async function getCompanyChurnPredictions(
  id: string,
): Promise<CompanyChurnPredictionsResponse> {
  const route = 'GET /api/v1/predictions/churn/company/:id';
  const response = sentPredictions.parse(await apiFetch(route, { params: { id } }));
  const predictions: ChurnPrediction[] = [];
  // With 450 predictions the slices hold 200, 200 and 50. An empty list skips the loop and gives
  // an empty result.
  for (const some of slices(response.predictions, PREDICTIONS_A_TURN)) {
    await heavyTurn();
    // The schema describes a whole response, so each slice is wrapped like one. If one slice is
    // rejected the whole call rejects, and no partial list is returned.
    predictions.push(...churnResponseSchema.parse({ predictions: some }).predictions);
  }
  return { predictions };
}

import { churnResponseSchema } from '@shared/analytics/churn-predictions';
import {
  type GoalQueryFilters,
  type GoalScope,
  goalResponses,
} from '@shared/analytics/goal-rollups';
import { type StaffActivityFilters, staffResponses } from '@shared/analytics/staff-reports';
import { apiFetch, queryOf } from './api-fetch';

const staffReport = (path: string, days: number, params?: { readonly id: string }) =>
  apiFetch('GET', `/analytics/staff/${path}`, { params, query: queryOf({ days }) });

export const listStaffTrainers = (days: number) =>
  staffReport('trainers', days).then(staffResponses.trainers.parse);

export const getStaffTrainer = (id: string, days: number) =>
  staffReport('trainers/:id', days, { id }).then(staffResponses.trainer.parse);

export const compareStaffTrainers = (days: number) =>
  staffReport('trainers/compare', days).then(staffResponses.comparison.parse);

export const listStaffManagers = (days: number) =>
  staffReport('managers', days).then(staffResponses.managers.parse);

export const getStaffManager = (id: string, days: number) =>
  staffReport('managers/:id', days, { id }).then(staffResponses.manager.parse);

export function queryStaffActivity(filters: StaffActivityFilters) {
  const { from, to, bucket, userId: user_id, clientId: client_id, featureArea } = filters;
  const query = queryOf({ from, to, bucket, user_id, client_id, feature_area: featureArea });
  return apiFetch('GET', '/analytics/staff-activity', { query }).then(
    staffResponses.activity.parse,
  );
}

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

const goalReport = (name: string, ...narrowing: Parameters<typeof buildGoalQuery>) =>
  apiFetch('GET', `/analytics/staff/goals/${name}`, { query: buildGoalQuery(...narrowing) });

export const listGoalsByManager = (filters?: GoalQueryFilters) =>
  goalReport('by-manager', filters).then(goalResponses.manager.parse);

export const listGoalsByTrainer = (filters?: GoalQueryFilters, managerId?: string) =>
  goalReport('by-trainer', filters, { managerId }).then(goalResponses.trainer.parse);

export const listGoalsByClient = (filters?: GoalQueryFilters, trainerId?: string) =>
  goalReport('by-client', filters, { trainerId }).then(goalResponses.client.parse);

export const listGoalCategories = () =>
  goalReport('categories').then(goalResponses.categories.parse);

export const listGoalCompletionEvents = (
  filters?: GoalQueryFilters,
  scope?: GoalScope,
  limit?: number,
) => goalReport('completion-events', filters, scope, limit).then(goalResponses.events.parse);

export const getCompanyChurnPredictions = (id: string) =>
  apiFetch('GET', '/predictions/churn/company/:id', { params: { id } }).then(
    churnResponseSchema.parse,
  );

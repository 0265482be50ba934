import type {
  GoalCategoriesResponse,
  GoalCompletionEventsResponse,
  GoalQueryFilters,
  GoalRollupResponse,
  GoalScope,
  PackedClientRollup,
} from '../../analytics/goal-rollups';
import type {
  ManagerKPI,
  StaffActivityFilters,
  StaffActivityResult,
  StaffComparison,
  StaffManagers,
  StaffTrainers,
  TrainerKPI,
} from '../../analytics/staff-reports';
import { request } from '../member';

/** Reports on trainers, managers and their goals. */
export const staffAnalyticsMembers = {
  queryStaffActivity: request<[filters: StaffActivityFilters], StaffActivityResult>(
    'analytics:staff:activity',
  ),
  listStaffTrainers: request<[days: number], StaffTrainers>('analytics:staff:trainers'),
  getStaffTrainer: request<[trainerId: string, days: number], TrainerKPI>(
    'analytics:staff:trainer',
  ),
  compareStaffTrainers: request<[days: number], StaffComparison>('analytics:staff:comparison'),
  listStaffManagers: request<[days: number], StaffManagers>('analytics:staff:managers'),
  getStaffManager: request<[managerId: string, days: number], ManagerKPI>(
    'analytics:staff:manager',
  ),
  listGoalsByManager: request<[filters?: GoalQueryFilters], GoalRollupResponse<'manager'>>(
    'analytics:staff:goals:by-manager',
  ),
  listGoalsByTrainer: request<
    [filters?: GoalQueryFilters, managerId?: string],
    GoalRollupResponse<'trainer'>
  >('analytics:staff:goals:by-trainer'),
  listGoalsByClient: request<[filters?: GoalQueryFilters, trainerId?: string], PackedClientRollup>(
    'analytics:staff:goals:by-client',
  ),
  listGoalCategories: request<[], GoalCategoriesResponse>('analytics:staff:goals:categories'),
  listGoalCompletionEvents: request<
    [filters?: GoalQueryFilters, scope?: GoalScope, limit?: number],
    GoalCompletionEventsResponse
  >('analytics:staff:goals:completion-events'),
};

import { request } from '../member';

/** Reports on trainers, managers and their goals. */
export const staffAnalyticsMembers = {
  queryStaffActivity: request<[filters: unknown], unknown>('analytics:staff:activity'),
  listStaffTrainers: request<[days: number], unknown>('analytics:staff:trainers'),
  getStaffTrainer: request<[trainerId: string, days: number], unknown>('analytics:staff:trainer'),
  compareStaffTrainers: request<[days: number], unknown>('analytics:staff:comparison'),
  listStaffManagers: request<[days: number], unknown>('analytics:staff:managers'),
  getStaffManager: request<[managerId: string, days: number], unknown>('analytics:staff:manager'),
  listGoalsByManager: request<[filters?: unknown], unknown>('analytics:staff:goals:by-manager'),
  listGoalsByTrainer: request<[filters?: unknown, managerId?: string], unknown>(
    'analytics:staff:goals:by-trainer',
  ),
  listGoalsByClient: request<[filters?: unknown, trainerId?: string], unknown>(
    'analytics:staff:goals:by-client',
  ),
  listGoalCategories: request<[], unknown>('analytics:staff:goals:categories'),
  listGoalCompletionEvents: request<[filters?: unknown, scope?: unknown, limit?: number], unknown>(
    'analytics:staff:goals:completion-events',
  ),
};

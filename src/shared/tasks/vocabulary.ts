import { isOneOf } from '../core/guards';
import { tasks } from '../sdk/schema/catalogue/tasks';
import { DESKTOP_STAFF_ROLES } from '../sdk/staff-roles';

/** In the order of the board's columns. */
export const TASK_STATUSES = tasks.tasks.words.status;
export type TaskStatus = (typeof TASK_STATUSES)[number];

export const TASK_PRIORITIES = ['low', 'medium', 'high', 'critical'] as const;
export type TaskPriority = (typeof TASK_PRIORITIES)[number];

export const TASK_SCOPES = ['personal', 'company_wide'] as const;
export type TaskScope = (typeof TASK_SCOPES)[number];

export const EPIC_STATUSES = tasks.epics.words.status;
export type EpicStatus = (typeof EPIC_STATUSES)[number];

export const DEPENDENCY_TYPES = ['blocks', 'blocked_by', 'related'] as const;

/** Any member of the staff can be given a task. */
export const ASSIGNABLE_ROLES = DESKTOP_STAFF_ROLES;

/** An unknown status reads as `todo`, so that the task still has a column. */
export const normalizeTaskStatus = (value: unknown): TaskStatus =>
  isOneOf(TASK_STATUSES, value) ? value : 'todo';

export const isTaskOpen = (status: TaskStatus): boolean =>
  status !== 'done' && status !== 'cancelled';

/** Older rows hold `urgent`, which the server no longer accepts. */
export function normalizeTaskPriority(value: unknown): TaskPriority | null {
  if (value === 'urgent') return 'critical';
  return isOneOf(TASK_PRIORITIES, value) ? value : null;
}

/** Older rows hold `team` and `company`, which the server no longer accepts. */
export const normalizeTaskScope = (value: unknown): TaskScope =>
  isOneOf(['company_wide', 'team', 'company'], value) ? 'company_wide' : 'personal';

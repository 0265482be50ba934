import { isText } from '../core/guards';
import type { Instant, Zone } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';
import { containsText, containsWords } from '../text/contains-text';
import { isTaskDateOverdue } from './due-day';
import {
  isTaskOpen,
  normalizeTaskPriority,
  normalizeTaskStatus,
  type TaskPriority,
  type TaskStatus,
} from './vocabulary';

/** A task as every list, board and dashboard shows it. */
export interface TaskListItem {
  readonly id: string;
  readonly title: string;
  readonly status: TaskStatus;
  readonly priority: TaskPriority | null;
  /** As stored; read it with `taskDueDay`. */
  readonly dueDate: string | null;
  readonly epicId: string | null;
  readonly clientId: string | null;
  readonly assigneeIds: readonly string[];
  /** Whose task it is: one that somebody wrote and that names nobody is its author's own. */
  readonly ownerIds: readonly string[];
  readonly tags: readonly string[];
  readonly isOverdue: boolean;
  readonly isAutomated: boolean;
  readonly hasDescription: boolean;
  readonly commentCount: number;
  readonly createdAt: string;
  readonly completedAt: string | null;
}

export interface TaskListQuery {
  readonly search?: string | undefined;
  readonly status?: string | undefined;
  readonly priority?: string | undefined;
  readonly assigneeId?: string | undefined;
  readonly epicId?: string | null | undefined;
}

/** Every task that passes the filters; the list is never paged. */
export interface TaskListModel {
  readonly tasks: readonly TaskListItem[];
  /** The same tasks in the same order. */
  readonly rows: readonly Pick<TaskListItem, 'id' | 'title'>[];
  readonly total: number;
}

/** How every list of tasks is searched: by the title under which it lists them, and by their description. */
export const isTaskFound = (
  search: string,
  listedTitle: string,
  description: string | null | undefined,
): boolean => containsWords(search, listedTitle) || containsText(search, description);

/** `timezone` is that of whoever reads the task. */
export const isTaskOverdue = (
  { status, due_date }: Pick<TableRow<'tasks'>, 'status' | 'due_date'>,
  now: Instant,
  timezone?: Zone,
): boolean => isTaskOpen(normalizeTaskStatus(status)) && isTaskDateOverdue(due_date, now, timezone);

export function taskSummary(
  row: TableRow<'tasks'>,
  assigneeIds: readonly string[],
  commentCount: number,
  now: Instant,
  timezone?: Zone,
): TaskListItem {
  const status = normalizeTaskStatus(row.status);
  const authorIds = row.creator_id && !row.is_automated ? [row.creator_id] : [];
  return {
    id: row.id,
    title: row.title ?? '',
    status,
    priority: normalizeTaskPriority(row.priority),
    dueDate: row.due_date ?? null,
    epicId: row.epic_id ?? null,
    clientId: row.client_id ?? null,
    assigneeIds,
    ownerIds: assigneeIds.length > 0 ? assigneeIds : authorIds,
    tags: Array.isArray(row.tags) ? row.tags.filter(isText) : [],
    isOverdue: isTaskOverdue(row, now, timezone),
    isAutomated: row.is_automated ?? false,
    hasDescription: Boolean(row.description),
    commentCount,
    createdAt: row.created_at ?? '',
    completedAt: row.completed_at ?? null,
  };
}

/** One task outside the list model, which alone counts comments. */
export function toTaskListItem(
  row: TableRow<'tasks'>,
  assignments: readonly TableRow<'task_assignments'>[] = [],
): TaskListItem {
  const own = assignments.filter(({ task_id }) => task_id === row.id);
  const assigneeIds = own.flatMap(({ assignee_id }) => assignee_id ?? []);
  return taskSummary(row, assigneeIds, 0, Date.now());
}

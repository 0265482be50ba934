/*
 * Maps stored rows of tasks, comments, epics and smart lists to the items that the screens use,
 * replacing missing columns with null, an empty text or another default. The item types are
 * derived from these functions, so a field added to a mapping is at once part of its type. Epics
 * also take the loaded tasks, from which their progress is counted.
 */
import { isOneOf, isText } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { type TaskListItem, toTaskListItem } from '@shared/tasks/task-list';
import { EPIC_STATUSES, normalizeTaskScope, TASK_STATUSES } from '@shared/tasks/vocabulary';

/**
 * Anything but an array gives an empty list, and entries that are not text are dropped, so ['a',
 * 1, null] becomes ['a'].
 */
export const textList = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter(isText) : [];

/**
 * An empty total gives 0 instead of the NaN of a division by zero; 1 of 3 gives 33.
 */
export const wholePercent = (part: number, total: number): number =>
  total === 0 ? 0 : Math.round((part / total) * 100);

/**
 * Uses ?? and not ||, so that a stored time of 0 minutes stays 0 and does not become null.
 */
export const toTaskDetail = (
  row: TableRow<'tasks'>,
  assignments?: readonly TableRow<'task_assignments'>[],
) => ({
  ...toTaskListItem(row, assignments),
  description: row.description ?? '',
  startDate: row.start_date ?? null,
  creatorId: row.creator_id ?? null,
  estimatedMinutes: row.estimated_time_minutes ?? null,
  actualMinutes: row.actual_time_minutes ?? null,
  taskScope: normalizeTaskScope(row.task_scope),
});
export type TaskDetail = ReturnType<typeof toTaskDetail>;

export const toCommentItem = (row: TableRow<'task_comments'>) => ({
  id: row.id,
  content: row.content ?? '',
  authorId: row.author_id ?? null,
  mentionedUserIds: textList(row.mentioned_user_ids),
  isEdited: row.is_edited ?? false,
  createdAt: row.created_at ?? '',
  updatedAt: row.updated_at ?? null,
});
export type TaskCommentItem = ReturnType<typeof toCommentItem>;

export function toEpicListItem(row: TableRow<'epics'>, tasks: readonly TaskListItem[] = []) {
  // The tasks may belong to many epics. Cancelled ones count in the total but not as completed, so
  // one done and one cancelled task make 50 percent.
  const own = tasks.filter(({ epicId }) => epicId === row.id);
  const completedTaskCount = own.filter(({ status }) => status === 'done').length;
  return {
    id: row.id,
    title: row.title ?? '',
    description: row.description ?? '',
    status: isOneOf(EPIC_STATUSES, row.status) ? row.status : 'active',
    startDate: dateOnly(row.start_date),
    endDate: dateOnly(row.end_date),
    taskCount: own.length,
    completedTaskCount,
    progressPercent: wholePercent(completedTaskCount, own.length),
  } as const;
}
export type EpicListItem = ReturnType<typeof toEpicListItem>;

/**
 * The criteria are passed on as they are stored, without a default, so a reader has to cope with a
 * missing value.
 */
export const toSmartListItem = (row: TableRow<'smart_lists'>) => ({
  id: row.id,
  name: row.name ?? '',
  description: row.description ?? '',
  filterCriteria: row.filter_criteria,
  isShared: row.is_shared ?? false,
  creatorId: row.creator_id ?? null,
});
export type SmartListItem = ReturnType<typeof toSmartListItem>;

/**
 * Columns follow the order of TASK_STATUSES, and a status without tasks still gets its empty
 * column.
 */
export const groupTasksByStatus = (items: readonly TaskListItem[]) =>
  TASK_STATUSES.map((status) => ({ status, tasks: items.filter((t) => t.status === status) }));
export type TaskBoardColumn = ReturnType<typeof groupTasksByStatus>[number];

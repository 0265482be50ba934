/*
 * Turns the stored filter of a task board into typed criteria and back again. Reading replaces
 * missing or unusable values with empty ones, and writing turns those into undefined.
 */
import { isOneOf, isText } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { normalizeTaskPriority, TASK_STATUSES } from '@shared/tasks/vocabulary';
import { textList } from './task-models';

/**
 * The order of the arguments is their precedence: the first text wins, and without one the result
 * is empty.
 */
export const textOf = (...candidates: unknown[]): string => candidates.find(isText) ?? '';

/** An empty text or list doesn't filter. */
export function parseTaskFilterCriteria(stored: unknown) {
  // Unknown statuses are dropped without an error, and only a literal true turns on the overdue
  // filter, so a stored "true" or 1 leaves it off.
  const criteria = jsonRecord(stored);
  return {
    search: textOf(criteria.search),
    priority: textOf(normalizeTaskPriority(criteria.priority)),
    epicId: textOf(criteria.epic_id),
    assigneeId: textOf(criteria.assignee_id),
    statuses: textList(criteria.status).filter((status) => isOneOf(TASK_STATUSES, status)),
    overdue: criteria.overdue === true,
  };
}
export type TaskBoardFilterCriteria = ReturnType<typeof parseTaskFilterCriteria>;

/** Keeps the stored keys that this version doesn't know. */
export const toStoredCriteria = (criteria: TaskBoardFilterCriteria, stored: unknown) => ({
  ...jsonRecord(stored),
  search: criteria.search || undefined,
  priority: criteria.priority || undefined,
  epic_id: criteria.epicId || undefined,
  assignee_id: criteria.assigneeId || undefined,
  status: criteria.statuses.length > 0 ? criteria.statuses : undefined,
  overdue: criteria.overdue || undefined,
});

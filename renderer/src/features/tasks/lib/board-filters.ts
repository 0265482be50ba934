import { isOneOf, isRecord, isText } from '@shared/core/guards';
import { normalizeTaskPriority, TASK_STATUSES } from '@shared/tasks/vocabulary';
import { textList } from './task-models';

/** Older rows hold their JSON columns as text. */
export function asJsonObject(value: unknown): Readonly<Record<string, unknown>> {
  try {
    const parsed: unknown = isText(value) ? JSON.parse(value) : value;
    return isRecord(parsed) ? parsed : {};
  } catch {
    return {};
  }
}

export const textOf = (...candidates: unknown[]): string => candidates.find(isText) ?? '';

/** An empty text or list doesn't filter. */
export function parseTaskFilterCriteria(stored: unknown) {
  const criteria = asJsonObject(stored);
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

export const NO_CRITERIA = parseTaskFilterCriteria(null);

/** Keeps the stored keys that this version doesn't know. */
export const toStoredCriteria = (criteria: TaskBoardFilterCriteria, stored: unknown) => ({
  ...asJsonObject(stored),
  search: criteria.search || undefined,
  priority: criteria.priority || undefined,
  epic_id: criteria.epicId || undefined,
  assignee_id: criteria.assigneeId || undefined,
  status: criteria.statuses.length > 0 ? criteria.statuses : undefined,
  overdue: criteria.overdue || undefined,
});

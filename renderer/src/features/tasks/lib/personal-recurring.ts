/*
 * Tells whether a generator is the user's own personal recurring task, and gives a key by which a
 * change to its rule can be noticed. Both work on the list item and not on the stored row, so they
 * see values that toTaskGeneratorListItem has already completed. Two small checks for a reminder's
 * day and time zone stand beside them.
 */
import { canonicalJson } from '@shared/core/canonical-json';
import { isDayKey } from '@shared/days/civil-day';
import { isUsableTimezone } from '@shared/days/client-day';
import type { TaskGeneratorListItem } from './generator-model';

/** The only kind of generator that a trainer may change. */
export const isOwnPersonalRecurringTask = (
  item: TaskGeneratorListItem,
  userId: string | undefined,
  companyId: string | undefined,
): boolean =>
  Boolean(userId && companyId) &&
  item.creatorId === userId &&
  item.companyId === companyId &&
  item.taskScope === 'personal' &&
  item.scheduleType === 'recurring' &&
  item.assignmentType === 'specific_users' &&
  item.assigneeUserIds.length === 1 &&
  item.assigneeUserIds[0] === userId &&
  (!item.generatePerClient || item.scheduleConfig.client_scope === 'assigned');

/** Changes when an author edits the rule, but not when the server runs it. */
export function recurringTaskSourceKey(item: TaskGeneratorListItem | null | undefined): string {
  // With no item the key is the empty string, so callers can compare keys without a null check.
  if (!item) return '';
  // What a run changes, such as the next date or the number of tasks generated, must stay out of
  // here, or each run would look like an edit. A new setting that an author can change has to be
  // added.
  const authored = {
    name: item.name,
    description: item.description,
    schedule: item.scheduleConfig,
    template: item.taskTemplate,
    type: item.scheduleType,
    active: item.isActive,
    scope: item.taskScope,
    epicId: item.epicId,
    clientId: item.clientId,
    perClient: item.generatePerClient,
    assignment: [item.assignmentType, item.assigneeUserIds, item.assigneeRoles],
    companyId: item.companyId,
    creatorId: item.creatorId,
  };
  // Canonical, so that the same settings stored with their keys in another order give the same
  // key.
  return canonicalJson(authored) ?? '';
}

export const validReminderDay = (text: string): boolean => isDayKey(text);

export const validReminderZone = (value: unknown): string | null =>
  isUsableTimezone(value) ? value : null;

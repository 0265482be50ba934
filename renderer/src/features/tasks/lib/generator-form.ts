import { isOneOf } from '@shared/core/guards';
import type { TableRow } from '@shared/sdk/table-row';
import { normalizeTaskPriority, normalizeTaskScope } from '@shared/tasks/vocabulary';
import { asJsonObject, textOf } from './board-filters';
import { textList } from './task-models';
import { clampThreshold, getTriggerType } from './trigger-registry';

export type Generator = TableRow<'task_generators'>;

export const FREQUENCIES = ['daily', 'weekly', 'monthly'] as const;
export const ASSIGNMENT_TYPES = ['unassigned', 'specific_users', 'role'] as const;

const numberText = (value: unknown) => (typeof value === 'number' ? String(value) : '');

/** Also reads the older shapes: the cadence in `schedule_type`, `*_template` keys, JSON as text. */
export function toGeneratorForm(row: Partial<Generator>) {
  const schedule = asJsonObject(row.schedule_config);
  const template = asJsonObject(row.task_template);
  const rules = asJsonObject(row.assignment_rules);
  const trigger = asJsonObject(row.trigger_config);
  const frequency = textOf(schedule.frequency, row.schedule_type);
  const userIds = textList(rules.user_ids);
  const roles = textList(rules.role_types);
  const inferred = userIds.length > 0 ? 'specific_users' : roles.length > 0 ? 'role' : 'unassigned';
  const triggerType = textOf(trigger.trigger_type);
  const threshold = getTriggerType(triggerType)?.threshold;
  const days: unknown[] = Array.isArray(schedule.specific_days) ? schedule.specific_days : [1];
  return {
    name: textOf(row.name),
    description: textOf(row.description),
    type: row.schedule_type === 'triggered' ? 'triggered' : 'recurring',
    isActive: row.is_active ?? false,
    scope: textOf(normalizeTaskScope(row.task_scope)),
    epicId: textOf(row.epic_id),
    frequency: textOf(isOneOf([...FREQUENCIES, 'custom'], frequency) ? frequency : 'weekly'),
    time: textOf(schedule.time_of_day),
    days: days.filter(Number.isInteger).map(Number),
    interval: numberText(schedule.interval),
    anchor: textOf(schedule.anchor_date),
    target: row.generate_per_client
      ? schedule.client_scope === 'assigned'
        ? 'assigned'
        : 'all_clients'
      : row.client_id
        ? 'single_client'
        : 'none',
    clientId: textOf(row.client_id),
    title: textOf(template.title, template.title_template),
    taskDescription: textOf(template.description, template.description_template),
    priority: textOf(
      normalizeTaskPriority(template.priority ?? template.default_priority),
      'medium',
    ),
    dueOffset: numberText(template.due_date_offset_days),
    notifies:
      typeof template.notification_on_generation === 'boolean'
        ? template.notification_on_generation
        : undefined,
    assignment: textOf(
      isOneOf(ASSIGNMENT_TYPES, rules.assignment_type) ? rules.assignment_type : inferred,
    ),
    userIds,
    roles,
    triggerType,
    threshold: numberText(
      threshold && (asJsonObject(trigger.thresholds)[threshold.name] ?? threshold.initial),
    ),
    cooldown: numberText(trigger.cooldown_minutes),
  };
}
export type GeneratorForm = ReturnType<typeof toGeneratorForm>;

/** A key given as null is removed. */
const overlay = (stored: unknown, given: object) =>
  Object.fromEntries(
    Object.entries({ ...asJsonObject(stored), ...given }).filter(
      ([key, value]) => value !== null || !(key in given),
    ),
  );

function triggerConfig(form: GeneratorForm, stored: unknown) {
  const before = asJsonObject(stored);
  const kept = before.trigger_type === form.triggerType ? before : {};
  const field = getTriggerType(form.triggerType)?.threshold;
  return {
    ...kept,
    trigger_type: form.triggerType,
    thresholds: overlay(
      kept.thresholds,
      field ? { [field.name]: clampThreshold(field, Number(form.threshold)) } : {},
    ),
    cooldown_minutes: Number(form.cooldown),
  };
}

/** The row as the server's worker reads it. Keys that other writers stored survive. */
export function buildGeneratorWritePayload(form: GeneratorForm, stored: Partial<Generator>) {
  const recurs = form.type === 'recurring';
  const schedule = {
    frequency: form.frequency,
    time_of_day: form.time || '00:00',
    specific_days: form.frequency === 'daily' ? [] : form.days,
    interval: form.interval ? Number(form.interval) : null,
    anchor_date: form.anchor || null,
    client_scope: form.target === 'assigned' ? 'assigned' : null,
  };
  return {
    name: form.name.trim(),
    description: form.description,
    schedule_type: form.type,
    is_active: form.isActive,
    task_scope: form.scope,
    epic_id: form.epicId || null,
    schedule_config: overlay(stored.schedule_config, recurs ? schedule : {}),
    task_template: {
      ...asJsonObject(stored.task_template),
      title: form.title || form.name.trim(),
      description: form.taskDescription,
      priority: form.priority || 'medium',
      due_date_offset_days: form.dueOffset ? Number(form.dueOffset) : null,
      ...(form.notifies !== undefined && { notification_on_generation: form.notifies }),
    },
    assignment_rules: {
      assignment_type: form.assignment,
      ...(form.assignment === 'specific_users' && { user_ids: form.userIds }),
      ...(form.assignment === 'role' && { role_types: form.roles }),
    },
    generate_per_client: recurs && (form.target === 'all_clients' || form.target === 'assigned'),
    client_id: recurs && form.target === 'single_client' ? form.clientId : null,
    trigger_config: recurs ? null : triggerConfig(form, stored.trigger_config),
  };
}

/** The only kind of generator that a trainer may change. */
export function isOwnPersonalRecurringTask(
  row: Generator,
  userId: string | undefined,
  companyId: string | undefined,
): boolean {
  const { scope, type, assignment, userIds, target } = toGeneratorForm(row);
  return (
    Boolean(userId && companyId) &&
    row.creator_id === userId &&
    row.company_id === companyId &&
    scope === 'personal' &&
    type === 'recurring' &&
    assignment === 'specific_users' &&
    userIds.join() === userId &&
    target !== 'all_clients'
  );
}

/** Changes when an author edits the rule, but not when the server runs it. */
export const recurringTaskSourceKey = (row: Generator): string =>
  JSON.stringify(toGeneratorForm(row));

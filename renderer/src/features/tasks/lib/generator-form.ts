/*
 * Describes the form of a task generator: its fields and defaults, the rules between fields, and
 * the values with which an edit begins. Single fields are checked by the object schema, and the
 * refinements on top of it compare fields with each other and attach each error to the field at
 * fault. In the other direction, toGeneratorFormData takes a list item from the generator model
 * and puts its loosely typed settings into the types that the form expects.
 */
import { isFiniteNumber, isText } from '@shared/core/guards';
import { normalizeTaskPriority, TASK_SCOPES } from '@shared/tasks/vocabulary';
import { z } from 'zod';
import {
  ASSIGNMENT_TYPES,
  GENERATOR_TARGET_MODES,
  SCHEDULE_FREQUENCIES,
  SCHEDULE_TYPES,
  type TaskGeneratorListItem,
} from './generator-model';
import { validReminderDay } from './personal-recurring';
import { message, nameField } from './task-forms';
import { getTriggerType } from './trigger-registry';

/**
 * A fraction, a number too low and a number too high all give the same message, which names both
 * limits.
 */
function whole(min: number, max: number) {
  const outOfRange = message('taskGenerators.outOfRange', { min, max });
  return z.int(outOfRange).min(min, outOfRange).max(max, outOfRange);
}

/**
 * Fields with a default may be missing from the input but are present in the parsed form; optional
 * ones can stay undefined. Days may run to 31 here because weeks and months share the field, and
 * hasValidDays narrows them for weeks.
 */
const fields = z.object({
  name: nameField,
  description: z.string().default(''),
  title_template: z.string().default(''),
  description_template: z.string().default(''),
  schedule_type: z.enum(SCHEDULE_TYPES).default('recurring'),
  schedule_frequency: z.enum(SCHEDULE_FREQUENCIES).default('weekly'),
  schedule_time: z
    .string()
    .regex(/^([01]\d|2[0-3]):[0-5]\d$/, message('taskGenerators.invalidTime'))
    .optional(),
  schedule_days: z.array(whole(1, 31)).optional(),
  schedule_interval: whole(1, 52).optional(),
  schedule_anchor_date: z
    .string()
    .refine(validReminderDay, message('tasks.form.invalidDay'))
    .optional(),
  client_scope: z.literal('assigned').optional(),
  due_date_offset_days: whole(0, 365).nullish(),
  notification_on_generation: z.boolean().optional(),
  is_active: z.boolean().default(true),
  epic_id: z.string().optional(),
  task_scope: z.enum(TASK_SCOPES).default('personal'),
  default_priority: z.string().optional(),
  trigger_type: z.string().optional(),
  trigger_thresholds: z.record(z.string(), z.number()).optional(),
  trigger_cooldown_minutes: z
    .number()
    .min(0, message('refusal.tooLow', { limit: 0 }))
    .optional(),
  target_mode: z.enum(GENERATOR_TARGET_MODES).default('none'),
  client_id: z.string().optional(),
  assignment_type: z.enum(ASSIGNMENT_TYPES).default('unassigned'),
  assignee_user_ids: z.array(z.string()).default([]),
  assignee_roles: z.array(z.string()).default([]),
});
/**
 * The type after parsing, so fields with a default are not optional in it.
 */
export type TaskGeneratorFormData = z.output<typeof fields>;

const recurs = (form: TaskGeneratorFormData) => form.schedule_type === 'recurring';

/**
 * Missing days count as [1]. For a weekly schedule [1, 7] passes and [1, 8] fails, a monthly one
 * needs at least one day, and other frequencies pass without.
 */
function hasValidDays({ schedule_frequency, schedule_days = [1] }: TaskGeneratorFormData) {
  // The length test is needed, because Math.max of no days is -Infinity, which would pass as at
  // most 7.
  if (schedule_frequency === 'weekly')
    return schedule_days.length > 0 && Math.max(...schedule_days) <= 7;
  return schedule_frequency !== 'monthly' || schedule_days.length > 0;
}

/**
 * The path puts the message at the field where the user has to choose.
 */
const missingChoice = (field: keyof TaskGeneratorFormData) => ({
  path: [field],
  ...message('taskGenerators.choose'),
});

/**
 * A triggered generator skips the rules on frequency, days and client, but must name its trigger.
 * The two rules on assignees hold for both schedule types. A "custom" frequency passes the enum,
 * so that it can be loaded, and is refused here.
 */
export const taskGeneratorFormSchema = fields
  .refine((form) => !recurs(form) || form.schedule_frequency !== 'custom', {
    path: ['schedule_frequency'],
    ...message('taskGenerators.unsupported'),
  })
  .refine((form) => !recurs(form) || hasValidDays(form), {
    path: ['schedule_days'],
    ...message('taskGenerators.noDay'),
  })
  .refine((form) => recurs(form) || form.trigger_type, missingChoice('trigger_type'))
  .refine(
    (form) => !recurs(form) || form.target_mode !== 'single_client' || form.client_id,
    missingChoice('client_id'),
  )
  .refine(
    (form) => form.assignment_type !== 'specific_users' || form.assignee_user_ids.length > 0,
    missingChoice('assignment_type'),
  )
  .refine(
    (form) => form.assignment_type !== 'role' || form.assignee_roles.length > 0,
    missingChoice('assignment_type'),
  );

/** Where a schedule begins that nobody has set yet. */
export const FIRST_TIME = '08:00';

const numberOrNone = (value: unknown) => (isFiniteNumber(value) ? value : undefined);

/**
 * Starts from the defaults of the trigger type, so stored names that it doesn't define are left
 * out. With a default of 3 for `days`, a stored 5 gives 5, and a stored text gives 3. An unknown
 * trigger type gives an empty record.
 */
function thresholdsOf({ triggerType, triggerThresholds }: TaskGeneratorListItem) {
  const defaults = Object.entries(getTriggerType(triggerType)?.defaultThreshold ?? {});
  return Object.fromEntries(
    defaults.map(([name, initial]) => [name, numberOrNone(triggerThresholds[name]) ?? initial]),
  );
}

/** Where an edit starts: saved unchanged, it writes back what was read. */
export function toGeneratorFormData(item: TaskGeneratorListItem): TaskGeneratorFormData {
  // These settings come from free-form JSON, so each is checked before use, and one of the wrong
  // type becomes undefined.
  const { interval, anchor_date, client_scope } = item.scheduleConfig;
  // For the offset, null and undefined are different answers: a stored null stays null, and only a
  // missing or unusable value becomes undefined.
  const { due_date_offset_days: offset, notification_on_generation: notifies } = item.taskTemplate;
  // A missing time is filled with FIRST_TIME only for a triggered generator, whose schedule nobody
  // has set. A recurring one keeps undefined, so the gap isn't hidden by an invented time. Empty
  // days become [1], the same day that hasValidDays assumes.
  return {
    name: item.name,
    description: item.description,
    // A title that is the name follows the name.
    title_template: item.titleTemplate === item.name ? '' : item.titleTemplate,
    description_template: item.descriptionTemplate,
    schedule_type: item.scheduleType,
    schedule_frequency: item.scheduleFrequency,
    schedule_time:
      item.scheduleTimeOfDay || (item.scheduleType === 'triggered' ? FIRST_TIME : undefined),
    schedule_days: item.scheduleDays.length > 0 ? item.scheduleDays : [1],
    schedule_interval: numberOrNone(interval),
    schedule_anchor_date: (isText(anchor_date) && anchor_date) || undefined,
    client_scope: client_scope === 'assigned' ? client_scope : undefined,
    due_date_offset_days: offset === null ? null : numberOrNone(offset),
    notification_on_generation: typeof notifies === 'boolean' ? notifies : undefined,
    is_active: item.isActive,
    epic_id: item.epicId ?? undefined,
    task_scope: item.taskScope,
    default_priority: normalizeTaskPriority(item.defaultPriority) ?? 'medium',
    trigger_type: item.triggerType ?? undefined,
    trigger_thresholds: thresholdsOf(item),
    trigger_cooldown_minutes: item.triggerCooldownMinutes ?? undefined,
    target_mode: item.targetMode,
    client_id: item.clientId ?? undefined,
    assignment_type: item.assignmentType,
    assignee_user_ids: item.assigneeUserIds,
    assignee_roles: item.assigneeRoles,
  };
}

/*
 * Turns stored generator rows into list items with settled types, and holds the vocabularies that
 * the form schema shares. The JSON columns are parsed first, then each value is taken from its
 * present key or an older one, and whatever can't be used gets a fallback. Reading doesn't throw
 * for an odd value in these columns; it settles for a default such as "weekly" or "unassigned".
 * The parsed schedule and template also stay on the item, because the form reads further settings
 * from them.
 */
import { asArray, isFiniteNumber, isOneOf, isText } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import type { TableRow } from '@shared/sdk/table-row';
import { normalizeTaskScope } from '@shared/tasks/vocabulary';
import { textOf } from './board-filters';
import { textList } from './task-models';

export type GeneratorRow = TableRow<'task_generators'>;

export const SCHEDULE_TYPES = ['recurring', 'triggered'] as const;
/** `custom` can be read, but is never saved. */
export const SCHEDULE_FREQUENCIES = ['daily', 'weekly', 'monthly', 'custom'] as const;
export const GENERATOR_TARGET_MODES = ['none', 'single_client', 'all_clients'] as const;
type TaskGeneratorTargetMode = (typeof GENERATOR_TARGET_MODES)[number];
export const ASSIGNMENT_TYPES = ['unassigned', 'specific_users', 'role'] as const;
export type AssignmentType = (typeof ASSIGNMENT_TYPES)[number];

/**
 * Anything but "triggered" is recurring, and that includes an older row whose type is "daily".
 */
export const normalizeScheduleType = (value: unknown): (typeof SCHEDULE_TYPES)[number] =>
  value === 'triggered' ? 'triggered' : 'recurring';

/**
 * Frequencies outside the list become weekly.
 */
export const normalizeScheduleFrequency = (
  value: unknown,
): (typeof SCHEDULE_FREQUENCIES)[number] =>
  isOneOf(SCHEDULE_FREQUENCIES, value) ? value : 'weekly';

/** Rules that name no type get the one that their lists imply. */
export function parseAssignmentRules(value: unknown) {
  const rules = jsonRecord(value);
  const user_ids = textList(rules.user_ids);
  const role_types = textList(rules.role_types);
  // Users come before roles: rules with both a user and a role imply "specific_users".
  const implied =
    user_ids.length > 0 ? 'specific_users' : role_types.length > 0 ? 'role' : 'unassigned';
  // A known type that is stored wins over the lists, even if its own list is empty. "role" without
  // roles stays "role", and the form schema then asks for a choice.
  const assignment_type: AssignmentType = isOneOf(ASSIGNMENT_TYPES, rules.assignment_type)
    ? rules.assignment_type
    : implied;
  return { assignment_type, user_ids, role_types };
}

function targetModeOf(row: Partial<GeneratorRow>): TaskGeneratorTargetMode {
  // Tested first, so a row that is generated per client counts as "all_clients" even when it also
  // names one client.
  if (row.generate_per_client) return 'all_clients';
  return row.client_id ? 'single_client' : 'none';
}

/** For whom a recurring generator creates its task. */
export const generatorTarget = (mode: TaskGeneratorTargetMode, clientScope: unknown) =>
  mode === 'all_clients' && clientScope === 'assigned' ? clientScope : mode;

/** Also reads the older shapes: the cadence in `schedule_type`, `*_template` keys, JSON as text. */
export function toTaskGeneratorListItem(row: Partial<GeneratorRow>) {
  const schedule = jsonRecord(row.schedule_config);
  const template = jsonRecord(row.task_template);
  const trigger = jsonRecord(row.trigger_config);
  const rules = parseAssignmentRules(row.assignment_rules);
  // Not yet checked: entries that aren't whole numbers are filtered out below, so [3, 1.5, "2", 1]
  // ends as [1, 3].
  const days = asArray(schedule.specific_days);
  // An older row with the type "daily" and no frequency reads as recurring and daily, since the
  // type is the second candidate for the frequency. A "triggered" row without one falls back to
  // weekly. Missing columns get defaults too, which lets useCreateTaskGenerator map a row that
  // isn't stored yet. The priority is passed on as it was found, and toGeneratorFormData
  // normalizes it.
  return {
    id: row.id ?? '',
    name: row.name ?? '',
    companyId: row.company_id ?? null,
    description: row.description ?? '',
    scheduleType: normalizeScheduleType(row.schedule_type),
    scheduleFrequency: normalizeScheduleFrequency(textOf(schedule.frequency, row.schedule_type)),
    scheduleTimeOfDay: textOf(schedule.time_of_day),
    scheduleDays: days
      .filter(Number.isInteger)
      .map(Number)
      .sort((a, b) => a - b),
    isActive: row.is_active ?? false,
    epicId: row.epic_id ?? null,
    clientId: row.client_id ?? null,
    creatorId: row.creator_id ?? null,
    lastGeneratedAt: row.last_generated_at ?? null,
    nextGenerationAt: row.next_generation_at ?? null,
    totalGenerated: row.total_tasks_generated ?? 0,
    triggerType: isText(trigger.trigger_type) ? trigger.trigger_type : null,
    triggerThresholds: jsonRecord(trigger.thresholds),
    triggerCooldownMinutes: isFiniteNumber(trigger.cooldown_minutes)
      ? trigger.cooldown_minutes
      : null,
    taskScope: normalizeTaskScope(row.task_scope),
    titleTemplate: textOf(template.title, template.title_template),
    descriptionTemplate: textOf(template.description, template.description_template),
    defaultPriority: [template.priority, template.default_priority].find(isText) ?? null,
    scheduleConfig: schedule,
    taskTemplate: template,
    generatePerClient: row.generate_per_client ?? false,
    targetMode: targetModeOf(row),
    assignmentType: rules.assignment_type,
    assigneeUserIds: rules.user_ids,
    assigneeRoles: rules.role_types,
  };
}
/**
 * Derived from the mapper, so a property added there reaches the users of this type without a
 * second declaration.
 */
export type TaskGeneratorListItem = ReturnType<typeof toTaskGeneratorListItem>;

/** The row as the server's worker reads it. Nothing checks the JSON columns on the way there. */
import { isSameJson } from '@shared/core/canonical-json';
import { jsonRecord } from '@shared/core/json-column';
import { mergeDocuments } from '@shared/sdk/merge-documents';
import { normalizeTaskPriority } from '@shared/tasks/vocabulary';
import { changedFields } from '@/lib/changed-fields';
import {
  type TaskGeneratorFormData,
  taskGeneratorFormSchema,
  toGeneratorFormData,
} from './generator-form';
import { type GeneratorRow, toTaskGeneratorListItem } from './generator-model';
import { clampThreshold, getTriggerType } from './trigger-registry';

const buildAssignmentRules = (form: TaskGeneratorFormData) => ({
  assignment_type: form.assignment_type,
  ...(form.assignment_type === 'specific_users' && { user_ids: form.assignee_user_ids }),
  ...(form.assignment_type === 'role' && { role_types: form.assignee_roles }),
});

const buildGeneratorTaskTemplate = (form: TaskGeneratorFormData) => ({
  title: form.title_template || form.name,
  description: form.description_template,
  priority: normalizeTaskPriority(form.default_priority) ?? 'medium',
  ...(form.due_date_offset_days !== undefined && {
    due_date_offset_days: form.due_date_offset_days,
  }),
  ...(form.notification_on_generation !== undefined && {
    notification_on_generation: form.notification_on_generation,
  }),
});

/** What is not set is undefined, so that an edit also removes it from what is stored. */
const buildSchedule = (form: TaskGeneratorFormData) => ({
  frequency: form.schedule_frequency,
  time_of_day: form.schedule_time ?? '00:00',
  specific_days: form.schedule_frequency === 'daily' ? [] : (form.schedule_days ?? [1]),
  interval: form.schedule_interval,
  anchor_date: form.schedule_anchor_date || undefined,
  client_scope: form.client_scope,
});

function buildTrigger(form: TaskGeneratorFormData) {
  if (!form.trigger_type) return null;
  const thresholds = { ...form.trigger_thresholds };
  for (const field of getTriggerType(form.trigger_type)?.thresholdFields ?? [])
    thresholds[field.name] = clampThreshold(field, thresholds[field.name] ?? Number.NaN);
  return {
    trigger_type: form.trigger_type,
    thresholds,
    cooldown_minutes: form.trigger_cooldown_minutes ?? 0,
  };
}

export function buildGeneratorWritePayload(form: TaskGeneratorFormData) {
  const recurs = form.schedule_type === 'recurring';
  return {
    name: form.name,
    description: form.description,
    schedule_type: form.schedule_type,
    is_active: form.is_active,
    task_scope: form.task_scope,
    epic_id: form.epic_id || null,
    schedule_config: recurs ? buildSchedule(form) : {},
    task_template: buildGeneratorTaskTemplate(form),
    assignment_rules: buildAssignmentRules(form),
    generate_per_client: recurs && form.target_mode === 'all_clients',
    client_id: (recurs && form.target_mode === 'single_client' && form.client_id) || null,
    trigger_config: recurs ? null : buildTrigger(form),
  };
}

const overlay = (stored: unknown, given: object) => ({ ...jsonRecord(stored), ...given });

function overlayTrigger(stored: unknown, given: NonNullable<ReturnType<typeof buildTrigger>>) {
  const before = jsonRecord(stored);
  if (before.trigger_type !== given.trigger_type) return given;
  return { ...before, ...given, thresholds: overlay(before.thresholds, given.thresholds) };
}

type Form = Partial<TaskGeneratorFormData>;

const WORDS = ['name', 'description', 'title_template', 'description_template'] as const;

/** Only a hidden form has not asked before. */
const isReworded = (own: Form, before: Form, stored: Form): boolean =>
  WORDS.some((name) => new Set([own[name], before[name], stored[name]]).size === 3);

/** The first says what the others mean. */
const MEANT_TOGETHER = [
  ['schedule_frequency', 'schedule_days', 'schedule_interval'],
  ['trigger_type', 'trigger_thresholds'],
  ['target_mode', 'client_id', 'client_scope'],
  ['assignment_type', 'assignee_user_ids', 'assignee_roles'],
] as const;

/** Whether one author's days or assignees would get, or lose, their meaning by another's choice. */
const isMixed = (own: Form, before: Form, stored: Form): boolean =>
  MEANT_TOGETHER.some((names) => {
    const isSame = (a: Form, b: Form) => names.every((name) => isSameJson(a[name], b[name]));
    const isMeantAlike = isSameJson(own[names[0]], stored[names[0]]);
    return !isMeantAlike && !isSame(own, before) && !isSame(stored, before);
  });

/**
 * The columns that an edit writes. What its author left alone stays as it is stored now, since a
 * colleague may have paused the generator meanwhile; so do the JSON keys that another device or a
 * newer version stored. Null when the edit of what was stored `before` no longer fits the rest.
 */
export function editGenerator(
  stored: Partial<GeneratorRow>,
  changes: Form,
  before?: Form,
): Partial<GeneratorRow> | null {
  const current = toGeneratorFormData(toTaskGeneratorListItem(stored));
  const own = { ...(before ?? current), ...changes };
  if (before && (isMixed(own, before, current) || isReworded(own, before, current))) return null;
  const { data: form } = taskGeneratorFormSchema.safeParse(
    mergeDocuments(own, before ?? current, current, 'own'),
  );
  if (!form) return null;
  const row = buildGeneratorWritePayload(form);
  const { schedule_config, task_template, trigger_config } = row;
  const edited: Partial<GeneratorRow> = {
    ...row,
    schedule_config: overlay(stored.schedule_config, schedule_config),
    task_template: overlay(stored.task_template, task_template),
    trigger_config: trigger_config && overlayTrigger(stored.trigger_config, trigger_config),
  };
  return changedFields(edited, stored);
}

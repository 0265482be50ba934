/** The row as the server's worker reads it. Nothing checks the JSON columns on the way there. */
import { jsonRecord } from '@shared/core/json-column';
import { normalizeTaskPriority } from '@shared/tasks/vocabulary';
import type { TaskGeneratorFormData } from './generator-form';
import type { GeneratorRow } from './generator-model';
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

const buildSchedule = (form: TaskGeneratorFormData) => ({
  frequency: form.schedule_frequency,
  time_of_day: form.schedule_time ?? '00:00',
  specific_days: form.schedule_frequency === 'daily' ? [] : (form.schedule_days ?? [1]),
  ...(form.schedule_interval && { interval: form.schedule_interval }),
  ...(form.schedule_anchor_date && { anchor_date: form.schedule_anchor_date }),
  ...(form.client_scope && { client_scope: form.client_scope }),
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

/** Names the optional schedule settings as null, so that the merge removes the cleared ones. */
export function buildGeneratorEdit(form: TaskGeneratorFormData): Partial<GeneratorRow> {
  const payload = buildGeneratorWritePayload(form);
  if (form.schedule_type === 'triggered') return payload;
  const cleared = { interval: null, anchor_date: null, client_scope: null };
  return { ...payload, schedule_config: { ...cleared, ...payload.schedule_config } };
}

const overlay = (stored: unknown, given: unknown) => ({
  ...jsonRecord(stored),
  ...jsonRecord(given),
});

const mergeSchedule = (stored: unknown, given: unknown) =>
  Object.fromEntries(
    Object.entries(overlay(stored, given)).filter(([key]) => jsonRecord(given)[key] !== null),
  );

function mergeTrigger(stored: unknown, given: unknown) {
  const [before, next] = [jsonRecord(stored), jsonRecord(given)];
  if (before.trigger_type !== next.trigger_type) return next;
  return { ...before, ...next, thresholds: overlay(before.thresholds, next.thresholds) };
}

/** Keeps the JSON keys that another device or a newer version stored. */
export function mergeGeneratorUpdate(
  stored: Partial<GeneratorRow>,
  changes: Partial<GeneratorRow>,
) {
  const patch = { ...changes };
  if (changes.schedule_config)
    patch.schedule_config = mergeSchedule(stored.schedule_config, changes.schedule_config);
  if (changes.task_template)
    patch.task_template = overlay(stored.task_template, changes.task_template);
  if (changes.trigger_config)
    patch.trigger_config = mergeTrigger(stored.trigger_config, changes.trigger_config);
  return patch;
}

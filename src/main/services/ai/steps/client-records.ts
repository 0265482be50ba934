import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import { textOrNull } from '@shared/core/guards';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { normalizeGoalCategory } from '@shared/goals/goal-category';
import { arrayLiteral } from '@shared/habits/vocabulary';
import { metricDefinition, metricIsSensorFed } from '@shared/metrics/catalogue';
import { localDayKey } from '@shared/metrics/day-keys';
import { metricDisplayFor } from '@shared/metrics/display';
import { canonicalMetricKey, isBooleanMetric } from '@shared/metrics/keys';
import { endedBefore } from '@shared/rrule/rule-days';
import { renewedTerm } from '@shared/surveys/schedule';
import { localAssignments } from '../execution/write-guards';
import { clientToday, phaseFields, validatePlanDates } from './plan-fields';
import type { StepBuilder } from './step-builder';

export function buildNote({ body, ...fields }: AiPayloads['note'], builder: StepBuilder) {
  const { target, ofContract } = builder;
  builder.add('client_notes', { ...(!target && ofContract), content: body, ...fields }, target);
}

export function buildTask(payload: AiPayloads['task'], builder: StepBuilder) {
  const { target, ctx } = builder;
  const defaults = !target && {
    client_id: ctx.clientId,
    company_id: ctx.identity.companyId,
    creator_id: ctx.identity.actorId,
    status: 'todo',
    priority: 'medium',
    task_scope: 'personal',
  };
  builder.add('tasks', { ...defaults, ...payload }, target);
}

export function buildGoal(
  { linked_metric_keys: keys, category, ...fields }: AiPayloads['goals'],
  builder: StepBuilder,
) {
  const { target, ctx, ofClient } = builder;
  validatePlanDates({ start_date: fields.entry_date, end_date: fields.deadline });
  const defaults = !target && {
    ...ofClient,
    contract_id: ctx.contractId,
    status: 'active',
    current_value: fields.start_value,
  };
  const values = {
    ...fields,
    category: normalizeGoalCategory(category) ?? category,
    linked_metric_keys: keys && (keys.length > 0 ? JSON.stringify(keys) : null),
  };
  builder.add('client_goals', { ...defaults, ...values }, target);
}

export function buildPhase(payload: AiPayloads['phase_change'], builder: StepBuilder) {
  const { target, ofContract } = builder;
  validatePlanDates(payload);
  const defaults = !target && { ...ofContract, is_template: false, intent: 'other' };
  builder.add('phases', { ...defaults, ...payload }, target);
}

const SCHEDULE_DETAIL = {
  daily: 'name',
  weekdays: 'weekdays',
  weekly_target: 'weekly_target_count',
  rrule: 'rrule_string',
} as const;

export async function buildHabits({ items }: AiPayloads['habits'], builder: StepBuilder) {
  const timezone = await builder.reads.timeZone();
  const today = await clientToday(builder);
  for (const item of items) {
    const { weekdays = [], scheduled_times = [], phase_ref: _, ...fields } = item;
    const values = {
      ...builder.ofContract,
      ...fields,
      weekdays: arrayLiteral(weekdays) ?? undefined,
      scheduled_times: arrayLiteral(scheduled_times) ?? undefined,
      timezone,
      is_active: true,
      ...(await phaseFields({ ...item, start_date: item.start_date ?? today }, builder)),
    };
    const detail = SCHEDULE_DETAIL[item.schedule_kind];
    requireAi(values[detail], 'invalid_input', `Dieser Rhythmus benötigt ${detail}.`);
    builder.add('habits', values);
  }
}

export async function buildProfileUpdate(
  { fields }: AiPayloads['profile_update'],
  builder: StepBuilder,
) {
  const { timezone } = fields;
  requireAi(
    timezone === undefined || resolveClientZone(timezone).timezone === timezone,
    'invalid_input',
    'Unbekannte Zeitzone.',
  );
  const [row] = await builder.allRows('profile', 'profiles');
  requireAi(row, 'not_found', 'Das Profil ist nicht verfügbar.');
  builder.add('profiles', fields, { table: 'profiles', row });
}

export async function buildMetricEntry(
  { metric_key, value, measured_at, notes }: AiPayloads['metric_entry'],
  builder: StepBuilder,
) {
  const wanted = canonicalMetricKey(metric_key);
  // In the spelling of the company's own list, which the entry form writes too.
  const listed = (await builder.reads.table('progress_metrics')).rows.find(
    ({ metric_key }) => canonicalMetricKey(String(metric_key)) === wanted,
  );
  const key = textOrNull(listed?.metric_key) ?? metricDefinition(wanted)?.key;
  requireAi(
    key && !metricIsSensorFed(key),
    'invalid_input',
    'Wähle eine Messgröße, die von Hand erfasst wird.',
  );
  // As in the entry form: one reading outside its scale or ahead of its time bends every chart.
  const { min = null, max = null } = metricDisplayFor(key)?.scale ?? {};
  requireAi(
    min === null || max === null || (value >= min && value <= max),
    'invalid_input',
    `Der Wert muss zwischen ${min} und ${max} liegen.`,
  );
  const { timezone } = resolveClientZone(await builder.reads.timeZone());
  requireAi(
    localDayKey(measured_at, timezone) <= todayInZone(timezone),
    'invalid_input',
    'Die Messung liegt in der Zukunft.',
  );
  const values = {
    ...builder.ofClient,
    // The name of a company's own metric and the goals linked to it are found by this id.
    metric_id: listed?.id,
    metric_key: key,
    ...(isBooleanMetric(key) ? { value_boolean: value !== 0 } : { value_number: value }),
    measured_at: new Date(measured_at).toISOString(),
    source_type: 'trainer',
    notes,
  };
  builder.add('metric_entries', values, undefined, key);
}

/** The client gets a copy, so that a later change of the template leaves the answers readable. */
export async function buildSurveyAssignment(
  { survey_ref, start_date }: AiPayloads['survey_assignment'],
  builder: StepBuilder,
) {
  const source = await builder.rowOf('surveys', survey_ref, 'Wähle einen Fragebogen.');
  const { contractId, identity } = builder.ctx;
  const copied = 'name description survey_type configuration scheduled_times specific_dates';
  const begins = start_date ?? (await clientToday(builder));
  const { timezone } = resolveClientZone(await builder.reads.timeZone());
  const term = source.client_contract_id ? renewedTerm(source, timezone, begins) : source;
  const rule = textOrNull(term.rrule_string);
  requireAi(
    !endedBefore(rule, begins),
    'invalid_input',
    'Die Wiederholung dieses Fragebogens endet vor seinem Beginn.',
  );
  builder.add('surveys', {
    ...Object.fromEntries(copied.split(' ').map((column) => [column, source[column] ?? undefined])),
    company_id: identity.companyId,
    client_contract_id: contractId,
    is_active: true,
    rrule_string: rule ?? undefined,
    start_date: start_date ?? term.start_date ?? undefined,
  });
}

export async function buildKnowledgeAssignment(
  { course_ref }: AiPayloads['knowledge_assignment'],
  builder: StepBuilder,
) {
  const table = 'kb_assignments';
  const course = await builder.rowOf('kb_courses', course_ref, 'Wähle einen Kurs.');
  const { clientId, identity } = builder.ctx;
  const values = {
    course_id: course.id,
    assigned_to: clientId,
    assigned_by: identity.actorId,
    company_id: identity.companyId,
  };
  const { rows } = await builder.reads.table(table, true);
  const earlier = rows.filter((row) => row.course_id === course.id && row.assigned_to === clientId);
  requireAi(
    earlier.every((row) => row.deleted_at),
    'invalid_input',
    'Dieser Kurs ist bereits zugewiesen.',
  );
  // The repository revives a withdrawn assignment that it still holds instead of adding a second.
  const row = earlier.find(({ id }) => localAssignments(values).some((local) => local.id === id));
  const revived = row && { deleted_at: null };
  builder.add(table, { ...values, ...revived }, row && { table, row }, String(course.title));
}

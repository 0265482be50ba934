/*
 * Turns parsed payloads into steps for the records around a client's plans, from notes to course
 * assignments. Each exported builder checks its input, completes the values and hands them to
 * `builder.add`. Where an existing target is being changed, the defaults of a new record are left
 * out, so that they can't overwrite what is stored. Goals and readings share one lookup that ties
 * a metric key to the company's own list. Refusals come before the step is added.
 */
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi, requireInput } from '@shared/ai/ai-error';
import { textOrNull } from '@shared/core/guards';
import { laterDay } from '@shared/days/civil-day';
import { isUsableTimezone } from '@shared/days/client-day';
import { goalUnitMatchesMetric } from '@shared/goals/day-target';
import { normalizeGoalCategory } from '@shared/goals/goal-category';
import { followedKeys, isGoalConsentLocked, isRaceGoal } from '@shared/goals/progress';
import { arrayLiteral } from '@shared/habits/vocabulary';
import { HUMAN_SOURCE_TYPES } from '@shared/metrics/active-sources';
import { dailyAggFor, metricDefinition, metricIsSensorFed } from '@shared/metrics/catalogue';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { allKeysFor, canonicalMetricKey, isBooleanMetric } from '@shared/metrics/keys';
import { measuredAtFor, typedValueBounds, typedValueProblem } from '@shared/metrics/typed-entry';
import { joinFacts } from '@shared/text/join-facts';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { phaseFields, refuseEnded, storedChange, validatePlanDates } from './plan-fields';
import { pick, type StepBuilder } from './step-builder';

export function buildNote({ body, ...fields }: AiPayloads['note'], builder: StepBuilder) {
  const { target, ofClient } = builder;
  // A change may leave the text out, for instance when it only pins the note. For a new note an
  // empty text counts as missing too.
  requireInput(target || body, 'Der Text der Notiz fehlt.');
  // Spreading `false` adds nothing, so a change doesn't carry the values of `ofClient` and leaves
  // them as stored.
  const values = { ...(!target && ofClient), content: body, ...fields };
  // Which one is pinned, its card has to say.
  const label = textOrNull(target?.row.content)?.slice(0, 200);
  // The label below may quote the old text though the change itself doesn't contain it, so the
  // step is made to rest on that column as well.
  if (target) builder.restOn(target, 'content');
  // A new body already shows in the values; without one, the first 200 characters of the old text
  // serve as the label.
  builder.add('client_notes', values, target, body ? undefined : label);
}

export function buildTask(payload: AiPayloads['task'], builder: StepBuilder) {
  const { target, ctx } = builder;
  // The due date takes the part of the end date. On a change it is checked against the stored
  // start; a new task has none here.
  validatePlanDates({ start_date: target?.row.start_date, end_date: payload.due_date });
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

/** One of the company's own list, as on the screens, which show no other. */
async function metricOf(metric_key: string, { reads }: StepBuilder) {
  // Both sides are made canonical, so an alias in the payload finds the metric whichever alias the
  // company's row uses. The caller gets the row's own key, not the canonical one.
  const wanted = canonicalMetricKey(metric_key);
  const { rows } = await reads.table('progress_metrics');
  const listed = rows.find((row) => canonicalMetricKey(String(row.metric_key)) === wanted);
  requireInput(listed, `${metric_key} ist keine Messgröße des Unternehmens.`);
  const { id, metric_key: key, name } = listed;
  const known = metricDefinition(wanted);
  // The company's unit goes before that of the catalogue, and it may stay undefined if neither
  // names one.
  const unit = textOrNull(listed.unit) ?? known?.unit;
  const language = reads.deps.language();
  const { rows: translations } = await reads.table('progress_metric_translations');
  // Comparing only the beginning lets the language `de` match a regional code such as `de-DE`.
  const translated = translations.find(
    (row) => row.metric_id === id && String(row.language_code).startsWith(language),
  );
  // The first name that isn't empty is used: translation, company's name, catalogue's name and
  // finally the key.
  const names = [translated?.name, name, language === 'de' ? known?.nameDe : known?.nameEn, key];
  const label = joinFacts(names.map(textOrNull).find(Boolean), unit);
  return { id, key: String(key), unit, label };
}

export async function buildGoal(
  { linked_metric_keys: linked, category, start_value, ...fields }: AiPayloads['goals'],
  builder: StepBuilder,
) {
  const { target, ofClient } = builder;
  validatePlanDates({ start_date: fields.entry_date, end_date: fields.deadline });
  requireAi(
    !isRaceGoal({ ...target?.row }),
    'unsupported',
    'Ein Wettkampf hat Strecke und Zeit statt dieser Werte. Ändern kann ihn nur der Trainer selbst.',
  );
  // Stored numbers carry no unit of their own, so 80 kg would turn into 80 lb. A goal without a
  // stored unit passes, because the new unit is then compared with itself.
  requireInput(
    !target || fields.unit === (textOrNull(target.row.unit) ?? fields.unit),
    'Die bisherigen Werte des Ziels stehen in seiner Einheit. Lege für eine andere ein neues an.',
  );
  const metrics = [];
  for (const key of linked ?? []) metrics.push(await metricOf(key, builder));
  // Each linked metric has to fit. Without linked metrics `every` is true, so the goal may have
  // any unit.
  requireInput(
    metrics.every(({ unit }) => goalUnitMatchesMetric(fields.unit, unit)),
    `Die Einheit muss die der Messgröße sein: ${metrics.map(({ unit }) => unit).join(', ')}.`,
  );
  const defaults = !target && { ...ofClient, status: 'active' };
  // Links that the payload leaves out stay undefined below, while an empty list stores null and so
  // unlinks the goal.
  const keys = metrics.map(({ key }) => key);
  // Only the first key decides. If the answer differs from that for the metrics followed so far,
  // the reducer is set anew: `sum` over 1 day, or `latest` without a window. Otherwise the values
  // leave it out.
  const addsUp = ([key = '']: readonly string[]) => dailyAggFor(key) === 'sum';
  const followed = followedKeys({ ...target?.row });
  // A new goal gives NaN and a stored null gives 0. Both are falsy, so `begins` treats them alike.
  const [start, current] = [Number(target?.row.start_value), Number(target?.row.current_value)];
  // Compares with all aliases of the new key, so another spelling of the metric already followed
  // doesn't count as a different one.
  const isOther = keys[0] && !allKeysFor(keys[0]).includes(followed[0] ?? '');
  // The zero that nobody has measured, or the value of another metric, may lie past the target.
  const begins = start_value !== start && ((!start && !current) || isOther);
  // Stored start 0 and current 0 with a new start of 90: `begins` holds and the current value
  // becomes 90 too. Stored start 90 and current 85 with a new start of 92 on the same metric: only
  // the start moves, and the progress made is kept.
  const values = {
    ...fields,
    // The zero of a goal whose readings the client withholds is no start.
    ...(!isGoalConsentLocked(target?.row) && {
      start_value,
      ...(begins && { current_value: start_value }),
    }),
    category: normalizeGoalCategory(category) ?? category,
    linked_metric_keys: linked && (keys.length > 0 ? JSON.stringify(keys) : null),
    // As in the goal form: a day's total isn't reached by its last glass of water, nor a weight by a sum.
    ...(linked &&
      addsUp(keys) !== addsUp(followed) && {
        reducer: addsUp(keys) ? 'sum' : 'latest',
        reducer_window_days: addsUp(keys) ? 1 : null,
      }),
  };
  builder.add('client_goals', { ...defaults, ...values }, target);
}

export function buildPhase(payload: AiPayloads['phase_change'], builder: StepBuilder) {
  const { target, ofClient } = builder;
  validatePlanDates(payload);
  // Left out on a change, or a payload without `intent` would reset the phase to `other`.
  const defaults = !target && { ...ofClient, is_template: false, intent: 'other' };
  builder.add('phases', { ...defaults, ...payload }, target);
}

export async function buildHabits({ items }: AiPayloads['habits'], builder: StepBuilder) {
  const timezone = await builder.reads.timeZone();
  const { today } = await builder.clientDay();
  // `phase_ref` is taken out of `item` because it isn't stored as such; `phaseFields` turns it
  // into the values of the row.
  for (const { phase_ref, weekdays = [], scheduled_times = [], ...item } of items) {
    const { start_date = today, weekly_target_count: weekly_target, rrule_string: rrule } = item;
    // These property names are also the values stored as `schedule_kind`, so renaming one changes
    // the data. A `weekly_target_count` of 3 alone gives `['weekly_target']`; with no rhythm the
    // list is empty and the kind is `daily`.
    const rhythms = Object.entries({ weekdays: weekdays[0], weekly_target, rrule });
    const named = rhythms.flatMap(([kind, detail]) => (detail ? kind : []));
    requireInput(
      named.length < 2,
      'Nenne nur eines: weekdays, weekly_target_count oder rrule_string.',
    );
    // A start that is left out counts as the client's today and passes.
    requireInput(start_date >= today, 'Eine neue Gewohnheit beginnt ab heute.');
    refuseEnded(rrule, start_date);
    // Later spreads win: the values of `phaseFields` go over those of the item, and the time zone,
    // active flag and kind come last, so an item can't set them.
    builder.add('habits', {
      ...builder.ofContract,
      ...item,
      weekdays: arrayLiteral(weekdays) ?? undefined,
      scheduled_times: arrayLiteral(scheduled_times) ?? undefined,
      ...(await phaseFields({ ...item, phase_ref }, builder)),
      timezone,
      is_active: true,
      schedule_kind: named[0] ?? 'daily',
    });
  }
}

export async function buildProfileUpdate(
  { fields }: AiPayloads['profile_update'],
  builder: StepBuilder,
) {
  // UTC stands in for the check alone. `fields` goes on as it came, so a payload without a time
  // zone doesn't change the stored one.
  const { timezone = 'UTC' } = fields;
  requireInput(isUsableTimezone(timezone), 'Unbekannte Zeitzone.');
  // This action takes no target_ref, so the existing row is found here and passed as the target,
  // which makes the step a change of it.
  const [row] = await builder.allRows('profiles');
  requireAi(row, 'not_found', 'Das Profil ist nicht verfügbar.');
  builder.add('profiles', fields, { table: 'profiles', row });
}

export async function buildMetricEntry(
  { metric_key, value, measured_at, notes }: AiPayloads['metric_entry'],
  builder: StepBuilder,
) {
  const { id: metric_id, key, label } = await metricOf(metric_key, builder);
  // Covers all aliases of the key, since a device's readings may be stored under another one than
  // the company's.
  const ofDevices = {
    user_id: builder.ctx.clientId,
    metric_key: { in: allKeysFor(key) },
    source_type: { notIn: HUMAN_SOURCE_TYPES },
  };
  // Either is enough to refuse: the catalogue calls the metric sensor-fed, or this client has at
  // least one reading from a source that isn't human.
  requireInput(
    !metricIsSensorFed(key) && mirrorReader.count('metric_entries', { where: ofDevices }) === 0,
    'Wähle eine Messgröße, die von Hand erfasst wird.',
  );
  // As in the entry form: one reading outside its scale or ahead of its time bends every chart.
  const { min = 0, max } = { ...typedValueBounds(key) };
  // `typedValueProblem` alone decides; the bounds only word the message, with 0 as the lower one
  // if none is given.
  requireInput(
    typedValueProblem(key, String(value)) === null,
    max === undefined
      ? 'Der Wert darf nicht negativ sein.'
      : `Der Wert muss zwischen ${min} und ${max} liegen.`,
  );
  const { today, timeZone } = await builder.clientDay();
  // The day is reckoned for this metric in the client's time zone. Days are compared, so a time
  // later today passes. The stored time is then derived from this day instead of being copied from
  // the payload.
  const day = dayKeyFnFor(key, timeZone)(measured_at);
  requireInput(day <= today, 'Die Messung liegt in der Zukunft.');
  // A yes/no metric stores 0 as false and any other number as true in `value_boolean`; the rest
  // keep their number in `value_number`.
  const values = {
    ...builder.ofClient,
    // The name of a company's own metric and the goals linked to it are found by this id.
    metric_id,
    metric_key: key,
    ...(isBooleanMetric(key) ? { value_boolean: value !== 0 } : { value_number: value }),
    measured_at: measuredAtFor(day, key, timeZone),
    source_type: 'trainer',
    notes,
  };
  const stored = await storedChange(builder, 'metric_entries', values);
  // No target is passed, so a reading is added as a new record and never replaces an earlier one.
  // The label names the metric, of which the row holds only id and key.
  builder.add('metric_entries', stored, undefined, label);
}

/** The client gets a copy, so that a later change of the template leaves the answers readable. */
export async function buildSurveyAssignment(
  { survey_ref, start_date }: AiPayloads['survey_assignment'],
  builder: StepBuilder,
) {
  // What the client has already would be asked for twice.
  const source = await builder.rowOf('surveys', survey_ref, 'Wähle eine Fragebogenvorlage.');
  const { contractId, identity } = builder.ctx;
  const { today } = await builder.clientDay();
  requireInput(
    source.rrule_string || !start_date,
    'Nur ein wiederkehrender Fragebogen hat einen Beginn. Lass start_date weg.',
  );
  // A start that has passed counts as today for this check only: with a start five days ago, the
  // rule must still have days from today on. The row keeps the date it was given.
  refuseEnded(source.rrule_string, laterDay(start_date ?? today, today));
  // Only the named columns are copied, so the template's id and owner stay behind. A `start_date`
  // from the payload follows them and replaces the template's.
  builder.add('surveys', {
    ...pick(source, 'name description survey_type configuration'),
    ...pick(source, 'start_date rrule_string scheduled_times specific_dates'),
    ...(start_date && { start_date }),
    company_id: identity.companyId,
    client_contract_id: contractId,
    is_active: true,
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
  // Withdrawn assignments have to be among these rows, since the code below looks for one to
  // revive.
  const { rows } = await builder.reads.table(table, true);
  const earlier = rows.filter((row) => row.course_id === course.id && row.assigned_to === clientId);
  // True for an empty list, so a first assignment passes, while a single one that isn't withdrawn
  // is enough to refuse.
  requireInput(
    earlier.every((row) => row.deleted_at),
    'Dieser Kurs ist bereits zugewiesen.',
  );
  // The repository revives a withdrawn assignment instead of adding a second.
  const [row] = earlier;
  // With an earlier row the step changes that row: it clears `deleted_at` and sets the present
  // actor as `assigned_by`. Without one nothing is spread and the target is undefined, so a new
  // assignment is added.
  const revived = row && { deleted_at: null };
  builder.add(table, { ...values, ...revived }, row && { table, row }, String(course.title));
}

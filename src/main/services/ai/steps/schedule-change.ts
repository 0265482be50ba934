/*
 * Turns the request to change one day of a client's schedule into a single special step.
 * buildScheduleChange first refuses combinations that don't fit together, then looks up the
 * exception already stored for the day and feature, and has replacement work out the payload when
 * something else is to take the day's place. Nutrition is resolved as the day would turn out,
 * since its template and targets depend on the plan that applies. The stored exception also
 * supplies what the request leaves unsaid.
 */
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { exceptionsByDay } from '@shared/contracts/day-overrides';
import { isFiniteNumber, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { coversDay } from '@shared/days/day-term';
import { readDayTemplates } from '@shared/nutrition/day-template';
import { resolveNutritionDay } from '@shared/nutrition/nutrition-day';
import { storedPlanSpan } from '@shared/supplements/dose-slots';
import { joinFacts } from '@shared/text/join-facts';
import { isAssignedPlan, plannedWorkouts } from '@shared/training/planned-days';
import { withAdjustedTargets } from '@shared/training/workout-occurrence';
import { keyed } from '../digests';
import { requireDomain } from '../require-domain';
import { remark } from './remarks';
import { omit, type StepBuilder } from './step-builder';

type ScheduleChange = AiPayloads['schedule_change'];

const NO_REPLACEMENT = 'Wähle den Ersatz über item_ref.';
const NOT_RUNNING = 'Dieser Plan gibt an diesem Tag nichts vor.';
const HIDDEN = 'Der Klient sieht diesen Plan noch nicht. Er muss erst veröffentlicht werden.';

/**
 * Another plan begins afresh, and a day template with its own targets. Else what isn't said stays: 200 kcal
 * more don't bring back the usual plan.
 */
async function nutritionReplacement(change: ScheduleChange, builder: StepBuilder, stored: unknown) {
  const { item_ref, adjust, day_template_id, date } = change;
  const plan = item_ref && (await builder.ownRow('nutrition_plans', item_ref, NO_REPLACEMENT));
  const adjusted = Object.keys({ ...adjust });
  requireInput(plan || adjusted[0] || day_template_id, NO_REPLACEMENT);
  requireDomain(builder.ctx, 'nutrition_plans');
  const plans = (await builder.allRows('nutrition_plans')).map(keyed);
  // Resolves the day as if the payload were already its exception. It runs twice: with the kept
  // part alone to find the plan that applies, then with the whole payload to read the resulting
  // targets.
  const dayWith = (payload: UnknownRecord) =>
    resolveNutritionDay(plans, date, [{ override_date: date, mode: 'replace', payload }]);

  // A newly chosen plan drops the whole stored payload. Without one it stays, except that a new
  // template discards the stored adjust, so 200 kcal more from before aren't added to the
  // template's own targets.
  const kept: UnknownRecord = plan
    ? { nutrition_plan_id: plan.id }
    : omit(jsonRecord(stored), day_template_id ? ['adjust'] : []);
  const followed = dayWith(kept).plan;
  // When the resolver arrives at another plan or at none, the chosen one doesn't apply on that
  // date.
  requireInput(!plan || followed?.id === plan.id, NOT_RUNNING);
  const templates = readDayTemplates(followed?.data);
  // Searched in the plan that the day follows, whether it was chosen now or before, so a template
  // of any other plan is refused.
  const day_template = templates.find(({ id }) => id === day_template_id);
  const noTemplate = 'Diese Tagesvorlage gehört nicht zum Ernährungsplan.';
  requireInput(day_template || !day_template_id, noTemplate);
  const payload = {
    ...kept,
    ...(adjusted[0] && { adjust }),
    ...(day_template && { day_template }),
  };
  const targets: UnknownRecord = { ...dayWith(payload).targets };
  // By then the client may follow another plan, or the same with other targets.
  builder.restOn({ table: 'nutrition_plans', row: { id: followed?.id, ...targets } });
  // Checked on the resolved day: an adjusted name that has no number there is refused. With
  // nothing adjusted, the check passes.
  const hasTargets = adjusted.every((name) => isFiniteNumber(targets[name]));
  requireInput(hasTargets, 'Der Plan dieses Tages hat kein solches Ziel.');
  return payload;
}

async function replacement(change: ScheduleChange, builder: StepBuilder, stored: unknown) {
  // A missing item_ref, a library row and a row of another table all end in the same refusal.
  const item = (table: string) => builder.ownRow(table, change.item_ref, NO_REPLACEMENT);
  switch (change.feature) {
    case 'workout': {
      const { id, workout_plan_id } = await item('workouts');
      const plans = await builder.allRows('workout_plans');
      const plan = plans.find((row) => row.id === workout_plan_id);
      requireInput(plan && isAssignedPlan(plan, builder.ctx.clientId), HIDDEN);
      return { workout_id: id, workout_plan_id };
    }
    case 'nutrition':
      return nutritionReplacement(change, builder, stored);
    case 'supplement': {
      const { id, ...plan } = await item('supplement_plans');
      // The span is worked out with the changed day standing in for today, and must then cover
      // that day.
      const client = { ...(await builder.clientDay()), today: change.date };
      const span = storedPlanSpan({ ...plan, id: String(id) }, client);
      requireInput(coversDay(span, change.date), NOT_RUNNING);
      return { supplement_plan_id: id };
    }
    case 'survey':
      return { survey_id: (await item('surveys')).id };
  }
}

async function plannedOn(date: string, builder: StepBuilder): Promise<string[]> {
  const { timeZone } = await builder.clientDay();
  const plans = (await builder.allRows('workout_plans')).map(keyed);
  const workouts = (await builder.allRows('workouts')).map(keyed);
  const training = { plans, workouts, timeZone, clientId: builder.ctx.clientId };
  return plannedWorkouts(training, date, date).flatMap(({ workout }) => workout.name || []);
}

export async function buildScheduleChange(change: ScheduleChange, builder: StepBuilder) {
  const { date, scope, feature, action, note } = change;
  requireInput(scope === 'day' || feature === 'workout', 'training_day gilt nur für das Training.');
  requireInput(
    !(change.adjust || change.day_template_id) || (feature === 'nutrition' && action === 'replace'),
    'Anpassung und Tagesvorlage gelten nur beim Ersetzen der Ernährung.',
  );
  requireInput(
    action === 'replace' || !change.item_ref,
    'Nur replace nimmt item_ref. Alles andere gilt dem ganzen Tag.',
  );
  // An empty or null note is refused here. Null clears a stored note only along with another
  // action.
  requireInput(action !== 'note' || note, 'Die Notiz fehlt.');
  const row = exceptionsByDay(await builder.allRows('day_overrides'), feature).get(date);
  requireInput(row || action !== 'reset', 'Für diesen Tag gibt es keine Änderung.');
  if (row) builder.requireOwn('day_overrides', [row]);
  // As in its editor, a note leaves the day what it is, and what the day becomes leaves its note.
  const kept = action === 'reset' ? {} : { ...row };
  const replaced = action === 'replace' ? await replacement(change, builder, kept.payload) : null;
  const payload = action === 'note' ? kept.payload : withAdjustedTargets(replaced, kept.payload);
  // A note on a day that is already skipped is sent with the stored mode and the new text; without
  // a stored exception the action stays note. An undefined note keeps the stored one and null
  // clears it. On a reset kept is empty, so nothing stored is carried over.
  const values = {
    contract_id: builder.ctx.contractId,
    feature,
    date,
    action: (action === 'note' && kept.mode) || action,
    note: (note === undefined ? kept.note : note) ?? null,
    override_id: row?.id,
    override_payload: payload ?? null,
  };
  const before = row && { action: row.mode, note: row.note, override_payload: row.payload };
  const item = change.item_ref && (await builder.nameOf(await builder.resolve(change.item_ref)));
  // Only skipping or replacing a workout pushes aside what was planned, so just then are the
  // planned names gathered for the label.
  const isOff = feature === 'workout' && (action === 'skip' || action === 'replace');
  const planned = isOff ? await plannedOn(date, builder) : [];
  // It may be another by the approval: the trainer has agreed to what the day becomes.
  const notDue = planned[0] && remark(builder.reads.deps.language(), 'notDue', ...planned);
  builder.special('schedule_change', values, joinFacts(date, item, notDue), before);
}

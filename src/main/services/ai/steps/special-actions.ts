import { randomUUID } from 'node:crypto';
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import { compareText } from '@shared/core/compare-text';
import { asRecord, isFiniteNumber, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { dateOnly } from '@shared/days/civil-day';
import { readDayTemplates } from '@shared/nutrition/day-template';
import { resolveNutritionDay } from '@shared/nutrition/nutrition-day';
import { planCoversDay } from '@shared/nutrition/plan-terms';
import { joinFacts } from '@shared/text/join-facts';
import { parsePrescription } from '@shared/training/prescription';
import {
  forExercise,
  isOutdatedSuggestion,
  isPendingSuggestion,
  toProgressionHistoryView,
} from '@shared/training/progression-suggestion';
import { withAdjustedTargets } from '@shared/training/workout-occurrence';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { key } from '../digests';
import { rowsOf } from '../reads/read-session';
import { requireDomain } from '../require-domain';
import { openPhase } from './plan-fields';
import { pick, type StepBuilder } from './step-builder';
import { isTaken } from './supplement-plans';

type ScheduleChange = AiPayloads['schedule_change'];

const NO_REPLACEMENT = 'Wähle den Ersatz über item_ref.';
const NOT_RUNNING = 'Dieser Plan läuft an diesem Tag nicht.';

/** Another plan begins afresh. Else what isn't said stays: 200 kcal more don't bring back the usual plan. */
async function nutritionReplacement(change: ScheduleChange, builder: StepBuilder, stored: unknown) {
  const { item_ref, adjust, day_template_id, date } = change;
  const plan = item_ref && (await builder.ownRow('nutrition_plans', item_ref, NO_REPLACEMENT));
  const adjusted = Object.keys({ ...adjust });
  requireAi(plan || adjusted[0] || day_template_id, 'invalid_input', NO_REPLACEMENT);
  requireAi(!plan || planCoversDay(plan, date), 'invalid_input', NOT_RUNNING);
  requireDomain(builder.ctx, 'nutrition_plans');
  const rows = await builder.allRows('nutrition_plans');
  const plans = rows.map((row) => ({ ...row, id: key(row), data: row.data }));
  const dayWith = (payload: UnknownRecord) =>
    resolveNutritionDay(plans, date, [{ override_date: date, mode: 'replace', payload }]);

  const kept: UnknownRecord = plan ? { nutrition_plan_id: plan.id } : jsonRecord(stored);
  const templates = readDayTemplates(dayWith(kept).plan?.data);
  const day_template = templates.find(({ id }) => id === day_template_id);
  const noTemplate = 'Diese Tagesvorlage gehört nicht zum Ernährungsplan.';
  requireAi(day_template || !day_template_id, 'invalid_input', noTemplate);
  const payload = {
    ...kept,
    ...(adjust && { adjust: { ...asRecord(kept.adjust), ...adjust } }),
    ...(day_template && { day_template }),
  };
  const targets: UnknownRecord = { ...dayWith(payload).targets };
  const hasTargets = adjusted.every((name) => isFiniteNumber(targets[name]));
  requireAi(hasTargets, 'invalid_input', 'Der Plan dieses Tages hat kein solches Ziel.');
  return payload;
}

async function replacement(change: ScheduleChange, builder: StepBuilder, stored: unknown) {
  const item = (table: string) => builder.ownRow(table, change.item_ref, NO_REPLACEMENT);
  switch (change.feature) {
    case 'workout': {
      const { id, workout_plan_id } = await item('workouts');
      return { workout_id: id, workout_plan_id };
    }
    case 'nutrition':
      return nutritionReplacement(change, builder, stored);
    case 'supplement': {
      const plan = await item('supplement_plans');
      requireAi(await isTaken(plan, builder, change.date), 'invalid_input', NOT_RUNNING);
      return { supplement_plan_id: plan.id };
    }
    case 'survey':
      return { survey_id: (await item('surveys')).id };
  }
}

export async function buildScheduleChange(change: ScheduleChange, builder: StepBuilder) {
  const { date, scope, feature, action, note } = change;
  requireAi(
    scope === 'day' || feature === 'workout',
    'invalid_input',
    'training_day gilt nur für das Training.',
  );
  requireAi(
    !(change.adjust || change.day_template_id) || (feature === 'nutrition' && action === 'replace'),
    'invalid_input',
    'Anpassung und Tagesvorlage gelten nur beim Ersetzen der Ernährung.',
  );
  const isOfDay = action === 'replace' || !change.item_ref;
  requireAi(
    isOfDay,
    'invalid_input',
    'Nur replace nimmt item_ref. Alles andere gilt dem ganzen Tag.',
  );
  requireAi(action !== 'note' || note, 'invalid_input', 'Die Notiz fehlt.');
  const [row] = (await builder.allRows('day_overrides'))
    .filter((each) => each.feature === feature && dateOnly(each.override_date) === date)
    .sort((a, b) => compareText(textOrNull(b.updated_at), textOrNull(a.updated_at)));
  requireAi(row || action !== 'reset', 'invalid_input', 'Für diesen Tag gibt es keine Änderung.');
  // As in its editor, a note leaves the day what it is, and what the day becomes leaves its note.
  const kept = action === 'reset' ? {} : { ...row };
  const replaced = action === 'replace' ? await replacement(change, builder, kept.payload) : null;
  const payload = action === 'note' ? kept.payload : withAdjustedTargets(replaced, kept.payload);
  // What goes must show in the preview.
  const shown = (value: unknown, before: unknown) => value ?? (before ? null : undefined);
  const values = {
    contract_id: builder.ctx.contractId,
    feature,
    date,
    action: (action === 'note' && kept.mode) || action,
    note: shown(note === undefined ? kept.note : note, row?.note),
    override_id: row?.id ?? randomUUID(),
    override_payload: shown(payload, row?.payload),
  };
  const before = row && { action: row.mode, note: row.note, override_payload: row.payload };
  const item = replaced && change.item_ref && (await builder.resolve(change.item_ref)).row.name;
  builder.special('schedule_change', values, joinFacts(date, textOrNull(item)), before);
}

export async function buildMessage(
  { conversation_ref, body }: AiPayloads['message'],
  builder: StepBuilder,
) {
  const refusal = 'Wähle eine Unterhaltung mit dem Klienten.';
  const { id } = await builder.ownRow('chat_conversations', conversation_ref, refusal);
  builder.special('message', { conversation_id: id, content: body });
}

export async function buildVideoFeedback(
  { media_ref, ...comment }: AiPayloads['video_feedback'],
  builder: StepBuilder,
) {
  const { id } = await builder.ownRow('set_videos', media_ref, 'Wähle ein Video des Klienten.');
  builder.special('video_feedback', { media_id: id, ...comment });
}

export async function buildProgressionDecision(
  { progression_ref, decision }: AiPayloads['progression_decision'],
  builder: StepBuilder,
) {
  const refusal = 'Wähle einen Progressionsvorschlag.';
  const row = await builder.ownRow('progression_history', progression_ref, refusal);
  const stored = mirrorReader.get('progression_history', key(row));
  const entries = rowsOf(await builder.reads.dataset('workout_plans'), 'workout_exercises');
  const entry = entries.find(({ id }) => id === row.workout_exercise_id);
  // As in the entry's list: another exercise may have come in the place of the one that it was made for.
  const listed = stored ? [toProgressionHistoryView(stored)] : [];
  const [suggestion] = forExercise(listed, textOrNull(entry?.exercise_id));
  requireAi(
    entry &&
      suggestion &&
      isPendingSuggestion(suggestion) &&
      !isOutdatedSuggestion(suggestion, parsePrescription(entry.prescription).sets),
    'invalid_input',
    'Dazu gibt es in den Plänen dieses Vertrags nichts mehr zu entscheiden.',
  );
  builder.guard({ table: 'workout_exercises', row: entry });
  const changes = 'action old_weight new_weight old_reps new_reps old_sets new_sets';
  const values = { progression_id: row.id, decision, ...pick(row, changes) };
  builder.special('progression_decision', values, String(row.exercise_name ?? ''));
}

export async function buildHabitRollover(
  { from_phase_ref, to_phase_ref, habit_refs }: AiPayloads['habit_rollover'],
  builder: StepBuilder,
) {
  const from = await builder.ownRow('phases', from_phase_ref, 'Wähle eine Kundenphase.');
  const to = await openPhase(to_phase_ref, builder);
  const { today } = await builder.clientDay();
  requireAi(
    (dateOnly(from.end_date) ?? today) < today,
    'invalid_input',
    'Gewohnheiten gehen erst über, wenn ihre Phase zu Ende ist.',
  );
  const refusal = 'Wähle Gewohnheiten der bisherigen Phase.';
  const habits: UnknownRecord[] = [];
  for (const ref of habit_refs) habits.push(await builder.ownRow('habits', ref, refusal));
  requireAi(
    habits.every(({ phase_id, archived_at }) => phase_id === from.id && !archived_at),
    'invalid_input',
    refusal,
  );
  const ids = habits.map(({ id }) => id);
  const left = (await builder.allRows('habits')).filter(
    (row) => row.phase_id === from.id && !row.archived_at && !ids.includes(row.id),
  );
  // The names are there for the preview. The server archives every habit that isn't carried over.
  const values = {
    from_phase_id: from.id,
    to_phase_id: to.id,
    habit_ids: ids,
    habit_names: habits.map(({ name }) => name),
    archived_habits: left.map(({ name }) => name),
  };
  builder.special('habit_rollover', values, `${from.name} → ${to.name}`);
}

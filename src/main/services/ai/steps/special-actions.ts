/*
 * Builds the steps for actions that go through a service and not through a table's repository: a
 * message, feedback on a video, a decision on a suggested progression, and the move of habits to
 * another phase. References are resolved through the builder, which refuses library rows and rows
 * outside the contract. The last two also check that the action still fits the current rows. Each
 * function ends in one special step; nothing is carried out here.
 */
import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { parsePrescription } from '@shared/training/prescription';
import {
  forExercise,
  isOutdatedSuggestion,
  isPendingSuggestion,
  toProgressionHistoryView,
} from '@shared/training/progression-suggestion';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { key } from '../digests';
import { rowsOf } from '../reads/read-session';
import { openPhase } from './plan-fields';
import { pick, type StepBuilder } from './step-builder';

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
  // The suggestion itself comes from the mirror. Without a row there, listed stays empty, no
  // suggestion is found and the decision is refused.
  const stored = mirrorReader.get('progression_history', key(row));
  const entries = rowsOf(await builder.reads.dataset('workout_plans'), 'workout_exercises');
  const entry = entries.find(({ id }) => id === row.workout_exercise_id);
  // As in the entry's list: another exercise may have come in the place of the one that it was made for.
  const listed = stored ? [toProgressionHistoryView(stored)] : [];
  const [suggestion] = forExercise(listed, textOrNull(entry?.exercise_id));
  requireInput(
    entry &&
      suggestion &&
      isPendingSuggestion(suggestion) &&
      !isOutdatedSuggestion(suggestion, parsePrescription(entry.prescription).sets),
    'Dazu gibt es in den Plänen dieses Vertrags nichts mehr zu entscheiden.',
  );
  // Ties the proposal to the exercise and prescription just compared: if either changes, so does
  // the builder's basis.
  builder.restOn({ table: 'workout_exercises', row: entry }, 'exercise_id prescription');
  const changes = 'action old_weight new_weight old_reps new_reps old_sets new_sets';
  // pick leaves out null columns, so the step holds just the old and new values that the row has.
  const values = { progression_id: row.id, decision, ...pick(row, changes) };
  const label = await builder.nameOf({ table: 'workout_exercises', row: entry });
  builder.special('progression_decision', values, label);
}

export async function buildHabitRollover(
  { from_phase_ref, to_phase_ref, habit_refs }: AiPayloads['habit_rollover'],
  builder: StepBuilder,
) {
  const from = await builder.ownRow('phases', from_phase_ref, 'Wähle eine Kundenphase.');
  const to = await openPhase(to_phase_ref, builder);
  const { today } = await builder.clientDay();
  // A missing end date counts as today and is refused, like an end date of today itself. A phase
  // that ends on the 10th can hand over its habits from the 11th on.
  requireInput(
    (dateOnly(from.end_date) ?? today) < today,
    'Gewohnheiten gehen erst über, wenn ihre Phase zu Ende ist.',
  );
  const refusal = 'Wähle Gewohnheiten der bisherigen Phase.';
  const habits: UnknownRecord[] = [];
  for (const ref of habit_refs) habits.push(await builder.ownRow('habits', ref, refusal));
  // One habit that is archived or of another phase refuses the whole request.
  requireInput(
    habits.every(({ phase_id, archived_at }) => phase_id === from.id && !archived_at),
    refusal,
  );
  const ids = habits.map(({ id }) => id);
  // The phase's remaining active habits: with three active and two chosen, the third lands here
  // and is named under archived_habits.
  const left = (await builder.allRows('habits')).filter(
    (row) => row.phase_id === from.id && !row.archived_at && !ids.includes(row.id),
  );
  // These end without having been chosen, so a single one of another contract stops the proposal.
  builder.requireOwn('habits', left);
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

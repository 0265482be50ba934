/*
 * Carries out the steps that are more than a row written to a table. `executeSpecial` picks a
 * function by the step's `table`, which here holds the name of an action; that function parses the
 * loosely typed values, calls its service and translates the answer. `completed` means that the
 * service has finished, `sync_pending` that the change is still on its way. Failed parsing or a
 * failed call rejects, so no result is reported.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiClientContext } from '@shared/ai/records';
import { DAY_OVERRIDE_FEATURES, DAY_OVERRIDE_MODES } from '@shared/contracts/day-overrides';
import { parseAnnotation } from '@shared/media/video-annotation';
import { z } from 'zod';
import { reviewSuggestion } from '../../contracts/progression-review';
import { sendMessage } from '../../conversations/send-message';
import { phaseRolloverApi } from '../../habits/phase-rollover';
import { callEndpoint } from '../../sdk/call-endpoint';
import { captureIdentity } from '../../sdk/identity-guard';
import { statusOf } from '../../sdk/offline/server/failures';
import { throughCuts } from '../../sdk/through-cuts';
import { flushFirst } from '../../sync/server-commands';
import { dayOverridesService } from '../../training/day-overrides/day-overrides-service';
import type { StepResult } from '../ai-deps';
import { writtenRow } from './written-row';

type Run = (step: AiChangeStep, ctx: AiClientContext) => Promise<StepResult>;

const text = z.string();

/**
 * `reset` is no mode of an exception but the wish to remove it, hence its addition to the list. A
 * missing note becomes null.
 */
const scheduleValues = z.object({
  contract_id: text,
  feature: z.enum(DAY_OVERRIDE_FEATURES),
  date: text,
  action: z.enum([...DAY_OVERRIDE_MODES, 'reset']),
  note: text.nullable().default(null),
  override_payload: z.unknown().optional(),
});

const changeSchedule: Run = async (step) => {
  const { action, feature, note, ...values } = scheduleValues.parse(step.values);
  // Both branches below address the exception by this id, so a reset removes the same row that a
  // change would write.
  const { id } = writtenRow(step);
  const slot = { feature, override_date: values.date, client_contract_id: values.contract_id };
  const payload = values.override_payload ?? null;
  const { success, queued, superseded } = await (action === 'reset'
    ? dayOverridesService.delete(id)
    : dayOverridesService.upsert({ id, ...slot, mode: action, note, payload }));
  // The order matters: a refused change is reported as such before asking whether another one
  // overtook it, and only an accepted, current one may count as queued or completed.
  requireAi(success, 'source_unavailable', 'Die Tagesänderung wurde nicht angenommen.');
  requireAi(!superseded, 'version_conflict', 'Der Tag wurde inzwischen anders geändert.');
  return queued ? 'sync_pending' : 'completed';
};

const sendToClient: Run = async ({ id, values }, { identity }) => {
  // The actor of the authorised context replaces the user in the captured identity, so the message
  // goes out in the name of whoever approved it.
  const account = { ...captureIdentity(), userId: identity.actorId };
  const draft = {
    conversationId: text.parse(values.conversation_id),
    content: text.parse(values.content),
  };
  // The step's id becomes that of the message, so a repeated step doesn't bring a new id.
  const { status } = await sendMessage(account, { id, ...draft });
  return status === 'sending' ? 'sync_pending' : 'completed';
};

const commentOnVideo: Run = async ({ id, values }, { identity: { actorId } }) => {
  const mediaId = text.parse(values.media_id);
  // Parsed before the request is built, so an unusable time or text fails without a call.
  const body = parseAnnotation({
    ...{ id, mediaId, type: 'comment', createdBy: actorId, createdAt: new Date().toISOString() },
    ...{ timestampMs: values.at_ms, text: values.comment },
  });
  const request = { params: { mediaId, id }, headers: { 'X-Annotation-Actor': actorId }, body };
  // Wrapped in a function so that `throughCuts` can make the same request again, with the same id
  // and body.
  const put = () => callEndpoint('PUT /api/v2/media/:mediaId/annotations/:id', request);
  await throughCuts(put).catch((error) => {
    // Only an attempt whose response was lost can have made it before.
    if (statusOf(error) !== 409) throw error;
  });
  return 'completed';
};

const decideProgression: Run = async ({ values }) => {
  const decision = z.enum(['accept', 'dismiss']).parse(values.decision);
  await reviewSuggestion(text.parse(values.progression_id), decision);
  return 'completed';
};

const rollHabitsOver: Run = async ({ values }, { clientId }) => {
  // Checked before the flush, so malformed targets stop the step before anything is sent.
  const body = z.object({ to_phase_id: text, habit_ids: z.array(text) }).parse(values);
  // Waiting changes to both tables go first, for the rollover names phases and habits by id and
  // the server has to know them.
  await flushFirst(['phases', 'habits'], 'Plan changes are still syncing');
  await phaseRolloverApi.rolloverHabits(clientId, text.parse(values.from_phase_id), body);
  return 'completed';
};

const RUNS = new Map([
  ['schedule_change', changeSchedule],
  ['message', sendToClient],
  ['video_feedback', commentOnVideo],
  ['progression_decision', decideProgression],
  ['habit_rollover', rollHabitsOver],
]);

/** Each goes through the service that its screen uses. */
export function executeSpecial(step: AiChangeStep, ctx: AiClientContext): Promise<StepResult> {
  // An unknown name gives undefined, which is refused as `unsupported` before any service is
  // called.
  const run = RUNS.get(step.table);
  requireAi(run, 'unsupported', 'Diese Aktion steht nicht zur Verfügung.');
  return run(step, ctx);
}

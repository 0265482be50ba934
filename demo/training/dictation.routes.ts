import { randomUUID } from 'node:crypto';
import { isRecord, textOrNull } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { toExerciseListItem } from '@shared/exercises/list-item';
import {
  type DictationDraft,
  PLAN_DICTATION_MAX_AUDIO_BYTES,
} from '@shared/training/dictation-draft';
import { Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { text } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { structureText } from './dictation/structure-text';

const MAX_TEXT_LENGTH = 20_000;

const refuse = (status: number, reason: string, details = {}) =>
  new Refusal(status, 'PLAN_DICTATION', `Dictation failed: ${reason}`, { reason, ...details });

/** Typed plans are really read. Speech is not: a test may store the caller's `dictation.transcript`. */
export const routes: RouteFamily = ({ database, documents, reach, access }) => {
  function transcribe(base64: string, userId: string): string {
    if (Buffer.byteLength(base64, 'base64') > PLAN_DICTATION_MAX_AUDIO_BYTES) {
      throw refuse(413, 'audio_too_large', { max_bytes: PLAN_DICTATION_MAX_AUDIO_BYTES });
    }
    const transcript = textOrNull(documents.read('dictation', userId).transcript);
    if (!transcript) throw refuse(503, 'dictation_unavailable');
    return transcript;
  }

  return [
    route('POST /api/v2/:ns/plan-dictation', ({ request, caller }) => {
      reach.assert(caller, 'create', 'workouts');
      if (documents.read('flags', caller.userId).plan_dictation === false)
        throw refuse(403, 'feature_disabled');
      const { audio, ...body } = request.json();
      const transcript = isRecord(audio)
        ? transcribe(text(audio, 'data_base64'), caller.userId)
        : textOrNull(body.text)?.trim();
      if (!transcript) throw refuse(400, 'empty_input');
      if (transcript.length > MAX_TEXT_LENGTH) throw refuse(413, 'text_too_long');

      const language = body.language === 'de' ? 'de' : 'en';
      const isVisible = access.reader(caller, 'exercises');
      const exercises = database
        .find('exercises', (row) => !row.deleted_at && isVisible(row))
        .map((row) => toExerciseListItem({ ...row, id: String(row.id) }));
      const existingDays = jsonList(body.existing_days)
        .filter(isRecord)
        .map((day) => ({ id: text(day, 'id'), name: text(day, 'name') }));
      return json({
        draft_id: randomUUID(),
        transcript,
        language,
        provider: { transcriber: audio ? 'stored' : 'client', structurer: 'heuristic' },
        ...structureText(transcript, { exercises, existingDays, language }),
      } satisfies DictationDraft);
    }),

    // Nothing is learned from it here: tests find the body in the journal.
    route('POST /api/v2/:ns/plan-dictation/:draftId/outcome', () => noContent),
  ];
};

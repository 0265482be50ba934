/*
 * Tests dictation from the parsed draft to the stored rows: messages for unreadable fields,
 * classification of failures, joined transcripts, and applying a reviewed plan. Drafts pass
 * through the real parser, and only the write bridge and the report are stubbed.
 */
import { parsePlanDictationDraft } from '@shared/training/dictation-draft';
import { expect, it, vi } from 'vitest';
import { stubWrites } from '@/test/page-bridge';
import { classifyPlanDictationFailure } from './dictate-plan';
import {
  applyPlanFor,
  type DictationState,
  dictationReducer,
  initialDictationState,
} from './dictation-state';
import { applyDictationToPlan } from './run-plan';

/**
 * By default the entry is ambiguous and has one candidate but no chosen exercise, so the reducer
 * has to pick `x-a` for entry `a`.
 */
const entry = (id: string, more = {}) => ({
  id,
  kind: 'exercise',
  spoken_name: id,
  source_text: id,
  sets: [],
  resolution: {
    status: 'ambiguous',
    candidates: [{ exercise_id: `x-${id}`, name: id, band: 'word' }],
  },
  ...more,
});
const draftOf = (...days: object[]) =>
  parsePlanDictationDraft({ draft_id: 'draft', transcript: '', language: 'en', plan: { days } });

it.each([
  [{ sets: [{ reps: '8' }] }, 'plan.days[0].entries[0].sets[0].reps: expected number'],
  [{ kind: 'activity' }, 'plan.days[0].entries[0].activity_type: expected string'],
])('names the field of a draft that it cannot read: %j', (fault, message) => {
  expect(() => draftOf({ id: 'day', entries: [entry('a', fault)] })).toThrow(message);
});

// In the first case the server's reason wins over the status, since 413 alone would mean
// `audio_too_large`.
it.each([
  [{ status: 413, details: { reason: 'text_too_long' } }, 'text_too_long', null],
  [{ status: 429, details: { retry_after_seconds: 3599.2 } }, 'quota_exceeded', 3600],
  [{ status: 403 }, 'unknown', null],
  [{}, 'network', null],
])('reads the failure %j as %s', (failure, kind, retryAfter) => {
  expect(classifyPlanDictationFailure(failure)).toMatchObject({ kind, retryAfter });
});

it('shows the draft of each recording, and keeps the text of all that was typed or said', () => {
  const hear = (state: DictationState, transcript: string) =>
    dictationReducer(dictationReducer(state, { type: 'request_started', via: 'audio' }), {
      type: 'request_succeeded',
      draft: { ...draftOf({ id: transcript, entries: [] }), transcript },
    });
  // Typed text comes first, and each recording adds a line to it, while the draft is replaced by
  // the latest one.
  const typed = { ...initialDictationState, transcript: 'Run' };
  const heard = hear(typed, 'Squat');
  expect(heard).toMatchObject({ phase: 'review', draft: { plan: { days: [{ id: 'Squat' }] } } });
  expect(hear(heard, 'Press')).toMatchObject({
    phase: 'review',
    draft: { plan: { days: [{ id: 'Press' }] } },
    transcript: 'Run\nSquat\nPress',
  });
});

it('stores dictated days and entries together, and reports what became of the draft', async () => {
  // The first day names a stored day that is not in the set of existing ids, so it must be created
  // anew; the second one is still there.
  const draft = draftOf(
    { id: 'new', existing_day_id: 'vanished', entries: [entry('a'), entry('b')] },
    { id: 'old', existing_day_id: 'day', entries: [entry('c')] },
  );
  // Passing through the reducer fills in the best candidates; without that step the entries would
  // be unresolved and the plan null.
  const review = dictationReducer(initialDictationState, { type: 'request_succeeded', draft });
  const plan = applyPlanFor(review, new Set(['day']));
  if (!plan) throw new Error('The draft cannot be applied');
  // Two days exist, so the new one is named "Workout 3". The highest entry order in the existing
  // day is 4, so its added entry gets 5.
  const ports = {
    planId: 'plan',
    existingDayIndexes: [0, 1],
    listEntryOrderIndexes: async () => [0, 4],
  };
  // The report always fails, yet the second attempt below must still resolve: the rows are stored
  // by then.
  const report = vi.fn().mockRejectedValue(new Error('offline'));

  // A refused write has to reject and leave the report unsent, as nothing was applied.
  const refused = async () => ({ success: false, error: 'Disk full' });
  stubWrites({ writeTogether: refused });
  await expect(applyDictationToPlan(plan, ports, report)).rejects.toThrow('Disk full');
  expect(report).not.toHaveBeenCalled();

  const writes = stubWrites();
  const added = await applyDictationToPlan(plan, ports, report);
  // The day comes first among the writes, and its generated id is what its two entries refer to.
  const [day, ...entries] = writes;
  expect(day?.fields).toMatchObject({ workout_plan_id: 'plan', name: 'Workout 3' });
  expect(entries.map(({ id }) => id)).toEqual(added);
  expect(entries.map(({ fields }) => fields)).toMatchObject([
    { workout_id: day?.id, exercise_id: 'x-a', order_index: 0 },
    { workout_id: day?.id, exercise_id: 'x-b', order_index: 1 },
    { workout_id: 'day', exercise_id: 'x-c', order_index: 5 },
  ]);
  expect(report).toHaveBeenCalledOnce();
  // The vanished day is reported as new, while the one that was found keeps its id.
  expect(plan.outcome?.request.applied_plan.days.map((day) => day.existing_day_id)).toEqual([
    null,
    'day',
  ]);
});

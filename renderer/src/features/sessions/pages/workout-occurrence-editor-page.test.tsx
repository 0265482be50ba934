/*
 * Renders the page for a single workout day against a stubbed bridge and checks what the user sees
 * and what a save sends. The first cases let the day's stored override change between typing and
 * saving, then inspect the input of the save call. The others check the fields offered for an
 * activity and the wording of refused reads. The route gives just a date, so the workout's
 * identity comes from the stubbed target.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import * as feedback from '@/lib/feedback';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { WorkoutOccurrenceEditorPage } from './workout-occurrence-editor-page';

signedIn();
beforeAll(() => showLanguage('en'));

const ENTRY = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';
/**
 * An override of the day that gives the one entry a single set of 3 repetitions, filed under the
 * given workout. Whether that is the edited workout decides what the save may refer to.
 */
const adjusted = (workoutId: string) => ({
  id: 'day',
  updated_at: 'later',
  payload: { workout_prescriptions: { [workoutId]: { [ENTRY]: { sets: [{ reps: 3 }] } } } },
});

// The last column is the expectedOverrideId sent. The edited workout is 'morning', so an override
// for 'evening' is accepted as the new state of the day, while one for 'morning' must not be named
// as known.
it.each([
  ['of another workout', 'evening', 'day'],
  ['of this workout, which a save would replace', 'morning', undefined],
])('begins on the day as it is now, but not on new targets %s', async (_, other, expected) => {
  const row = {
    ...{ id: ENTRY, exercise_id: 'squat', user_id: 'client' },
    prescription: { sets: [{ reps: 8 }] },
  };
  const target = {
    identity: { workoutId: 'morning', clientContractId: 'contract', date: '2099-01-05' },
    workout: { id: 'morning', name: 'Run' },
    exercises: [{ row, catalog: null }],
  };
  // The stub reads this variable at each call, so assigning it later makes the refetch return an
  // override that the first load lacked.
  let override: object | null = null;
  const getWorkoutOccurrenceTarget = async () => ok({ ...target, override });
  const saveWorkoutOccurrence = vi.fn(async () => ok({}));
  // Duration comes from this separate query, not from the prescription, which holds repetitions
  // alone.
  const j_metrics_schema = { fields: [{ key: 'duration' }] };
  const listExerciseMetricOverrides = async () => ok([{ exercise_id: 'squat', j_metrics_schema }]);
  stubBridge({ getWorkoutOccurrenceTarget, saveWorkoutOccurrence, listExerciseMetricOverrides });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null), getPageAdvanced }) });
  const { cache, wrapper } = withCache();
  render(<WorkoutOccurrenceEditorPage params={{ date: '2099-01-05' }} />, { wrapper });
  const reps = await screen.findByRole('textbox', { name: 'Set 1: Reps' });
  fireEvent.change(reps, { target: { value: '5' } });
  // What the client tracks for this exercise, as in the plan.
  await screen.findByRole('textbox', { name: 'Set 1: Duration' });

  override = adjusted(other);
  // The refetch has to reach the page before Save is clicked, or the save would still see the day
  // without an override. The typed 5 must survive it.
  await act(() => cache.refetchQueries());
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await vi.waitFor(() => expect(saveWorkoutOccurrence).toHaveBeenCalled());
  // Neither the 3 from the override nor an entry for the untouched duration may get in.
  const exercisePrescriptions = { [ENTRY]: { sets: [{ reps: 5 }] } };
  const [[sent] = []] = saveWorkoutOccurrence.mock.calls as unknown[][];
  expect(sent).toEqual(expect.objectContaining({ exercisePrescriptions }));
  // Reads undefined both for a missing key and for one set to undefined, so either form passes the
  // second case.
  expect(Reflect.get(Object(sent), 'expectedOverrideId')).toBe(expected);
});

it('offers a distance for a ride that another program has planned', async () => {
  const row = {
    id: ENTRY,
    kind: 'activity',
    activity_type: 'BIKING',
    prescription: { sets: [{}] },
  };
  const target = {
    identity: { workoutId: 'morning', clientContractId: 'contract', date: '2099-01-05' },
    workout: { id: 'morning', name: 'Ride' },
    exercises: [{ row, catalog: null }],
    override: null,
  };
  // With no catalog entry and no metric overrides, the distance field has to follow from the
  // activity type.
  stubBridge({
    getWorkoutOccurrenceTarget: async () => ok(target),
    listExerciseMetricOverrides: async () => ok([]),
  });
  const getPageAdvanced = async () => ok({ items: [], total: 0 });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(null), getPageAdvanced }) });
  render(<WorkoutOccurrenceEditorPage params={{ date: '2099-01-05' }} />, withCache());
  const ride = await screen.findByRole('article', { name: 'Cycling' });
  within(ride).getByRole('textbox', { name: 'Interval 1: Distance' });
});

// Each row pairs the error text of the bridge with a part of the sentence shown for it.
it.each([
  ['was skipped meanwhile', 'The day has a different workout exception', /This day is skipped/],
  ['has two exceptions', 'Conflicting workout day overrides', /the client’s own and one from/],
])('says on the page alone that the day %s', async (_, error, sentence) => {
  // Mocked so that a toast would be recorded without being displayed; the page itself has to carry
  // the message.
  const toast = vi.spyOn(feedback, 'showErrorToast').mockReturnValue();
  stubBridge({ getWorkoutOccurrenceTarget: async () => ({ success: false, error }) });
  render(<WorkoutOccurrenceEditorPage params={{ date: '2099-01-05' }} />, withCache());
  await screen.findByText(sentence);
  expect(toast).not.toHaveBeenCalled();
});

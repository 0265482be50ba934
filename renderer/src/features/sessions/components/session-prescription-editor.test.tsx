/*
 * Tests the editor for the next target of an exercise, opened from a session. In each test the
 * bridge and, where needed, the entity API are replaced by stubs, the editor is rendered and its
 * "Next target" button is clicked. The tests cover days with their own sets, the exact storing of
 * loads, a missing plan link and exercises without repetitions.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import * as feedback from '@/lib/feedback';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SessionPrescriptionEditor } from './session-prescription-editor';

signedIn();
// The tests look up buttons and messages by their English wording.
beforeAll(() => showLanguage('en'));

it('says on which days the client is asked for other sets than the next target', async () => {
  // The same id is the exercise's id and the key in the day's payload; that match makes the day
  // count as an exception for this exercise.
  const entry = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';
  const payload = { workout_prescriptions: { legs: { [entry]: { sets: [] } } } };
  // The date lies far ahead so that the day stays in the future whenever the test runs.
  const items = [{ id: 'x', override_date: '2099-01-05', mode: 'note', payload }];
  const exercise = { id: entry, user_id: 'kim', workout_id: 'legs' };
  const target = { exercise, planName: 'Base', workoutName: 'Legs', loadDisplayUnit: 'kg' };
  stubBridge({ getSessionPrescriptionTarget: async () => ok(target) });
  // Answers the same page for whatever entity is asked for.
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: 1 }) }),
  });
  render(<SessionPrescriptionEditor sessionId="s" sessionExerciseId="e" />, withCache());
  fireEvent.click(screen.getByRole('button', { name: 'Next target' }));
  await screen.findByText(/Legs.*keep their own sets: Mon, Jan 5/);
});

it('stores a load as it was typed, although the units are changed in another window', async () => {
  const prescription = { sets: [{ reps: 8, weight_kg: 80 }] };
  const exercise = { id: 'e', user_id: 'kim', workout_id: 'legs', prescription };
  const target = { exercise, planName: 'Base', workoutName: 'Legs', loadDisplayUnit: 'kg' };
  // A mock function, so that the arguments of the save can be examined below.
  const updateSessionPrescription = vi.fn(async () => ok(target));
  stubBridge({
    getSessionPrescriptionTarget: async () => ok(target),
    updateSessionPrescription,
  });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items: [], total: 0 }) }),
  });
  render(<SessionPrescriptionEditor sessionId="s" sessionExerciseId="e" />, withCache());
  fireEvent.click(screen.getByRole('button', { name: 'Next target' }));
  // The repetitions alone are edited; the load must come through untouched.
  fireEvent.change(await screen.findByLabelText('Reps'), { target: { value: '10' } });
  // Switches the account to imperial units while the editor is open. act lets React apply the
  // change before Save is clicked.
  act(() =>
    useLookupStore.getState().updateProfiles([{ id: ACCOUNT.userId, unit_system: 'imperial' }]),
  );
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(updateSessionPrescription).toHaveBeenCalled());
  // The load must still be exactly 80 kg. Taken through whole pounds it would become 176 lb and
  // come back as about 79.8 kg.
  expect(updateSessionPrescription.mock.lastCall).toMatchObject([
    { prescription: { sets: [{ reps: 10, weight_kg: 80 }] } },
  ]);
});

it('says in its place alone why there is no next target', async () => {
  // Replaces the toast with a mock, which keeps it from showing and records whether it was called.
  const toast = vi.spyOn(feedback, 'showErrorToast').mockReturnValue();
  const unlinked = { success: false, error: 'No editable linked plan exercise' };
  stubBridge({ getSessionPrescriptionTarget: async () => unlinked });
  render(<SessionPrescriptionEditor sessionId="s" sessionExerciseId="e" />, withCache());
  fireEvent.click(screen.getByRole('button', { name: 'Next target' }));
  await screen.findByText(/not part of a plan that you can edit/);
  // Checked after the message has appeared, when the failed answer has already been handled.
  expect(toast).not.toHaveBeenCalled();
  // Asked again, the plan gives the same answer.
  expect(screen.queryByRole('button', { name: 'Try again' })).toBeNull();
});

it('asks for no repetitions of an exercise that is held, and says where its seconds are changed', async () => {
  // Duration is the sole metric, so the set has seconds but no repetitions to edit.
  const prescription = { metrics: ['duration'], sets: [{ duration_seconds: 40 }] };
  const exercise = { id: 'e', user_id: 'kim', workout_id: 'core', prescription };
  const target = { exercise, planName: 'Base', workoutName: 'Core', loadDisplayUnit: 'kg' };
  stubBridge({ getSessionPrescriptionTarget: async () => ok(target) });
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items: [], total: 0 }) }),
  });
  render(<SessionPrescriptionEditor sessionId="s" sessionExerciseId="e" />, withCache());
  fireEvent.click(screen.getByRole('button', { name: 'Next target' }));
  await screen.findByText(/without repetitions.*duration, in the plan/);
  // queryByRole returns null when nothing matches, where getByRole would throw, so it can prove
  // that there is no input.
  expect(screen.queryByRole('textbox')).toBeNull();
});

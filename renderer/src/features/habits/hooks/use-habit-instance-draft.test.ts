/*
 * Tests what a habit's draft sends to `update` when the stored row may have changed since it was
 * opened. `openDraft` builds the habit from one row and lets `get` answer with that row plus
 * `meanwhile`, which plays the other writer. The calls expected carry the id and the columns to
 * write and, where both sides edited the same thing, a third argument with the own values held
 * back. The last test saves through the window's editors instead of a form.
 */
import { act, render, renderHook } from '@testing-library/react';
import { createElement } from 'react';
import { expect, it, vi } from 'vitest';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { type HabitRow, toHabitCardVM } from '../lib/habit-records';
import { useHabitInstanceDraft } from './use-habit-instance-draft';

signedIn();

/** A habit's name goes with what it measures. */
const UNMEASURED = {
  measurable: false,
  metric_key: null,
  metric_target_value: null,
  metric_target_direction: null,
};

function openDraft(given: Partial<HabitRow>, meanwhile: Partial<HabitRow> = {}) {
  stubBridge();
  const update = vi.fn(async () => ({ success: true, data: null }));
  const row = { id: 'h', name: 'Walk', start_date: '2026-06-01', ...given };
  const get = async () => ({ success: true, data: { ...row, ...meanwhile } });
  vi.stubGlobal('api', { entity: () => ({ get, update }) });
  const habit = toHabitCardVM(row, null);
  const { result } = renderHook(() => useHabitInstanceDraft(habit, { onClose() {} }), {
    wrapper: withCache().wrapper,
  });
  return { result, update };
}

type Draft = ReturnType<typeof openDraft>['result'];

/** As its button does. */
async function submit({ current }: Draft): Promise<void> {
  // A bare form lends the handler a real submit event. `current` is read when this is called, so
  // edits have to be made in an `act` before it. The asynchronous `act` lets the save's promises
  // settle before anything is expected.
  const { container } = render(createElement('form', { onSubmit: current.draft.onSubmit }));
  await act(async () => container.querySelector('form')?.requestSubmit());
}

it("writes only what was edited, over what the client's app changed meanwhile", async () => {
  const { result, update } = openDraft({});
  act(() => result.current.draft.change({ name: 'Run', endDate: '2026-12-31' }));
  await submit(result);
  // `start_date` is in the form too, but was not edited and so isn't sent.
  expect(update).toHaveBeenCalledWith('h', { ...UNMEASURED, name: 'Run', end_date: '2026-12-31' });
});

it('stores the weekdays that it proposed for a habit without any', async () => {
  const { result, update } = openDraft({ schedule_kind: 'weekdays' });
  act(() => result.current.draft.change({ name: 'Run' }));
  await submit(result);
  // Only the name was edited. The weekdays are written as well because the form shows 1 to 5 while
  // the row has none, and that difference counts as an edit.
  expect(update).toHaveBeenCalledWith('h', { ...UNMEASURED, name: 'Run', weekdays: '{1,2,3,4,5}' });
});

it('replaces no text that a colleague wrote meanwhile, and keeps the own one for the user', async () => {
  const theirs = { name: 'Stroll', cue_text: 'After lunch' };
  const { result, update } = openDraft({}, theirs);
  act(() => result.current.draft.change({ name: 'Run', description: 'Slowly' }));
  await submit(result);
  const own = { ...UNMEASURED, name: 'Run' };
  // Both sides changed the name, so the own one is held back, along with the measurement columns
  // that go with it. The description met no other edit and is written. The colleague's `cue_text`
  // appears in neither argument, as it was not touched here.
  expect(update).toHaveBeenCalledWith('h', { description: 'Slowly' }, own);
});

it.each<Partial<HabitRow>>([{ metric_key: 'daily_water_ml' }, { metric_target_value: 10_000 }])(
  'mixes no target with the one that a colleague set meanwhile: %o',
  async (theirs) => {
    const target = { measurable: true, metric_key: 'daily_steps', metric_target_value: 8000 };
    // The colleague changes one column of the target and the user another. Written alone, the
    // direction 'lte' would join the colleague's 10,000 to a target that neither of them set, so
    // name, metric, value and direction are held back together. Only the cue text is written.
    const { result, update } = openDraft({ ...target, metric_target_direction: 'gte' }, theirs);
    act(() =>
      result.current.draft.change({ name: 'Run', cueText: 'Lunch', metricTargetDirection: 'lte' }),
    );
    await submit(result);
    const own = { ...target, name: 'Run', metric_target_direction: 'lte' };
    expect(update).toHaveBeenCalledWith('h', { cue_text: 'Lunch' }, own);
  },
);

it('leaves half a target to be decided when its tab closes', async () => {
  const { result, update } = openDraft({ measurable: true, metric_key: 'daily_steps' });
  act(() => result.current.draft.change({ metricTargetValue: 1 }));
  // The row names a metric but no direction, and only the value is edited. `false` reports that
  // something is left unsaved.
  await act(async () => expect(await saveAllWindowEditors()).toBe(false));
  expect(update).not.toHaveBeenCalled();
});

/*
 * Checks that saving a group doesn't overwrite what a colleague stored while its form was open.
 * The form starts from one version of the row, the faked bridge answers with another, and the
 * tests look at what reaches the update call. Switches are merged one by one, whereas a
 * description changed on both sides stops the save until the user decides.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { clientGroupOf } from '../lib/client-groups';
import { useGroupForm } from './use-group-form';

signedIn();

const opened = {
  id: 'group',
  name: 'Rehab',
  description: 'Knees',
  feature_settings: { workout: true, habits: true },
};

/** The form of a group that a colleague has changed since it was opened. */
function openBeside(stored: typeof opened) {
  const update = vi.fn(async () => ok(stored));
  // Reads and writes both answer with the colleague's row, so get shows a version that the form
  // was not opened with.
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(stored), update }) });
  const form = renderHook(
    (row) => {
      const group = useGroupForm(clientGroupOf(row as never), () => {});
      return { ...group, description: group.field('description') };
    },
    { ...withCache(), initialProps: opened },
  );
  const currentTarget = document.createElement('form');
  const submit = () =>
    act(async () => form.result.current.onSubmit({ preventDefault() {}, currentTarget } as never));
  return { ...form, submit, update };
}

it("leaves a colleague's switches alone when a group is saved", async () => {
  const { result, submit, update } = openBeside({
    ...opened,
    feature_settings: { workout: true, habits: false },
  });
  // Against the opened row only workout differs, so only it is the user's change: workout goes to
  // false, and habits keeps the colleague's false.
  act(() => result.current.change({ feature_settings: { workout: false, habits: true } }));
  await submit();
  await waitFor(() =>
    expect(update).toHaveBeenCalledWith('group', {
      feature_settings: { workout: false, habits: false },
    }),
  );
});

it("shows a colleague's description before it is replaced", async () => {
  const stored = { ...opened, description: 'Knees and hips' };
  const { result, rerender, submit, update } = openBeside(stored);
  act(() => result.current.change({ description: 'Knees, twice a week' }));
  // The hook now gets the newer row while the typed text is still unsaved, so the submit has a
  // conflict to report instead of sending.
  rerender(stored);
  await submit();
  expect(update).not.toHaveBeenCalled();
  const { error } = result.current.description;
  expect(error).toMatchObject({ stored: 'Knees and hips' });
  act(() => typeof error === 'object' && error.onKeepOwn());
  await submit();
  expect(update).toHaveBeenCalledWith('group', { description: 'Knees, twice a week' });
});

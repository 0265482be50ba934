/*
 * Checks that closing a tab during a running save waits for that save and doesn't start another.
 * The promise stays open until finish is called, so the registered editor's save is requested
 * while the first is still pending; one call in total is expected.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useExerciseForm } from './use-exercise-form';

it.each([
  ['a new exercise', true],
  ['an edited one', false],
])('waits for the save of %s when its tab closes meanwhile', async (_, asksOnClose) => {
  let finish = () => {};
  const onSubmit = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  const { result } = renderHook(() =>
    useExerciseForm({
      initialData: { name: 'Bench press' },
      beforeSubmit: () => undefined,
      onSubmit,
      onCancel() {},
      asksOnClose,
    }),
  );
  await act(async () => result.current.submit(new Event('submit') as never));
  const closing = allEditors()[0]?.save();
  finish();
  await act(async () => expect(closing).resolves.toBeUndefined());
  expect(onSubmit).toHaveBeenCalledOnce();
});

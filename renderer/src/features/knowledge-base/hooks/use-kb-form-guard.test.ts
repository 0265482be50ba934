/*
 * Drives the guard through a lessons form whose title went from empty to "Sleep", so it starts out
 * dirty. Submission is tested through the hook's own result, while the closing window is tested
 * through the entry that the hook leaves in the shared editor registry. The auth store is shared
 * as well, and one test changes its company.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useKBFormGuard } from './use-kb-form-guard';

signedIn();

function editedForm() {
  // The first render has to carry the empty title, because the guard takes its baseline there; the
  // rerender below then counts as typing.
  const hook = renderHook((title: string) => useKBFormGuard('lessons', { title }, () => {}), {
    initialProps: '',
  });
  hook.rerender('Sleep');
  return hook.result;
}

it('writes once for two presses before a repaint', async () => {
  // Both presses use the `submit` of one render, so neither sees `saving` change. Only a lock
  // outside React state can stop the second.
  const { submit } = editedForm().current;
  const write = vi.fn();
  await act(() => Promise.all([submit(write), submit(write)]));
  expect(write).toHaveBeenCalledOnce();
});

it('writes nothing for another company', async () => {
  const form = editedForm();
  const write = vi.fn();
  // The change runs inside `act`, so `form.current` is already the result of the render that
  // noticed the other company.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, companyId: 'other' }));
  await act(() => form.current.submit(write));
  expect(write).not.toHaveBeenCalled();
  expect(form.current).toMatchObject({ disabled: true, error: expect.any(String) });
});

it('holds a closing window, and offers the draft instead of saving it', async () => {
  editedForm();
  const [editor] = allEditors();
  await expect(editor?.save()).rejects.toThrow();
  expect(JSON.parse(editor?.recovery?.getDraft() ?? '')).toMatchObject({
    values: { title: 'Sleep' },
  });
  // The title still differs from the baseline here; the editor turns clean only because the
  // discard itself is remembered.
  expect(editor?.recovery?.discard()).toBe(true);
  expect(editor?.isDirty()).toBe(false);
});

import { afterEach, expect, it, vi } from 'vitest';
import { registerEditor } from './editor-registry';
import { unsavedTexts, whereTyped } from './typed-words';

afterEach(() => void vi.useRealTimers());

it('returns a text with the day on which it was typed', () => {
  vi.useFakeTimers({ now: new Date(2027, 6, 18, 20) });
  const release = registerEditor({
    tabId: null,
    recovery: { getDraft: () => 'Her knee', discard: () => true },
    isDirty: () => true,
    save: () => Promise.reject(new Error('The client was lost')),
  });
  const typed = unsavedTexts();
  vi.setSystemTime(new Date(2027, 6, 19, 8));
  expect(unsavedTexts()).toEqual(typed);
  release();
  expect(whereTyped('Her knee', 'Frieda Lindner')).toBe(typed['Her knee']);
});

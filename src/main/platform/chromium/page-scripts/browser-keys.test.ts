/*
 * Checks the shortcut filter as a table: a row gives the platform, the key press and whether the
 * browser keeps it. `reaches` catches the handler through a stubbed `addEventListener`, calls it
 * once with a plain object for an event and reads the outcome from a spied `preventDefault`.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { refuseBrowserKeys } from './browser-keys';

/** Whether the browser still gets to see the key. */
function reaches(isMac: boolean, press: Partial<KeyboardEvent>): boolean {
  onTestFinished(() => void vi.unstubAllGlobals());
  let listener = (_: unknown) => {};
  // Must be in place before `refuseBrowserKeys` runs, which registers its handler at once.
  vi.stubGlobal('addEventListener', (_: string, heard: typeof listener) => {
    listener = heard;
  });
  refuseBrowserKeys(false, isMac);
  const preventDefault = vi.fn();
  // The spy comes last, so no row can replace it.
  listener({ code: '', ...press, preventDefault });
  return preventDefault.mock.calls.length === 0;
}

it.each<[string, boolean, Partial<KeyboardEvent>, boolean]>([
  ['copies', false, { key: 'c', ctrlKey: true }, true],
  ['copies with a Greek layout', false, { key: 'ψ', code: 'KeyC', ctrlKey: true }, true],
  ['closes nothing with it', false, { key: 'ς', code: 'KeyW', ctrlKey: true }, false],
  ['closes nothing with a French one', false, { key: 'w', code: 'KeyZ', ctrlKey: true }, false],
  ['leaves no page', false, { key: 'ArrowLeft', altKey: true }, false],
  ['moves by words on a Mac', true, { key: 'ArrowLeft', altKey: true }, true],
  ['moves to the end of the line there', true, { key: 'e', ctrlKey: true }, true],
  ['opens no tab there', true, { key: 't', metaKey: true }, false],
  ['quits there', true, { key: 'q', metaKey: true }, true],
])('%s', (_what, isMac, press, isLeft) => {
  expect(reaches(isMac, press)).toBe(isLeft);
});

import { installDesktop } from '@main/platform/current';
import { appPageAddress } from '@main/platform/page-address';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { SignOutIpcHandler } from '@main/services/ipc/session/sign-out.handler';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EditorSaveRefused, withSavedEditorWindows } from './editor-save-lease';

let desktop: StandInDesktop;
const action = vi.fn(async () => 'done');

beforeEach(() => {
  vi.useFakeTimers();
  desktop = createStandInDesktop();
  installDesktop(desktop);
  new SignOutIpcHandler().registerHandlers();
  // Without a signed-in user a lease is refused before any window is asked.
  mainSdkService.setUserId('trainer');
  action.mockClear();
});
afterEach(() => {
  mainSdkService.clear();
  vi.useRealTimers();
});

const openWindows = (count: number) =>
  Array.from({ length: count }, () => {
    const window = desktop.windows.add();
    window.page.url = appPageAddress('window');
    return window;
  });

type Window = ReturnType<StandInDesktop['windows']['add']>;
/**
 * Takes the newest request, since a window gets a new id with each lease. `answer` reads it when
 * called, so the lease must be running by then.
 */
const leaseOf = (window: Window) => window.page.received('editor-save:request').at(-1);
const answer = (window: Window, saved: unknown, lease = leaseOf(window)) =>
  desktop.requests.invokeFrom(window, 'editor-save:complete', lease, saved);

it('acts immediately without editors, and otherwise when all of them have saved', async () => {
  // Without windows there is no reply to wait for, so no timer has to advance.
  expect(await withSavedEditorWindows(action)).toBe('done');
  const [one, two] = openWindows(2);
  const acting = withSavedEditorWindows(action);
  if (!one || !two) throw new Error('No windows');
  expect(await answer(one, true)).toEqual({ success: true });
  // The first reply has used up this window's entry, so a repeat is not counted for the other
  // window.
  expect(await answer(one, true)).toEqual({ success: false });
  // This one call comes from the run without editors above; the second window still owes its
  // reply.
  expect(action).toHaveBeenCalledTimes(1);
  await answer(two, true);
  expect(await acting).toBe('done');
  expect(one.page.received('editor-save:release')).toEqual([leaseOf(one)]);
});

// Each case spoils the lease in one way. In the last two both editors have saved, so the refusal
// comes from the check made just before the action.
it.each<[string, (windows: Window[]) => unknown]>([
  ['an editor could not save', ([one]) => one && answer(one, false)],
  ['a window does not answer', () => vi.advanceTimersByTimeAsync(10_000)],
  ['a window closes', ([one]) => one?.destroy()],
  [
    'a window opens',
    (windows) => {
      openWindows(1);
      return Promise.all(windows.map((window) => answer(window, true)));
    },
  ],
  [
    'another account has signed in',
    (windows) => {
      mainSdkService.setUserId('owner');
      return Promise.all(windows.map((window) => answer(window, true)));
    },
  ],
])('does nothing when %s, and lets the others go on', async (_what, happen) => {
  const windows = openWindows(2);
  // The expectation is attached before anything happens, so the rejection finds a handler.
  const refused = expect(withSavedEditorWindows(action)).rejects.toThrow(EditorSaveRefused);
  await happen(windows);
  const other = windows[1];
  // After a failed save or a closed window the lease still waits for this reply. In the other
  // cases it comes too late and changes nothing.
  if (other) await answer(other, true);
  await refused;
  expect(action).not.toHaveBeenCalled();
  expect(other?.page.received('editor-save:release')).toHaveLength(1);
});

it('waits for no page that has crashed', async () => {
  const [editor] = openWindows(1);
  if (editor) editor.page.crashed = true;
  const refused = expect(withSavedEditorWindows(action)).rejects.toThrow(EditorSaveRefused);
  // A crashed page gets a timeout of 0 instead of 10,000 ms, so one millisecond is enough.
  await vi.advanceTimersByTimeAsync(1);
  await refused;
});

it('focuses the window that could not save', async () => {
  const [editor, other] = openWindows(2);
  if (!editor || !other) throw new Error('No windows');
  // Minimised first, so the check below shows that the window was restored as well as focused.
  await editor.minimize();
  const refused = expect(withSavedEditorWindows(action)).rejects.toThrow();
  await answer(editor, false);
  await answer(other, true);
  await refused;
  expect([editor.minimized, editor.focused]).toEqual([false, true]);
});

it('accepts replies only from the windows it asked, and serves one sign-out at a time', async () => {
  const [editor] = openWindows(1);
  if (!editor) throw new Error('No window');
  const acting = withSavedEditorWindows(action);
  // The second call is refused without disturbing the first lease, which still completes below.
  await expect(withSavedEditorWindows(action)).rejects.toThrow(EditorSaveRefused);
  const lease = leaseOf(editor);
  // Even with the right lease id, a reply from a subframe or from no window is turned away.
  for (const sender of [{ window: editor, mainFrame: false }, { window: null }]) {
    expect(
      await desktop.requests.invokeFrom(sender, 'editor-save:complete', lease, true),
    ).toMatchObject({
      success: false,
    });
  }
  // Neither a wrong id nor a value that is not a boolean uses up the entry, so the proper reply
  // afterwards still counts.
  expect(await answer(editor, true, 'another lease')).toEqual({ success: false });
  expect(await answer(editor, 'yes')).toMatchObject({ success: false });
  await answer(editor, true);
  expect(await acting).toBe('done');
});

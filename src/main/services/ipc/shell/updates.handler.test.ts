import { installDesktop } from '@main/platform/current';
import { appPageAddress } from '@main/platform/page-address';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { autoUpdater } from '@main/services/updates/auto-updater';
import { captureLog } from '@main/testing/captured-log';
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { SignOutIpcHandler } from '../session/sign-out.handler';
import { UpdatesIpcHandler } from './updates.handler';

const log = captureLog();
afterAll(() => log.release());
afterEach(() => mainSdkService.clear());

it('restarts into an update only once every window has saved its drafts', async () => {
  const desktop = createStandInDesktop();
  installDesktop(desktop);
  new SignOutIpcHandler().registerHandlers();
  new UpdatesIpcHandler().registerHandlers();
  const quit = vi.spyOn(autoUpdater(), 'quitAndInstall').mockReturnValue(true);
  const window = desktop.windows.add();
  window.page.url = appPageAddress('window');
  const restart = () => desktop.requests.invokeFrom(window, 'update:quitAndInstall');
  const answer = (saved: boolean) => {
    // Each signed-in restart asks for a save again, so the last request received belongs to the
    // attempt now waiting, and its lease is the one to answer.
    const lease = window.page.received('editor-save:request').at(-1);
    return desktop.requests.invokeFrom(window, 'editor-save:complete', lease, saved);
  };

  expect(await restart()).toEqual({ success: true, data: true });
  quit.mockClear();

  mainSdkService.setUserId('trainer');
  // Kept as a promise, since it settles only after the window has answered; awaiting it here would
  // block the answer below.
  const refused = restart();
  await answer(false);
  expect(await refused).toMatchObject({ success: false, code: 'EDITOR_SAVE_REFUSED' });
  expect(quit).not.toHaveBeenCalled();

  const restarted = restart();
  await answer(true);
  expect(await restarted).toEqual({ success: true, data: true });
  expect(quit).toHaveBeenCalledOnce();
});

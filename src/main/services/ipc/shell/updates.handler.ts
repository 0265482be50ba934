import { withSavedEditorWindows } from '../../../session/editor-save-lease';
import { captureIdentity } from '../../sdk/identity-guard';
import { autoUpdater } from '../../updates/auto-updater';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

/** Saves the drafts first: a page that holds one stops the quit, and what quits later won't restart. */
function restartIntoUpdate(): Promise<boolean> {
  const restart = async () => autoUpdater().quitAndInstall();
  return captureIdentity().userId ? withSavedEditorWindows(restart) : restart();
}

/** Updates belong to the installation, not to an account. */
export class UpdatesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getUpdateStatus: {
      label: 'Get update status',
      open: true,
      run: () => autoUpdater().getStatus(),
    },
    checkForUpdate: { label: 'Check for updates', open: true, run: () => autoUpdater().checkNow() },
    quitAndInstall: {
      label: 'Install update',
      open: true,
      run: restartIntoUpdate,
    },
  };
}

import { autoUpdater } from '../../updates/auto-updater';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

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
      run: () => autoUpdater().quitAndInstall(),
    },
  };
}

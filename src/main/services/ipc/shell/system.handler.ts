import { failureText } from '@shared/core/failure-text';
import { desktop } from '../../../platform/current';
import { mainWindowRef } from '../../../windows/main-window';
import { sendEvent } from '../../broadcast';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestTable } from '../request-table';

async function openPrivacySettings(device: 'microphone' | 'camera'): Promise<void> {
  const error = await desktop().outside.openPrivacySettings(device).catch(failureText);
  if (error !== null) refuse({ success: false, error });
}

function openInspector() {
  if (desktop().app.packaged) return { ok: false, error: 'Inspector disabled in production' };
  const main = mainWindowRef();
  if (main) sendEvent(main.page, 'onDevNavigation', { path: '/dev/inspector' });
  return { ok: true };
}

/** The application itself and the operating system's settings. */
export class SystemIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getAppVersion: { label: 'Get version', open: true, run: () => desktop().app.version },
    openMicrophoneSettings: {
      label: 'Open microphone settings',
      run: () => openPrivacySettings('microphone'),
    },
    openCameraSettings: { label: 'Open camera settings', run: () => openPrivacySettings('camera') },
    openInspector: { label: 'Open inspector', run: openInspector },
  };
}

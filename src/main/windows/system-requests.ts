/*
 * Answers page requests that reach beyond the page's own window: opening the system's privacy
 * settings, and sending the main window to the inspector in unpackaged builds.
 */
import type { IpcResponse } from '@shared/bridge/ipc-response';
import { failureText } from '@shared/core/failure-text';
import { desktop } from '../platform/current';
import { serveMembers } from '../services/ipc/serve-members';
import { serveRequests } from '../services/ipc/serve-requests';
import { mainWindowRef } from './main-window';

async function openPrivacySettings(device: 'microphone' | 'camera'): Promise<IpcResponse<void>> {
  // A rejection becomes a value here, so a returned and a thrown failure both end up in `error`;
  // only null means success.
  const error = await desktop().outside.openPrivacySettings(device).catch(failureText);
  return error === null ? { success: true } : { success: false, error };
}

function openInspector() {
  if (desktop().app.packaged) return { ok: false, error: 'Inspector disabled in production' };
  mainWindowRef()?.page.send('dev:nav', { path: '/dev/inspector' });
  return { ok: true };
}

export function registerSystemRequests(): void {
  serveMembers({ openMicrophoneSettings: () => openPrivacySettings('microphone') });
  serveRequests({
    'app:openCameraSettings': () => openPrivacySettings('camera'),
    'dev:openInspector': openInspector,
  });
}

/*
 * Serves requests about the application and the operating system: version, time zone, privacy
 * settings and the inspector. A time zone request changes the environment of the whole process,
 * not just the page that sent it.
 */
import { failureText } from '@shared/core/failure-text';
import { isUsableTimezone } from '@shared/days/client-day';
import { followMachineZone } from '@shared/text/format-date';
import { z } from 'zod';
import { desktop } from '../../../platform/current';
import { mainWindowRef } from '../../../windows/main-window';
import { sendEvent } from '../../broadcast';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse } from '../failure';
import type { RequestTable } from '../request-table';

async function openPrivacySettings(device: 'microphone' | 'camera'): Promise<void> {
  // Gives null on success. A rejection is turned into its text by the catch, so both kinds of
  // failure end in the one refusal below.
  const error = await desktop().outside.openPrivacySettings(device).catch(failureText);
  if (error !== null) refuse({ success: false, error });
}

function openInspector() {
  // A packaged app answers with ok: false here instead of refusing, so the request itself still
  // succeeds.
  if (desktop().app.packaged) return { ok: false, error: 'Inspector disabled in production' };
  const main = mainWindowRef();
  if (main) sendEvent(main.page, 'onDevNavigation', { path: '/dev/inspector' });
  return { ok: true };
}

function adoptTimezone(timezone: string): void {
  // Makes the process read the system's zone again, which browsers started later follow, too.
  delete process.env.TZ;
  // Sets the variable only where the system disagrees. With "Europe/Berlin" from the page and UTC
  // from the system it becomes "Europe/Berlin"; if both say Berlin it stays unset, and the process
  // goes on following the system.
  if (new Intl.DateTimeFormat().resolvedOptions().timeZone !== timezone) process.env.TZ = timezone;
  // Must come last, when the zone of the process is settled.
  followMachineZone();
}

/** The application itself and the operating system's settings. */
export class SystemIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getAppVersion: { label: 'Get version', open: true, run: () => desktop().app.version },
    setTimezone: {
      label: 'Follow the time zone',
      open: true,
      args: z.tuple([z.string().refine(isUsableTimezone)]),
      run: ([timezone]) => adoptTimezone(timezone),
    },
    openMicrophoneSettings: {
      label: 'Open microphone settings',
      run: () => openPrivacySettings('microphone'),
    },
    openCameraSettings: { label: 'Open camera settings', run: () => openPrivacySettings('camera') },
    openInspector: { label: 'Open inspector', run: openInspector },
  };
}

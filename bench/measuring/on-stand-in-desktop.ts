import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setLogSink } from '@main/logger';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';

/** Measures services of the main process without windows; their files are deleted afterwards. */
export async function onStandInDesktop<T>(
  measure: (desktop: StandInDesktop) => Promise<T>,
): Promise<T> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  const desktop = createStandInDesktop();
  desktop.app.userData = folder;
  const releases = [installDesktop(desktop), setLogSink(() => undefined)];
  try {
    return await measure(desktop);
  } finally {
    for (const release of releases) release();
    rmSync(folder, { recursive: true, force: true });
  }
}

import { setLogSink } from '@main/logger';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { inFolder } from './in-folder';

/** Measures services of the main process without windows; their files are deleted afterwards. */
export const onStandInDesktop = <T>(measure: (desktop: StandInDesktop) => Promise<T>): Promise<T> =>
  inFolder(async (folder) => {
    const desktop = createStandInDesktop();
    desktop.app.userData = folder;
    // Both replace something shared by the whole process, so `finally` undoes them even when the
    // work throws.
    const releases = [installDesktop(desktop), setLogSink(() => undefined)];
    try {
      return await measure(desktop);
    } finally {
      for (const release of releases) release();
    }
  });

/*
 * Checks that a failed start still produces its explanation when the user's data folder is
 * unusable.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished } from 'vitest';
import { installDesktop } from '../platform/current';
import { createStandInDesktop } from '../platform/testing/stand-in-desktop';
import { reportFailedStart } from './failed-start';

it('says why the application does not start although its data cannot be read', async () => {
  const desktop = createStandInDesktop();
  desktop.app.userData = temporaryFolder();
  onTestFinished(installDesktop(desktop));
  // A folder of this name can't be read as a file, so a language stored under it is out of reach.
  mkdirSync(join(desktop.app.userData, 'language'));
  await reportFailedStart(desktop, Object.assign(new Error('for the log'), { code: 'EACCES' }));
  // Accepts both languages, as the one shown then depends on the computer.
  expect(desktop.dialogs.alerts).toEqual([
    expect.stringMatching(/rights of the folder|Rechte des Ordners/),
  ]);
});

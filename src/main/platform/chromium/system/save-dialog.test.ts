/*
 * Runs askWhereToSave against shell scripts that take the place of zenity and kdialog. Each script
 * records its arguments and then runs the ending that the test gave it, which prints a path or
 * exits with a status.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { askWhereToSave } from './save-dialog';

describe.skipIf(process.platform !== 'linux')("the system's save dialog", () => {
  afterEach(() => {
    vi.unstubAllEnvs();
  });

  async function askWith(programs: Record<string, string>) {
    const folder = temporaryFolder();
    const called = join(folder, 'called');
    for (const [name, ending] of Object.entries(programs)) {
      const script = `#!/bin/sh\nprintf '%s\\n' "$@" > ${called}\n${ending}\n`;
      writeFileSync(join(folder, name), script, { mode: 0o755 });
    }
    // Only this folder is searched, so a dialog program that a test leaves out is missing even
    // where it is installed.
    vi.stubEnv('PATH', folder);
    const result = await askWhereToSave({
      title: 'Save $(it)',
      path: '/data/qr code.png',
      filters: [{ name: 'PNG', extensions: ['png'] }],
    });
    // Read on demand, because without any program the file is never written.
    return { result, args: () => readFileSync(called, 'utf8').split('\n') };
  }

  it('gets the title, the folder and the filters', async () => {
    const { result, args } = await askWith({ zenity: 'echo "/chosen/a b.png"' });
    expect(result).toEqual({ path: '/chosen/a b.png' });
    expect(args()).toEqual(
      expect.arrayContaining([
        '--title=Save $(it)',
        '--filename=/data/qr code.png',
        '--file-filter=PNG | *.png',
      ]),
    );
  });

  // Exit status 1 is the user's answer and must not bring up a second dialog, while 255 passes the
  // question on to kdialog.
  it.each([
    ['is cancelled', { zenity: 'exit 1', kdialog: 'echo /second' }, { path: null }],
    ['is broken', { zenity: 'exit 255', kdialog: 'echo /second' }, { path: '/second' }],
    ['is missing', {}, null],
  ])('that %s', async (_how, programs, expected) => {
    expect((await askWith(programs)).result).toEqual(expected);
  });
});

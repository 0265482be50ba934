import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, vi } from 'vitest';
import { findBrowsers } from './find-browser';

it.runIf(process.platform === 'linux')(
  'passes over a browser from a snap, however it is started, and a folder of that name',
  () => {
    const folder = temporaryFolder();
    const install = (path: string, script = 'exec /opt/browser "$@"') => {
      mkdirSync(join(folder, path, '..'), { recursive: true });
      writeFileSync(join(folder, path), `#!/bin/sh\n${script}\n`);
    };
    install('snap/bin/chromium');
    install('usr/bin/chromium-browser', 'exec /snap/bin/chromium "$@"');
    install('usr/bin/google-chrome');
    install('usr/bin/brave-browser');
    mkdirSync(join(folder, 'usr/bin/chromium'));
    vi.stubEnv('QUORVANDEL_BROWSER', '');
    vi.stubEnv('PATH', `${folder}/snap/bin:${folder}/usr/bin`);
    expect(findBrowsers()).toEqual(
      ['google-chrome', 'brave-browser'].map((name) => join(folder, 'usr/bin', name)),
    );
  },
);

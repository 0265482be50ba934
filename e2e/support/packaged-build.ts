import {
  copyFileSync,
  cpSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { afterAll, beforeAll, vi } from 'vitest';

/** The build setting as it appears in the page's script. Replacing it saves a second build. */
const NO_COLLECTOR = /\bcollector:(?:``|""|'')/g;

/**
 * Lays the application out as a release that reports to `collector`. Returns the root folder to
 * pass to `signedInAs`; call it before that.
 */
export function packagedBuild(collector: string): string {
  const root = mkdtempSync(join(tmpdir(), 'packaged-'));
  vi.stubGlobal('__ERROR_REPORTS__', { ...__ERROR_REPORTS__, collector });
  // A release checks for updates, and no test may leave this machine.
  vi.stubEnv('QUORVANDEL_RELEASE_URL', 'https://127.0.0.1:9');
  beforeAll(() => {
    copyFileSync('package.json', join(root, 'package.json'));
    cpSync('out/renderer', join(root, 'out/renderer'), { recursive: true });
    for (const folder of ['out/main', 'out/bridge', 'out/login'])
      symlinkSync(resolve(folder), join(root, folder), 'junction');
    const assets = join(root, 'out/renderer/assets');
    for (const name of readdirSync(assets).filter((each) => each.endsWith('.js'))) {
      const script = readFileSync(join(assets, name), 'utf8');
      writeFileSync(join(assets, name), script.replace(NO_COLLECTOR, `collector:"${collector}"`));
    }
  });
  afterAll(() => rmSync(root, { recursive: true, force: true, maxRetries: 20 }));
  return root;
}

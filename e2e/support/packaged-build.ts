import { copyFileSync, mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { build } from 'vite';
import { afterAll, beforeAll, vi } from 'vitest';
import { bundles } from '../../scripts/bundles';

/**
 * Lays the application out as a release that reports to `collector`. Returns the root folder to
 * pass to `signedInAs`; call it before that.
 */
export function packagedBuild(collector: string): string {
  const root = mkdtempSync(join(tmpdir(), 'packaged-'));
  const settings = { ...__ERROR_REPORTS__, collector };
  vi.stubGlobal('__ERROR_REPORTS__', settings);
  beforeAll(async () => {
    mkdirSync(join(root, 'out'));
    copyFileSync('package.json', join(root, 'package.json'));
    for (const folder of ['out/main', 'out/bridge', 'out/login'])
      symlinkSync(resolve(folder), join(root, folder), 'junction');
    const { renderer = {} } = bundles;
    await build({
      ...renderer,
      define: { ...renderer.define, __ERROR_REPORTS__: JSON.stringify(settings) },
      build: { ...renderer.build, outDir: join(root, 'out/renderer') },
    });
  });
  afterAll(() => rmSync(root, { recursive: true, force: true }));
  return root;
}

import { copyFileSync, mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { build, normalizePath, type Plugin } from 'vite';
import { afterAll, beforeAll } from 'vitest';
import { bundles } from '../../scripts/bundles';

/**
 * Builds the application's pages with one more module, which adds screens of a test's own. Returns
 * the root folder to pass to `signedInAs`; call it before that.
 */
export function withScreens(module: string): string {
  const root = mkdtempSync(join(tmpdir(), 'screens-'));
  const importsModule: Plugin = {
    name: 'imports-test-screens',
    transform: (code, id) =>
      id.endsWith('/renderer/src/main.tsx')
        ? { code: `import '${normalizePath(resolve(module))}';${code}`, map: null }
        : null,
  };
  beforeAll(async () => {
    mkdirSync(join(root, 'out'));
    copyFileSync('package.json', join(root, 'package.json'));
    for (const folder of ['src', 'out/bridge', 'out/login']) {
      symlinkSync(resolve(folder), join(root, folder), 'junction');
    }
    const { renderer = {} } = bundles;
    await build({
      ...renderer,
      plugins: [renderer.plugins, importsModule],
      build: { ...renderer.build, outDir: join(root, 'out/renderer') },
    });
  });
  afterAll(() => rmSync(root, { recursive: true, force: true }));
  return root;
}

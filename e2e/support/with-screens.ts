import { copyFileSync, mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { FlavorId } from '@shared/brand/brands';
import { build, type InlineConfig, normalizePath, type Plugin } from 'vite';
import { afterAll, beforeAll, vi } from 'vitest';
import { page } from '../../scripts/bundles';

/**
 * Builds the application's pages with one more module, which adds screens of a test's own. Returns
 * the root folder to pass to `signedInAs`; call it before that.
 */
export function withScreens(module: string): string {
  const importsModule: Plugin = {
    name: 'imports-test-screens',
    transform: (code, id) =>
      id.endsWith('/renderer/src/main.tsx')
        ? { code: `import '${normalizePath(resolve(module))}';${code}`, map: null }
        : null,
  };
  return withPagesBuilt({ plugins: [importsModule] });
}

/** The same for an application with both AI switches on, in its pages and its main process. */
export function withAi(flavor?: FlavorId): string {
  const surfaces = ['mcp', 'chat'];
  vi.stubGlobal('__AI_SURFACES__', surfaces);
  return withPagesBuilt({ define: { __AI_SURFACES__: JSON.stringify(surfaces) } }, flavor);
}

function withPagesBuilt({ plugins, define }: InlineConfig, flavor?: FlavorId): string {
  const root = mkdtempSync(join(tmpdir(), 'screens-'));
  beforeAll(async () => {
    mkdirSync(join(root, 'out'));
    copyFileSync('package.json', join(root, 'package.json'));
    for (const folder of ['src', 'resources', 'out/bridge', 'out/login']) {
      symlinkSync(resolve(folder), join(root, folder), 'junction');
    }
    const renderer = page('renderer', join(root, 'out/renderer'), flavor);
    await build({
      ...renderer,
      plugins: [renderer.plugins, plugins],
      define: { ...renderer.define, ...define },
    });
  });
  afterAll(() => rmSync(root, { recursive: true, force: true, maxRetries: 20 }));
  return root;
}

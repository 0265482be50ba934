/*
 * Builds a small application folder in the temporary directory, with two pages and a freshly
 * bundled bridge, and starts a desktop on it. A restart puts a new desktop into the same fixture,
 * so tests should read `desktop` from the fixture each time and not keep the old one.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { build } from 'vite';
import { aliases, flavorDefine } from '../../../scripts/bundles';
import { createChromiumDesktop } from '../../../src/main/platform/chromium/chromium-desktop';
import type { Desktop } from '../../../src/main/platform/desktop';
import { provideDisplay } from '../display';

export interface DesktopFixture {
  readonly desktop: Desktop;
  readonly userData: string;
  /** Ends the desktop and starts it again; what it kept on disk stays. */
  restart(): Promise<void>;
  /**
   * Ends the desktop first, then its display, and deletes the folder last, user data included.
   */
  release(): Promise<void>;
}

const page = `<!doctype html>
<html>
  <head><meta charset="utf-8"><title>Test page</title><script src="first.js"></script></head>
  <body><textarea id="text">some text</textarea></body>
</html>`;

/** What the very first script of the page finds. */
const firstScript = `
  window.atStart = { names: Object.getOwnPropertyNames(window), api: typeof window.api };
  window.received = [];
`;

/** The real desktop on a display of its own, with small pages in place of the application's. */
export async function openDesktop(): Promise<DesktopFixture> {
  const releaseDisplay = await provideDisplay();
  const root = await mkdtemp(join(tmpdir(), 'desktop-'));
  const write = async (path: string, content: string) => {
    await mkdir(dirname(join(root, path)), { recursive: true });
    await writeFile(join(root, path), content);
  };
  await Promise.all([
    write('package.json', '{"version": "1.2.3"}'),
    write('secret.txt', 'not for pages'),
    write('out/renderer/index.html', page),
    write('out/renderer/first.js', firstScript),
    write('out/login/index.html', page),
    write('out/login/first.js', firstScript),
    buildBridge(join(root, 'out/bridge')),
  ]);
  const userData = join(root, 'user-data');
  const start = async () => {
    const desktop = await createChromiumDesktop({ root, args: [], embedded: true });
    // Set before `ready`, and the same path on each start, which is how stored data outlasts a
    // restart.
    desktop.app.userData = userData;
    await desktop.app.ready();
    return desktop;
  };
  const end = async () => {
    // Looks up `fixture.desktop` when called, so after a restart it ends the current desktop and
    // not the first one.
    for (const window of fixture.desktop.windows.all()) window.destroy();
    await fixture.desktop.app.quit();
  };
  const fixture = {
    desktop: await start(),
    userData,
    async restart() {
      await end();
      fixture.desktop = await start();
    },
    async release() {
      await end();
      await releaseDisplay();
      // Retries, because a process that is just ending may still hold or write files there.
      await rm(root, { recursive: true, force: true, maxRetries: 20 });
    },
  };
  return fixture;
}

async function buildBridge(outDir: string): Promise<void> {
  // No configuration file is read, so the aliases and defines have to be passed in here. The
  // result is one self-contained script, `bridge.js`.
  await build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias: aliases },
    define: flavorDefine,
    build: {
      outDir,
      emptyOutDir: true,
      lib: {
        entry: join(import.meta.dirname, 'bridge.ts'),
        formats: ['iife'],
        name: 'bridge',
        fileName: () => 'bridge.js',
      },
    },
  });
}

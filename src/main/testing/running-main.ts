import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { asRecord } from '@shared/core/guards';
import { vi } from 'vitest';
import { type DemoServer, type DemoServerOptions, startDemoServer } from '../../../demo/server';
import { type AppPage, appPageAddress } from '../platform/page-address';
import { createStandInDesktop, type StandInDesktop } from '../platform/testing/stand-in-desktop';
import type { StandInWindow } from '../platform/testing/stand-in-windows';
import * as tablesRead from '../services/persistence/mirror/tables-read';
import type { CapturedLog } from './captured-log';

// Every run loads its modules anew, but shares this one: Node.js 20 carries each AsyncLocalStorage
// that was ever made from promise to promise, which makes every further start slower.
vi.doMock('../services/persistence/mirror/tables-read', () => tablesRead);

/** The whole main process on an in-memory desktop, beside a coaching server of its own. */
export interface RunningMain {
  readonly server: DemoServer;
  readonly desktop: StandInDesktop;
  readonly log: CapturedLog;
  ask(channel: string, ...args: unknown[]): Promise<unknown>;
  /** The window that shows this page, as soon as it exists. */
  shown(page: AppPage): Promise<StandInWindow>;
  windowsOf(page: AppPage): readonly StandInWindow[];
  /** Signs in with a password and waits until the mirror is filled and subscribed to changes. */
  signIn(role: string): Promise<StandInWindow>;
  signOut(): Promise<unknown>;
  release(): Promise<void>;
}

/** Starts it fresh, or where an earlier run left off: same server, files and secrets. */
export async function runMain(
  earlier?: RunningMain,
  demo?: DemoServerOptions,
  app?: Partial<Pick<StandInDesktop['app'], 'packaged'>>,
): Promise<RunningMain> {
  await earlier?.desktop.app.quit();
  // The earlier run's modules live on in this process: their timers must not push any more.
  if (earlier) (await import('../services/sdk/main-sdk-service')).mainSdkService.clear();
  vi.resetModules();
  const { captureLog } = await import('./captured-log');
  // Never released: logs from the shutdown would only be noise.
  const log = captureLog();
  const server = earlier?.server ?? (await startDemoServer(demo));
  // Read once, when the modules load.
  process.env.QUORVANDEL_API_URL = server.url;
  // A release checks for updates, and no test may leave this machine.
  if (app?.packaged) process.env.QUORVANDEL_RELEASE_URL = 'https://127.0.0.1:9';
  const folder = earlier?.desktop.app.paths.appData ?? mkdtempSync(join(tmpdir(), 'application-'));
  const desktop = createStandInDesktop();
  Object.assign(desktop.app, app);
  desktop.app.paths.appData = folder;
  // No page holds a draft, so each has saved at once.
  desktop.windows.onEvent = (window, { event, payload }) => {
    if (event === 'editor-save:request')
      void desktop.requests.invokeFrom(window, 'editor-save:complete', payload, true);
  };
  if (earlier) Object.assign(desktop, { credentialStore: earlier.desktop.credentialStore });
  const { startApplication } = await import('../application');
  await startApplication(desktop);

  const ask = (channel: string, ...args: unknown[]) => desktop.requests.invoke(channel, ...args);
  const windowsOf = (page: AppPage) =>
    desktop.windows.all().filter((window) => window.page.url === appPageAddress(page));
  const shown = (page: AppPage) =>
    vi.waitFor(() => {
      const [found] = windowsOf(page);
      if (!found) throw new Error(`No ${page} window yet`);
      return found;
    }, 20_000);
  return {
    server,
    desktop,
    log,
    ask,
    shown,
    windowsOf,
    async signIn(role) {
      const { email, password, userId } = server.account(role);
      const result = await ask('login', email, password);
      if (!(result instanceof Object) || !('success' in result && result.success))
        throw new Error(`No sign-in: ${JSON.stringify(result)}`);
      await ask('sync:startInitialSync');
      // Resolves as soon as the people are mirrored.
      await vi.waitFor(
        async () => {
          const status = asRecord(asRecord(await ask('sync:getStatus')).data);
          if (!status.initialSyncComplete) throw new Error('The mirror is not whole yet');
          if (!server.broker.deliversHintsTo(userId)) throw new Error('Not subscribed yet');
        },
        { timeout: 20_000, interval: 5 },
      );
      const window = await shown('window');
      desktop.requests.tellFrom(window, 'window:shellReady');
      return window;
    },
    signOut: () => ask('logout'),
    async release() {
      await desktop.app.quit();
      await server.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}

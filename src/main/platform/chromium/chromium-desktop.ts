import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { logger } from '@main/logger';
import type { Desktop } from '../desktop';
import { Emitter } from '../emitter';
import { FeedUpdater } from '../installation/feed-updater';
import { Installation } from '../installation/installation';
import { settleIn } from '../installation/settle-in';
import { RequestRouter } from '../request-router';
import { scheduleErasure } from './browser/browser-folder';
import { BrowserProcess } from './browser/browser-process';
import { loadCredentials } from './credentials';
import { findBrowsers } from './find-browser';
import { CarriedStorage } from './pages/carried-storage';
import { LocalResponses } from './pages/local-responses';
import { ApplicationLife, type Launch } from './system/application-life';
import { applicationRoot } from './system/application-paths';
import { MachinePower } from './system/machine-power';
import { machineResources } from './system/machine-resources';
import { networkOnline, onNetworkChange } from './system/network-links';
import { noEncryption } from './system/no-encryption';
import { outsidePrograms } from './system/outside-programs';
import { BrowserDialogs } from './windows/browser-dialogs';
import { ChromiumWindows } from './windows/chromium-windows';
import { PageNotifications } from './windows/page-notifications';
import { SharedPageStorage } from './windows/page-storage';

export interface ChromiumDesktopOptions extends Partial<Launch> {
  /**
   * For tests, which share their process with the desktop and decide when it ends: signals and
   * the last window mean nothing then. Others can use its windows through a port.
   */
  readonly embedded?: boolean;
}

/**
 * The desktop on windows of the machine's own browser, driven over its DevTools protocol.
 *
 *   browser/       the browser's process and the protocol it speaks
 *   windows/       its windows, and what is done by way of one: questions, notifications
 *   pages/         what a page is given, what it may reach and what it reports
 *   page-scripts/  small functions that run inside pages, sent there as text
 *   system/        the application's life, and what Node.js itself can do for it
 */
export async function createChromiumDesktop({
  root = applicationRoot(),
  args = process.argv.slice(2),
  appData,
  embedded = false,
}: ChromiumDesktopOptions = {}): Promise<Desktop> {
  const localResponses = new LocalResponses(root);
  const requests = new RequestRouter();
  const power = new MachinePower();
  const events = new Emitter<{ lost: undefined }>();
  const accelerators = new Map<string, () => void>();
  let browser: BrowserProcess | null = null;
  let sessionEnds = false;

  const life = new ApplicationLife(
    { root, args, appData },
    {
      start,
      windowsAgree: async () => sessionEnds || windows.agreeToClose(),
      end,
    },
  );
  const installation = Installation.around(root);
  let settled = Promise.resolve();
  const updater = installation && new FeedUpdater(installation, life, () => settled);
  const browserFolder = () => join(life.userData, 'browser');
  const storage = new CarriedStorage(() => join(life.userData, 'carried-storage.json'));
  const windows = new ChromiumWindows({
    storage,
    localResponses,
    requests,
    platform: life.platform,
    allowsDeveloperKeys: !life.packaged,
    onKeys: (chord) => accelerators.get(chord)?.(),
    onPresence: (user) => power.userChanged(user),
  });

  async function start(): Promise<void> {
    if (installation && !life.isSecond) settled = settleIn(installation, life.userData);
    const [bridgeScript, started] = await Promise.all([
      readFile(join(root, 'out/bridge/bridge.js'), 'utf8'),
      BrowserProcess.start({
        programs: findBrowsers(),
        folder: browserFolder(),
        automation: embedded,
      }),
    ]);
    browser = started;
    started.ended.then((reason) => {
      if (!life.quitting) {
        logger.warn('[Desktop] The browser has ended, and the windows with it:', reason);
        events.emit('lost', undefined);
      }
      return life.quit();
    });
    await windows.start(started, bridgeScript);
  }

  async function end(hangs: boolean): Promise<void> {
    power.stop();
    await browser?.end();
    storage.save();
    updater?.restartIfAsked();
    if (embedded) return;
    // A plain exit waits for every thread, and so for the same keyring prompt.
    if (hangs) process.kill(process.pid, 'SIGKILL');
    process.exit();
  }

  if (!embedded) {
    windows.onLastClosed(() => void life.quit());
    // Pages get no veto then, but the application still has them save.
    for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) {
      process.once(signal, () => {
        power.systemShutsDown();
        sessionEnds = true;
        void life.quit();
      });
    }
  }

  return {
    app: life,
    windows,
    requests,
    power,
    pageStorage: new SharedPageStorage(windows, {
      schedule: () => scheduleErasure(browserFolder()),
      cleared: () => storage.startOver(),
    }),
    dialogs: new BrowserDialogs(windows, life.paths.downloads),
    notifications: new PageNotifications(windows),
    outside: outsidePrograms,
    resources: machineResources(() => browser?.connection.browser),
    credentials: loadCredentials(),
    userEncryption: noEncryption,
    updater,
    onWindowsLost: (listener) => events.on('lost', listener),
    registerScheme: (scheme, handler) => localResponses.registerScheme(scheme, handler),
    registerAccelerator: (keys, action) => {
      accelerators.set(keys, action);
      return () => void accelerators.delete(keys);
    },
    networkOnline,
    onNetworkChange: (changed) => onNetworkChange(changed),
  };
}

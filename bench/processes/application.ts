/** The main process as a trainer runs it, with meters. Its argument is the folder of its data. */
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { setTimeout as wait } from 'node:timers/promises';
import { startApplication } from '@main/application';
import { setLogSink } from '@main/logger';
import { createChromiumDesktop } from '@main/platform/chromium/chromium-desktop';
import { offerCommands } from '../measuring/own-process';

/** Only a request that is never replied to reaches it. */
const REPLY_PATIENCE_MS = 180_000;

const scans: string[] = [];
setLogSink(({ level, message, values }) => {
  if (level === 'error') console.error(message, ...values);
  if (message.includes('A query scans all of')) scans.push(message);
});
const delays = monitorEventLoopDelay({ resolution: 1 });
const desktop = await createChromiumDesktop({ embedded: true, args: [], appData: process.argv[2] });
const openRequests = new Map<Promise<unknown>, string>();
const handle = desktop.requests.handle.bind(desktop.requests);
desktop.requests.handle = (channel, handler) =>
  handle(channel, (...request) => {
    const reply = (async () => handler(...request))();
    openRequests.set(reply, channel);
    return reply.finally(() => openRequests.delete(reply));
  });
await startApplication(desktop);
delays.enable();
// Only now, since the application loads its larger part while the browser starts.
const { preparePortfolio } = await import('@main/services/analytics/portfolio/prepare-portfolio');
const { sdkSyncService } = await import('@main/services/sync/sdk-sync-service');
const { mainWindowRef } = await import('@main/windows/main-window');

const commands = {
  userData: () => desktop.app.userData,
  synchronize: () => sdkSyncService.performInitialSync(),
  preparePortfolio: () => preparePortfolio(),
  evaluate: (script: string) => mainWindowRef()?.page.evaluate(script),
  openTab: (tab: object) => mainWindowRef()?.page.send('tab:open', tab),
  /** Waits for the replies that pages still expect, and returns their number. */
  async finishRequests() {
    const late = wait(REPLY_PATIENCE_MS, undefined, { ref: false }).then(() => {
      throw new Error(`There is still no reply to ${[...openRequests.values()].join(', ')}`);
    });
    return (await Promise.race([Promise.allSettled(openRequests.keys()), late])).length;
  },

  /** In milliseconds, since the last call. */
  takeLongestStall() {
    const longest = delays.max / 1e6;
    delays.reset();
    return longest;
  },
  takeScans: () => scans.splice(0),
  peakMegabytes: () => process.resourceUsage().maxRSS / 1024,
};

export type Application = typeof commands;
offerCommands(commands, () => desktop.app.quit());

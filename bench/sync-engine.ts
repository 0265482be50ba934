/** The first synchronisation of the large company, and a background pass that finds nothing new. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as sleep } from 'node:timers/promises';
import type { StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import type { Figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';

/**
 * A request is late when its answer comes more than this long after it was due.
 */
const RESPONSE_BUDGET_MS = 50;
const QUIET_PASS_REQUESTS = 2;
const ASK_EVERY_MS = 5;

/**
 * Crosses from one process to another as a message, so it holds plain strings only.
 */
interface Served {
  readonly url: string;
  readonly email: string;
  readonly password: string;
}

/** Runs in a process of its own, so that the server's work doesn't count as ours. */
export async function serve(): Promise<Served> {
  // Imported here and not at the top, so that the measuring process can load this module without
  // loading the server.
  const { startDemoServer } = await import('../demo/server');
  const server = await startDemoServer({ size: 'large', remember: 10 });
  return { url: server.url, ...server.account('owner') };
}

/** From the moment when each request was due, so that a blocked loop counts in full. */
async function responseTimes({ requests }: StandInDesktop, until: Promise<unknown>) {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  // Ends the loop on failure as well as on success, and keeps a rejection from going unhandled
  // meanwhile. The `await until` after the loop then passes the error on.
  until.then(end, end);
  const times: number[] = [];
  while (!isOver) {
    // If the loop is blocked for 85 ms from here, the request goes out 80 ms after it was due, and
    // those 80 ms count. A clock started just before the request would miss them.
    const due = performance.now() + ASK_EVERY_MS;
    await sleep(ASK_EVERY_MS);
    await requests.invoke('sync:getStatus');
    times.push(performance.now() - due);
  }
  await until;
  // Ascending, so the caller finds the slowest time at the end. Without the comparison, numbers
  // would be sorted as text, with 100 before 20.
  return times.sort((a, b) => a - b);
}

async function requestsOf(work: () => Promise<void>): Promise<URL[]> {
  const { fetch } = globalThis;
  const sent: URL[] = [];
  // Notes each address and passes the request on unchanged, so the pass still talks to the real
  // server.
  globalThis.fetch = (address, init) => {
    sent.push(new URL(String(address)));
    return fetch(address, init);
  };
  await work();
  globalThis.fetch = fetch;
  return sent.filter(({ pathname }) => /\/sync\//.test(pathname) && !/diagnostics/.test(pathname));
}

async function measure(desktop: StandInDesktop, { url, email, password }: Served) {
  // Read once, when the modules load.
  process.env.QUORVANDEL_API_URL = url;
  desktop.app.paths.appData = desktop.app.userData;
  const { startApplication } = await import('@main/application');
  const { sdkSyncService } = await import('@main/services/sync/sdk-sync-service');
  await startApplication(desktop);
  await desktop.requests.invoke('login', email, password);
  const startedAt = performance.now();
  // The synchronisation starts as this argument is evaluated; the status requests then run beside
  // it until its promise settles.
  const times = await responseTimes(desktop, sdkSyncService.performInitialSync());
  const seconds = (performance.now() - startedAt) / 1000;
  const slowest = times.at(-1) ?? 0;
  const late = times.filter((time) => time > RESPONSE_BUDGET_MS).length;

  // The first pass still picks up what changed during the download.
  while ((await sdkSyncService.runBackgroundSync()) === 'skipped') await sleep(100);
  const sent = await requestsOf(async () => {
    const outcome = await sdkSyncService.runBackgroundSync();
    // A pass that broke off could send fewer requests and look better than a complete one.
    if (outcome !== 'complete') throw new Error(`The quiet pass was ${outcome}`);
  });
  await desktop.app.quit();
  return [
    {
      name: 'slowest response during the large first sync',
      ratio: slowest / RESPONSE_BUDGET_MS,
      limit: 1,
      note: `${slowest.toFixed(0)} ms of ${RESPONSE_BUDGET_MS} ms; ${late} of ${times.length} late in ${seconds.toFixed(0)} s`,
    },
    {
      name: 'requests of a pass with nothing to do',
      ratio: sent.length / QUIET_PASS_REQUESTS,
      limit: 1,
      note: `${sent.length} of ${QUIET_PASS_REQUESTS}`,
    },
  ];
}

export async function run(): Promise<readonly Figure[]> {
  // The child imports this same module by its address, starts the server and sends back where it
  // can be reached. When the channel to the parent closes, it exits, so no server outlives the
  // run.
  const script = `import { serve } from '${import.meta.url}'; process.send(await serve());
    process.on('disconnect', () => process.exit());`;
  // The fourth entry opens the channel that `process.send` needs. Errors of the child still reach
  // this terminal, while its normal output is dropped.
  const server = spawn(process.execPath, ['--input-type=module', '--eval', script], {
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  });
  try {
    // Waits for the child's only message, and rejects if the process can't be started.
    const [served] = await once(server, 'message');
    return await onStandInDesktop((desktop) => measure(desktop, served));
  } finally {
    // Runs after a failed measurement too, so the server is stopped in either case.
    server.kill();
  }
}

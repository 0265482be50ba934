/** What measuring costs a request and a query, and how fast a backlog of spans leaves. */

import { join } from 'node:path';
import type { StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { registerSdkEntityHandlers } from '@main/services/ipc/entity-handlers';
import {
  startDesktopPerformance,
  stopDesktopPerformance,
} from '@main/services/performance/desktop-performance';
import { watchdogThread } from '@main/services/performance/watchdog/link';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { KindQueue } from '@main/services/telemetry/outbox/kind-queue';
import { BUILT_IN_KINDS } from '@main/services/telemetry/outbox/kinds';
import { activeStore } from '@main/services/telemetry/outbox/store';
import { startCollector } from '../e2e/support/collector';
import { type Figure, figure, withinStall } from './measuring/figure';
import { noteText } from './measuring/notes';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { longestStall, median, milliseconds } from './measuring/times';

const CALLS = 10_000;
const ROUNDS = 5;
const SPANS = 5_000;
/**
 * One id serves as user, company, client and note, so the row stored in run is the one that both
 * kinds of read ask for.
 */
const ID = '00000001-0000-4000-8000-000000000001';

/**
 * Times the same 10,000 calls without and with telemetry in each round. Alternating the two
 * spreads a slow drift of the machine over both sides, and the medians drop a single outlier.
 */
async function onAndOff(desktop: StandInDesktop, name: string, call: () => unknown, limit: number) {
  const all = async () => {
    // One call at a time: each is awaited before the next begins. A synchronous call pays for the
    // await as well, but equally on both sides.
    for (let done = 0; done < CALLS; done++) await call();
  };
  const times = { on: [] as number[], off: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    times.off.push(await milliseconds(all));
    startDesktopPerformance({
      enabled: true,
      directory: join(desktop.app.userData, 'performance'),
      spawnWatchdog: watchdogThread(join(import.meta.dirname, '../main/watchdog.js')),
      logicalProcessors: 1,
      sampleProcesses: async () => [],
      sampleSystemMemory: () => desktop.resources.memory(),
    });
    times.on.push(await milliseconds(all));
    // Must come before the next round, whose first half counts as the time without telemetry.
    // Starting and stopping both lie outside the timed calls.
    stopDesktopPerformance();
  }
  const compared = { ours: median(times.on), bare: median(times.off) };
  return figure(`10,000 ${name} with telemetry on`, compared, { limit, bare: 'off' });
}

async function backlog(): Promise<Figure> {
  const server = await startCollector();
  const spec = BUILT_IN_KINDS.find(({ kind }) => kind === 'staff_time');
  if (!spec) throw new Error('No kind for staff time');
  const queue = new KindQueue(spec, activeStore, {
    getUserId: () => ID,
    getAccessToken: async () => 'token',
    getApiBaseUrl: () => new URL(server.address).origin,
  });
  const span = {
    feature_area: 'analytics',
    client_id: ID,
    started_at: new Date().toISOString(),
    duration_seconds: 60,
  };
  // The first request of a process loads the HTTP client.
  await queue.enqueue([span]);
  await queue.flush();
  // Set from inside the callback, because longestStall hands back only the stall and the note
  // below needs both durations.
  let [queueing, sending] = [0, 0];
  const stall = await longestStall(async () => {
    // The array holds the same span object 5,000 times, so hardly any of the time goes into making
    // the data.
    queueing = await milliseconds(() => queue.enqueue(Array(SPANS).fill(span)));
    sending = await milliseconds(() => queue.flush());
  });
  server.close();
  // A flush that returns with spans still stored would make the sending look faster than it is, so
  // leftovers void the measurement.
  if (activeStore.count(spec.kind) > 0) throw new Error('Spans were left behind');
  const line = withinStall('longest stall while 5,000 spans are queued and sent', stall);
  return {
    ...line,
    note: `${line.note}; queued in ${queueing.toFixed(0)} ms, sent in ${sending.toFixed(0)} ms`,
  };
}

export const run = (): Promise<readonly Figure[]> =>
  onStandInDesktop(async (desktop) => {
    desktop.windows.add();
    mainSdkService.setUserId(ID);
    mainSdkService.setCompanyId(ID);
    await mainSdkService.initialize({ authToken: 'token', userRoles: ['owner'] });
    registerSdkEntityHandlers();
    sdkStorage.storeServerRows('client_notes', [
      {
        id: ID,
        company_id: ID,
        user_id: ID,
        content: noteText(1),
        deleted_at: null,
        updated_at: new Date().toISOString(),
      },
    ]);
    // The elements are awaited from left to right, so no measurement overlaps another.
    const figures = [
      await onAndOff(
        desktop,
        'bridge requests',
        () => desktop.requests.invoke('clientNotes:get', ID),
        1.5,
      ),
      await onAndOff(desktop, 'store reads', () => sdkStorage.getRowById('client_notes', ID), 2),
      await backlog(),
    ];
    // Only after the last figure, since the requests and reads above need both the service and the
    // open store.
    mainSdkService.clear();
    sdkStorage.close();
    return figures;
  });

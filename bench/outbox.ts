/**
 * What it costs to have worked offline for long, on an encrypted file as the application uses it.
 * The server answers within the process, so that only this side is measured.
 */
import { join } from 'node:path';
import { openConnection } from '@main/services/persistence/mirror/open-connection';
import { SdkStorageService } from '@main/services/persistence/sdk-storage';
import { Chance } from '@main/services/sdk/offline/simulation/chance';
import { Device } from '@main/services/sdk/offline/simulation/device';
import { ModelServer } from '@main/services/sdk/offline/simulation/model-server';
import { WorldTime } from '@main/services/sdk/offline/simulation/world-time';
import { type Figure, figure } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { type Comparison, median, milliseconds } from './measuring/times';

const EDITS = 5000;
const TABLE = 'tasks';
const LIMIT = 3;

/** The end of a series against its beginning. */
const growth = (times: readonly number[], count: number): Comparison => ({
  ours: median(times.slice(-count)),
  bare: median(times.slice(0, count)),
});

async function openDevice(folder: string) {
  const store = new SdkStorageService(async () => openConnection(join(folder, 'mirror.db'), 'key'));
  await store.initialize();
  const time = new WorldTime();
  const server = new ModelServer(() => time.now());
  const world = { time, server, chance: new Chance(1), tables: [TABLE] };
  const device = new Device('Anna', { userId: 'anna', companyId: 'company' }, store, world);
  await device.start();
  return { device, server, store, time };
}

async function measure(folder: string): Promise<readonly Figure[]> {
  const { device, server, store, time } = await openDevice(folder);
  const ids = Array.from({ length: EDITS }, (_, at) => `task ${at}`);
  const created = new Date(time.now()).toISOString();
  const rows = ids.map((id) => ({ id, title: id, status: 'open', updated_at: created }));
  store.storeRows(TABLE, rows);
  for (const row of rows) server.rows(TABLE).set(row.id, row);

  device.network.online = false;
  const edits: number[] = [];
  for (const id of ids) {
    // Time enough for each edit to look for the server by itself.
    await time.pass(2000);
    const started = performance.now();
    await device.repo(TABLE).update(id, { title: `${id}, edited on the train` });
    await time.settle();
    edits.push(performance.now() - started);
  }

  device.network.online = true;
  const batches: number[] = [];
  let last = performance.now();
  const push = server.push.bind(server);
  server.push = (mutations, from) => {
    const arrived = performance.now();
    batches.push((arrived - last) / mutations.length);
    const answer = push(mutations, from);
    last = performance.now();
    return answer;
  };
  const drain = await milliseconds(() => time.finish(device.service.drainOutbox('background')));
  device.crash();
  store.close();
  if (server.applied.length !== EDITS) throw new Error('The drain has left edits behind');
  // The first request carries a single change: it asks whether the server is there again.
  const sent = figure('a change sent last', growth(batches.slice(1), 5), {
    limit: LIMIT,
    bare: 'at first',
  });
  return [
    figure('an edit after 5,000 others offline', growth(edits, 100), {
      limit: LIMIT,
      bare: 'at first',
    }),
    { ...sent, note: `${sent.note}; all ${EDITS} in ${drain.toFixed(0)} ms` },
  ];
}

export const run = () => onStandInDesktop(({ app }) => measure(app.userData));

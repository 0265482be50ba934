/**
 * What it costs to have worked offline for long, on an encrypted file as the application uses it.
 * The server responds within the process, so that only this side is measured.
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
import { compare, median } from './measuring/times';

const WAITING = 5000;
const ROUNDS = 1000;
const TABLE = 'tasks';

/** Somebody with enough tasks to edit, beside a server that knows them as well. */
async function openDevice(file: string) {
  const store = new SdkStorageService(async () => ({ db: openConnection(file, 'key') }));
  await store.initialize();
  const time = new WorldTime();
  const server = new ModelServer(() => time.now());
  const world = { time, server, chance: new Chance(1), tables: [TABLE] };
  const device = new Device('Anna', { userId: 'anna', companyId: 'company' }, store, world);
  await device.start();
  const updated_at = new Date(time.now()).toISOString();
  const rows = Array.from({ length: WAITING + ROUNDS }, (_, at) => ({
    id: `task ${at}`,
    status: 'open',
    updated_at,
  }));
  store.storeRows(TABLE, rows);
  for (const row of rows) server.rows(TABLE).set(row.id, row);
  device.network.online = false;

  return {
    /** Time enough for the next edit to probe the server on its own. */
    pause: () => time.pass(2000),
    async edit(at: number) {
      await device.repo(TABLE).update(`task ${at}`, { title: 'Edited on the train' });
      await time.settle();
    },
    /** Sends all edits; returns the typical milliseconds of one. */
    async drain(edits: number): Promise<number> {
      device.network.online = true;
      const times: number[] = [];
      let last = performance.now();
      const push = server.push.bind(server);
      server.push = (mutations, from) => {
        times.push((performance.now() - last) / mutations.length);
        const response = push(mutations, from);
        last = performance.now();
        return response;
      };
      await time.finish(device.service.drainOutbox('background'));
      device.crash();
      store.close();
      if (server.applied.length !== edits) throw new Error('The drain has left edits behind');
      // The first request carries a single change: it probes whether the server is back.
      return median(times.slice(1));
    },
  };
}

async function measure(folder: string): Promise<readonly Figure[]> {
  const long = await openDevice(join(folder, 'long.db'));
  const short = await openDevice(join(folder, 'short.db'));
  for (let at = 0; at < WAITING; at += 1) {
    await long.pause();
    await long.edit(at);
  }
  const edits = await compare(
    ROUNDS,
    (round) => long.edit(WAITING + round),
    (round) => short.edit(round),
    () => Promise.all([long.pause(), short.pause()]),
  );
  const sent = { ours: await long.drain(WAITING + ROUNDS), bare: await short.drain(ROUNDS) };
  return [
    figure('an edit with 5,000 others waiting', edits, { limit: 2, bare: 'with few' }),
    figure('sending one of 6,000 changes', sent, { limit: 3, bare: 'of 1,000' }),
  ];
}

export const run = () => onStandInDesktop(({ app }) => measure(app.userData));

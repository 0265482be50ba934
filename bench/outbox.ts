/**
 * What it costs to have worked offline for long: the last of 5,000 edits of one table over the
 * first, and the end of the drain over its beginning, on an encrypted file as the application
 * uses it. The server answers within the process, so that only this side is measured.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setLogSink } from '@main/services/logger';
import { openConnection } from '@main/services/persistence/mirror/open-connection';
import { SdkStorageService } from '@main/services/persistence/sdk-storage';
import { Chance } from '@main/services/sdk/offline/simulation/chance';
import { Device } from '@main/services/sdk/offline/simulation/device';
import { ModelServer } from '@main/services/sdk/offline/simulation/model-server';
import { WorldTime } from '@main/services/sdk/offline/simulation/world-time';

interface Figure {
  readonly name: string;
  readonly ratio: number;
  readonly limit: number;
  readonly note?: string;
}

const EDITS = 5000;
const TABLE = 'tasks';
const LIMIT = 3;

const middle = (times: readonly number[]): number =>
  times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? 0;

/** The end of a series against its beginning, by the middle of a hundred each. */
const growth = (times: readonly number[], count = 100): number =>
  middle(times.slice(-count)) / middle(times.slice(0, count));

const ms = (time: number): string => `${time.toFixed(1)} ms`;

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
  const started = performance.now();
  await time.finish(device.service.drainOutbox('background'));
  const drained = performance.now() - started;
  device.crash();
  store.close();
  if (server.applied.length !== EDITS) throw new Error('The drain has left edits behind');
  // The first request carries a single change: it asks whether the server is there again.
  const full = batches.slice(1);
  return [
    {
      name: `edit ${EDITS} of one table while offline, over the first`,
      ratio: growth(edits),
      limit: LIMIT,
      note: `${ms(middle(edits.slice(0, 100)))} at first, ${ms(middle(edits.slice(-100)))} in the end`,
    },
    {
      name: `a change at the end of the drain, over one at its beginning`,
      ratio: growth(full, 5),
      limit: LIMIT,
      note: `${EDITS} changes in ${ms(drained)}`,
    },
  ];
}

export async function run(): Promise<readonly Figure[]> {
  const release = setLogSink(() => undefined);
  const folder = mkdtempSync(join(tmpdir(), 'outbox-'));
  try {
    return await measure(folder);
  } finally {
    release();
    rmSync(folder, { recursive: true, force: true });
  }
}

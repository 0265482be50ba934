/*
 * Gives each test a freshly started device with its own store, simulated server, captured log and
 * clock, and takes them down afterwards. The device and the server run on the same WorldTime, so a
 * test decides when anything happens by moving that clock. The object handed to the test file is
 * made once, before a test has run, so its getters look up the current device on every access.
 */
import { type CapturedLog, captureLog } from '@main/testing/captured-log';
import { afterEach, beforeEach } from 'vitest';
import type { MirrorRow, SdkStorageService } from '../../../persistence/sdk-storage';
import { openTestStore } from '../../../persistence/testing/open-test-store';
import { Chance } from '../simulation/chance';
import { Device } from '../simulation/device';
import { ModelServer } from '../simulation/model-server';
import { WorldTime } from '../simulation/world-time';

export const USER = '10000000-0000-4000-a000-000000000001';
export const COMPANY = '20000000-0000-4000-a000-000000000001';

export interface TestDevice {
  readonly time: WorldTime;
  readonly server: ModelServer;
  readonly device: Device;
  readonly store: SdkStorageService;
  readonly log: CapturedLog;
}

async function startDevice(): Promise<TestDevice> {
  // The log is captured before the store opens and the device starts, so that it is in place for
  // both.
  const log = captureLog();
  const time = new WorldTime();
  const server = new ModelServer(() => time.now());
  const store = await openTestStore();
  const person = { userId: USER, companyId: COMPANY };
  const world = { time, server, chance: new Chance(1), tables: [] };
  const device = new Device('Anna', person, store, world);
  await device.start();
  return { time, server, device, store, log };
}

/** Gives every test one signed-in computer and a server that behaves unless told otherwise. */
export function eachDevice() {
  let current: TestDevice | null = null;
  beforeEach(async () => {
    current = await startDevice();
  });
  afterEach(() => {
    // The device goes down before the store it works on is closed.
    current?.device.crash();
    current?.store.close();
    current?.log.release();
    current = null;
  });
  const now = (): TestDevice => {
    if (!current) throw new Error('The device runs only within a test');
    return current;
  };
  // Destructure this only within a test: at the top level of a test file the getters would run
  // before beforeEach and throw.
  return {
    get device() {
      return now().device;
    },
    get server() {
      return now().server;
    },
    get store() {
      return now().store;
    },
    get log() {
      return now().log;
    },
    get time() {
      return now().time;
    },
    repo: (table: string) => now().device.repo(table),
    /** The payloads of an event, oldest first. */
    heard: (event: string) =>
      now()
        .device.announcements.filter((announcement) => announcement.event === event)
        .map(({ payload }) => payload),
    /** What waits for the server, as it is stored. */
    queued: (table: string): MirrorRow[] =>
      now()
        .store.getRows('_pending_changes')
        .filter((row) => row.table_name === table)
        .flatMap((row) => JSON.parse(String(row.changes))),
  };
}

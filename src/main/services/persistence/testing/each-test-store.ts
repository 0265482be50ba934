/*
 * Holds the current test's store and log in variables that one hook fills before a test and
 * another empties after it. The returned getters look them up at each access, so read `store`,
 * `log` and `db` inside a test: outside one they throw.
 */
import { type CapturedLog, captureLog } from '@main/testing/captured-log';
import { afterEach, beforeEach } from 'vitest';
import type { SdkStorageService, StoreDatabase } from '../sdk-storage';
import { openTestStore } from './open-test-store';

function present<T>(value: T | null): T {
  if (value === null) throw new Error('The store is open only within a test');
  return value;
}

/** Gives every test of a file an empty store of its own, and keeps its log lines. */
export function eachTestStore() {
  let store: SdkStorageService | null = null;
  let log: CapturedLog | null = null;

  beforeEach(async () => {
    log = captureLog();
    store = await openTestStore();
  });

  afterEach(() => {
    // The store closes while its log lines are still being captured.
    store?.close();
    log?.release();
    store = null;
    log = null;
  });

  return {
    get store(): SdkStorageService {
      return present(store);
    },
    get log(): CapturedLog {
      return present(log);
    },
    get db(): StoreDatabase {
      return present(present(store).connection);
    },
  };
}

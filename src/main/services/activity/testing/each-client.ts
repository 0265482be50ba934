import { testId } from '@main/testing/test-id';
import type { TableName } from '@shared/sdk/schema/tables';
import { beforeEach } from 'vitest';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import { clientFrame } from '../client-frame';

export const [CLIENT, CONTRACT, COMPANY] = [testId(9001), testId(9002), testId(9003)];

/** Wednesday, 12 August 2026, at 21:00 in Denver; in UTC it is Thursday already. */
const NOW = Date.parse('2026-08-13T03:00:00Z');

/** Gives every test an empty mirror with one client, who lives in Denver. */
export function eachClient() {
  const test = eachTestStore();
  let lastId = 10_000;
  function given(table: TableName, ...rows: readonly object[]): void {
    const whole = rows.map((row) => ({ id: testId(++lastId), user_id: CLIENT, ...row }));
    test.store.storeRows(table, whole);
  }
  beforeEach(() => given('profiles', { id: CLIENT, timezone: 'America/Denver' }));
  return {
    given,
    mirror: test,
    frame: () => clientFrame(new MirrorReader(test.store), CLIENT, NOW),
  };
}

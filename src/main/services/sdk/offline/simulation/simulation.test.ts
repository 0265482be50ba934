import { captureLog } from '@main/testing/captured-log';
import { afterAll, expect, it } from 'vitest';
import { runHistory } from './history';

const log = captureLog();
afterAll(() => log.release());

/** A quick sample; `main.ts` runs any number. A seed always gives the same history. */
const HISTORIES = 200;

it('loses no edit, whatever the server, the network or the machine does', async () => {
  for (let seed = 1; seed <= HISTORIES; seed++) {
    expect(await runHistory(seed), `seed ${seed}`).toEqual([]);
  }
}, 600_000);

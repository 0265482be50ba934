import { join } from 'node:path';
import { startProcess } from '../measuring/own-process';
import { type Comparison, median } from '../measuring/times';
import type { Application } from '../processes/application';

const ROUNDS = 5;

/** Runs in the page: resolves once the list of clients has been drawn. */
async function untilClientsShow(): Promise<void> {
  const GIVE_UP_MS = 120_000;
  do {
    await new Promise(requestAnimationFrame);
    if (performance.now() > GIVE_UP_MS) throw new Error('The list of clients has not opened');
  } while (!document.querySelector('main [data-row]'));
}

async function timeApplication(home: string): Promise<number> {
  const start = performance.now();
  const main = await startProcess<Application>('application', home);
  await main.call('evaluate', `(${untilClientsShow})()`);
  const time = performance.now() - start;
  await main.end();
  return time;
}

async function timeEmptyWindow(home: string): Promise<number> {
  const start = performance.now();
  const main = await startProcess('empty-window', join(home, 'empty'));
  const time = performance.now() - start;
  await main.end();
  return time;
}

/** Both from the start of their process. The application was left with the list of clients open. */
export async function compareStarts(home: string): Promise<Comparison> {
  // The browser sets a new folder up on its first start.
  await timeEmptyWindow(home);
  const ours: number[] = [];
  const bare: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    ours.push(await timeApplication(home));
    bare.push(await timeEmptyWindow(home));
  }
  return { ours: median(ours), bare: median(bare) };
}

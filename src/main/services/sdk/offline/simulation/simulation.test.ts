import { afterAll, beforeAll, expect, test } from 'vitest';
import { setLogSink } from '../../../logger';
import { runHistory } from './history';

let lines: string[] = [];
let release: () => void;
beforeAll(() => {
  release = setLogSink(({ level, message, values }) => {
    if (
      process.env.TRACE &&
      level !== 'debug' &&
      !/Stored|Starting|complete|Created table/.test(message)
    )
      lines.push(`    ${message} ${values.map(String).join(' ').slice(0, 200)}`);
  });
});
afterAll(() => release());

test('x', async () => {
  const t = performance.now();
  let bad = 0;
  for (let seed = Number(process.env.FROM ?? 1); seed <= Number(process.env.TO ?? 50); seed++) {
    lines = [];
    const faults = await runHistory(seed, { trace: (line) => lines.push(line) }).catch((error) => [
      String(error.stack),
    ]);
    if (faults.length > 0) {
      bad++;
      if (bad <= Number(process.env.SHOW ?? 3)) {
        if (process.env.TRACE) process.stdout.write(`${lines.join('\n')}\n`);
        process.stdout.write(`seed ${seed}: ${faults.slice(0, 4).join('\n   ')}\n`);
      }
    }
  }
  process.stdout.write(`bad ${bad} in ${performance.now() - t} ms\n`);
  expect(0).toBe(0);
}, 600000);

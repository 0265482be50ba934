/**
 * Runs many simulated histories over several processes: as many as `QUORVANDEL_HISTORIES` says, in
 * `QUORVANDEL_PROCESSES`. With `QUORVANDEL_SEED` alone it repeats one history, and prints it step
 * by step with `QUORVANDEL_TRACE=1`.
 */
import { fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { setLogSink } from '@main/logger';
import { runHistory } from './history';

/**
 * A run of consecutive seeds: first 5 and count 3 mean 5, 6 and 7. It travels to the child process
 * as JSON in an environment variable.
 */
interface Share {
  readonly first: number;
  readonly count: number;
}

interface Report {
  readonly seed: number;
  readonly faults: readonly string[];
}

/**
 * The default applies only if the variable is not set at all; text that isn't a number becomes
 * NaN.
 */
const numberFrom = (name: string, otherwise: number): number =>
  Number(process.env[name] ?? otherwise);

/** One process's share; returns how many histories went wrong. */
async function runShare({ first, count }: Share, report: (report: Report) => void) {
  const tracing = process.env.QUORVANDEL_TRACE === '1';
  // Without tracing the sink drops all log messages, errors included, so that only reports are
  // printed.
  setLogSink(({ level, message, values }) => {
    if (tracing && level !== 'debug') console.log(`    ${message}`, ...values.map(String));
  });
  const trace = tracing ? (line: string) => console.log(line) : undefined;
  for (let seed = first; seed < first + count; seed++) {
    // A thrown error becomes a fault with its stack, so the remaining seeds of the share still
    // run.
    const faults = await runHistory(seed, trace ? { trace } : {}).catch((error: Error) => [
      error.stack ?? String(error),
    ]);
    if (faults.length > 0) report({ seed, faults });
  }
}

function runAll(first: number, count: number, processes: number): void {
  if (count > 1000) console.log(`Running ${count} histories, which takes some minutes …`);
  const started = performance.now();
  // Rounded up, so the last share can be smaller: 10 histories in 4 processes become 3, 3, 3 and
  // 1.
  const each = Math.ceil(count / processes);
  let broken = 0;
  let running = 0;
  for (let share = first; share < first + count; share += each) {
    const child = fork(fileURLToPath(import.meta.url), {
      env: {
        ...process.env,
        QUORVANDEL_SHARE: JSON.stringify({
          first: share,
          count: Math.min(each, first + count - share),
        }),
      },
    });
    running += 1;
    child.on('message', (report: Report) => {
      broken += 1;
      console.log(`seed ${report.seed}:\n  ${report.faults.join('\n  ')}`);
    });
    child.on('exit', (code) => {
      running -= 1;
      // A process that ends badly counts as one more failure, in addition to what it reported
      // before. The last one to exit prints the summary.
      if (code !== 0) broken += 1;
      if (running > 0) return;
      if (broken > 0) console.log('Replay: QUORVANDEL_SEED=<seed> QUORVANDEL_TRACE=1');
      const seconds = ((performance.now() - started) / 1000).toFixed(0);
      console.log(`${count} histories from seed ${first} in ${seconds} s, ${broken} went wrong`);
      process.exitCode = broken > 0 ? 1 : 0;
    });
  }
}

const share = process.env.QUORVANDEL_SHARE;
// Children run this same module; the variable set by `runAll` sends them into this branch.
if (share) {
  await runShare(JSON.parse(share), (report) => process.send?.(report));
  process.disconnect?.();
} else {
  // A given seed without a count means one history, and the minimum below then starts a single
  // process.
  const count = numberFrom('QUORVANDEL_HISTORIES', process.env.QUORVANDEL_SEED ? 1 : 10_000);
  runAll(
    numberFrom('QUORVANDEL_SEED', 1),
    count,
    Math.min(count, numberFrom('QUORVANDEL_PROCESSES', availableParallelism())),
  );
}

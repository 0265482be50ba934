import type { Release } from '@shared/core/release';
import { reportException, reportMessage } from '../services/performance/error-reports/reporting';
import type { BoundedFileLog } from './bounded-file-log';
import { formatFileLog } from './file-line';
import { type ConsoleLevel, logRingBuffer } from './ring-buffer';

const LEVELS: readonly ConsoleLevel[] = ['log', 'info', 'warn', 'error', 'debug'];

type Output = (...args: unknown[]) => void;

/** Copies console output to `also`. The line is written even if `also` throws. */
function tee(level: ConsoleLevel, also: Output): Release {
  const previous: Output = console[level];
  const output: Output = (...args) => {
    try {
      also(...args);
    } catch {
      // Logging never fails its caller.
    }
    previous.apply(console, args);
  };
  console[level] = output;
  return () => {
    if (console[level] === output) console[level] = previous;
  };
}

let captured = false;

/** Keeps every console line in the ring buffer and in the log files. Call once per process. */
export function installConsoleTee(file: BoundedFileLog | null): Release {
  if (captured) return () => {};
  captured = true;
  const releases = LEVELS.map((level) =>
    tee(level, (...args) => {
      file?.write(level, args);
      logRingBuffer.push({
        ts: new Date().toISOString(),
        level,
        source: 'main',
        message: formatFileLog(args),
      });
    }),
  );
  return () => {
    captured = false;
    for (const release of releases) release();
  };
}

/** Error lines become error reports. */
export function relayConsoleErrors(): Release {
  const tags = { source: 'console.error' };
  return tee('error', (...args) => {
    const failure = args.find((arg) => arg instanceof Error);
    if (failure) reportException(failure, { tags });
    else if (args.length > 0) reportMessage(formatFileLog(args), { level: 'error', tags });
  });
}

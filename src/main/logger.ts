/**
 * The main process's one way to write a log line. Lines are English and begin with their
 * area in brackets. Error lines become error reports, so an expected failure is a warning.
 */
export type LogLevel = 'debug' | 'info' | 'warn' | 'error';

export interface LogRecord {
  readonly level: LogLevel;
  readonly message: string;
  readonly values: readonly unknown[];
}

type LogSink = (record: LogRecord) => void;

const toConsole: LogSink = ({ level, message, values }) => console[level](message, ...values);

let sink: LogSink = toConsole;

/** Redirects log lines away from the console until released; for tests and benchmarks. */
export function setLogSink(next: LogSink): () => void {
  const previous = sink;
  sink = next;
  return () => {
    sink = previous;
  };
}

const write =
  (level: LogLevel) =>
  (message: string, ...values: unknown[]) =>
    sink({ level, message, values });

export const logger = {
  debug: write('debug'),
  info: write('info'),
  warn: write('warn'),
  error: write('error'),
};

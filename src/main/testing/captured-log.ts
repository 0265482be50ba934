import { type LogLevel, setLogSink } from '@main/logger';

export interface CapturedLog {
  /** The messages so far, of one level or of all. */
  lines(level?: LogLevel): readonly string[];
  release(): void;
}

/** Keeps log lines from the console and lets a test inspect them. */
export function captureLog(): CapturedLog {
  const records: { readonly level: LogLevel; readonly message: string }[] = [];
  const release = setLogSink((record) => records.push(record));
  return {
    lines: (level) =>
      records.filter((record) => !level || record.level === level).map(({ message }) => message),
    release,
  };
}

export type ConsoleLevel = 'log' | 'info' | 'warn' | 'error' | 'debug';

export interface LogEntry {
  /** ISO 8601. */
  readonly ts: string;
  readonly level: ConsoleLevel;
  readonly source: 'main';
  readonly message: string;
}

const MAX_ENTRIES = 2_000;

/** The latest log lines, for inspecting a running application. */
class LogRingBuffer {
  private entries: LogEntry[] = [];

  get length(): number {
    return this.entries.length;
  }

  push(entry: LogEntry): void {
    this.entries.push(entry);
    if (this.entries.length > MAX_ENTRIES) this.entries.shift();
  }

  /** The lines after a timestamp; all of them when the timestamp is invalid. */
  since(instant: string): LogEntry[] {
    const after = Date.parse(instant);
    if (Number.isNaN(after)) return [...this.entries];
    return this.entries.filter(({ ts }) => Date.parse(ts) > after);
  }

  clear(): void {
    this.entries = [];
  }
}

export const logRingBuffer = new LogRingBuffer();

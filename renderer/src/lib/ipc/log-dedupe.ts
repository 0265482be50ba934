export interface LogDedupeDecision {
  readonly log: boolean;
  /** Occurrences swallowed since the key was last reported. */
  readonly suppressed: number;
  readonly total: number;
}

/** Lets one occurrence of a key through in each time window, and counts the others. */
export class LogDedupe {
  readonly #seen = new Map<string, { reportedAt: number; suppressed: number; total: number }>();

  constructor(private readonly windowMs: number) {}

  note(key: string, now = Date.now()): LogDedupeDecision {
    const last = this.#seen.get(key);
    const total = (last?.total ?? 0) + 1;
    const log = !last || now - last.reportedAt >= this.windowMs;
    const suppressed = last?.suppressed ?? 0;
    this.#seen.set(key, {
      reportedAt: log ? now : last.reportedAt,
      suppressed: log ? 0 : suppressed + 1,
      total,
    });
    return { log, suppressed: log ? suppressed : suppressed + 1, total };
  }
}

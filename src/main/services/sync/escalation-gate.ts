/**
 * Decides when repeated failures are worth an alarm: enough of them without a success between,
 * over a long enough time. Callers report each outcome through noteFailure and noteSuccess, which
 * share a counter, the time of the first failure and the flag of the raised alarm; snapshot reads
 * these without changing them.
 */
interface EscalationOptions {
  readonly minFailures: number;
  readonly minDurationMs: number;
  readonly now?: () => number;
}

/** Turns a stream of failures into exactly one alarm per outage; a success re-arms it. */
export class EscalationGate {
  private readonly minFailures: number;
  private readonly minDurationMs: number;
  private readonly now: () => number;
  private failures = 0;
  private firstFailureAt: number | null = null;
  private escalated = false;

  constructor(options: EscalationOptions) {
    this.minFailures = Math.max(1, options.minFailures);
    this.minDurationMs = Math.max(0, options.minDurationMs);
    this.now = options.now ?? Date.now;
  }

  get hasEscalated(): boolean {
    return this.escalated;
  }

  noteFailure(): boolean {
    const now = this.now();
    this.firstFailureAt ??= now;
    this.failures += 1;
    if (this.escalated || this.failures < this.minFailures) return false;
    // With minFailures 3 and minDurationMs 60,000, failures at 0, 10 and 20 seconds return false,
    // and the next at 60 seconds returns true.
    if (now - this.firstFailureAt < this.minDurationMs) return false;
    this.escalated = true;
    return true;
  }

  noteSuccess(): void {
    this.failures = 0;
    this.firstFailureAt = null;
    this.escalated = false;
  }

  snapshot(): {
    readonly failures: number;
    readonly durationMs: number;
    readonly durationMinutes: number;
  } {
    // A clock that was set back would otherwise give a negative duration.
    const durationMs =
      this.firstFailureAt === null ? 0 : Math.max(0, this.now() - this.firstFailureAt);
    return {
      failures: this.failures,
      durationMs,
      durationMinutes: Math.floor(durationMs / 60_000),
    };
  }
}

interface BroadcastFault {
  readonly status: 'skipped' | 'failed';
  readonly error_code?: string;
}

/** Lets a test decide how the next broadcast to one recipient ends. Nothing is delivered then. */
export class BroadcastFaults {
  readonly #byRecipient = new Map<string, BroadcastFault>();

  next(recipientId: string, fault: BroadcastFault): void {
    this.#byRecipient.set(recipientId, fault);
  }

  take(recipientId: string): BroadcastFault | undefined {
    const fault = this.#byRecipient.get(recipientId);
    this.#byRecipient.delete(recipientId);
    return fault;
  }
}

import type { Release } from '@shared/core/release';

interface Event {
  readonly due: number;
  readonly run: () => void;
}

const STEP_MS = 15_000;

/** The simulation's true clock; it advances only when told to. */
export class WorldTime {
  private events: Event[] = [];
  private instant = Date.parse('2026-03-02T08:00:00.000Z');

  now(): number {
    return this.instant;
  }

  after(ms: number, run: () => void): Release {
    const event = { due: this.instant + Math.max(0, ms), run };
    this.events.push(event);
    return () => {
      this.events = this.events.filter((other) => other !== event);
    };
  }

  /** Lets time pass, with everything that falls due on the way. */
  async pass(ms: number): Promise<void> {
    const end = this.instant + ms;
    await this.settle();
    for (let next = this.nextUntil(end); next; next = this.nextUntil(end)) {
      this.instant = Math.max(this.instant, next.due);
      next.run();
      await this.settle();
    }
    this.instant = end;
  }

  /** Lets time pass while every computer sleeps: what falls due meanwhile runs on waking. */
  async sleep(ms: number): Promise<void> {
    this.instant += ms;
    await this.pass(0);
  }

  /** Lets as much time pass as the work needs. */
  async finish<T>(work: Promise<T>): Promise<T> {
    let done = false;
    const ended = () => {
      done = true;
    };
    work.then(ended, ended);
    const limit = this.instant + 3 * 60 * 60_000;
    while (!done && this.instant < limit) await this.pass(STEP_MS);
    if (!done) throw new Error('Never finished');
    return work;
  }

  /** Runs all work that isn't waiting for a timer. */
  settle(): Promise<void> {
    return new Promise((resolve) => setImmediate(resolve));
  }

  private nextUntil(end: number): Event | undefined {
    let next: Event | undefined;
    for (const event of this.events) {
      if (event.due <= end && (!next || event.due < next.due)) next = event;
    }
    if (next) this.events.splice(this.events.indexOf(next), 1);
    return next;
  }
}

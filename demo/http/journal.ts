import type { IncomingHttpHeaders } from 'node:http';
import { isRequestOf, type RouteName } from './routes';

export interface RecordedRequest {
  readonly method: string;
  /** Path with query, as it came. */
  readonly target: string;
  readonly headers: IncomingHttpHeaders;
  /** The body as text; empty until it has been read. */
  readonly body: string;
  /** The response's status, `cut` when the connection ended without one, null while under way. */
  readonly outcome: number | 'cut' | null;
}

const WAIT_LIMIT_MS = 55_000;

type Entry = { -readonly [K in keyof RecordedRequest]: RecordedRequest[K] };

const pathOf = ({ target }: RecordedRequest) => target.split('?')[0] ?? '';

/** Records requests in order, and lets a test wait for them. */
export class Journal {
  readonly #entries: Entry[] = [];
  #waiting: (() => void)[] = [];
  #inFlight = 0;
  /** Most requests in flight at the same time; a test may set it back to 0. */
  mostInFlight = 0;

  constructor(private readonly limit: number) {}

  get inFlight(): number {
    return this.#inFlight;
  }

  get requests(): readonly RecordedRequest[] {
    return this.#entries;
  }

  /** The requests of one route. */
  of(route: RouteName): readonly RecordedRequest[] {
    return this.#entries.filter((entry) => isRequestOf(route, entry.method, pathOf(entry)));
  }

  clear(): void {
    this.#entries.length = 0;
  }

  /** Resolves once this many requests of the route have ended, counted from the start. */
  async ended(route: RouteName, count = 1): Promise<readonly RecordedRequest[]> {
    const found = () => this.of(route).filter(({ outcome }) => outcome !== null);
    await this.#until(() => found().length >= count, `the end of ${route}`);
    return found();
  }

  /** Resolves once a request of the route has arrived, answered or not. */
  async arrived(route: RouteName, count = 1): Promise<readonly RecordedRequest[]> {
    await this.#until(() => this.of(route).length >= count, route);
    return this.of(route);
  }

  /** Resolves as soon as nothing is in flight. */
  async idle(): Promise<void> {
    await this.#until(() => this.#inFlight === 0, 'the end of all requests');
  }

  begin(method: string, target: string, headers: IncomingHttpHeaders) {
    const entry: Entry = { method, target, headers, body: '', outcome: null };
    this.#entries.push(entry);
    if (this.#entries.length > this.limit) this.#entries.shift();
    this.#inFlight += 1;
    this.mostInFlight = Math.max(this.mostInFlight, this.#inFlight);
    this.#changed();
    return {
      read: (body: Buffer) => {
        entry.body = body.toString('utf8');
      },
      end: (outcome: number | 'cut') => {
        if (entry.outcome !== null) return;
        entry.outcome = outcome;
        this.#inFlight -= 1;
        this.#changed();
      },
    };
  }

  /** Fails by itself, since a test that runs out of time doesn't say what it was waiting for. */
  async #until(isMet: () => boolean, what: string): Promise<void> {
    let isLate = false;
    const timer = setTimeout(() => {
      isLate = true;
      this.#changed();
    }, WAIT_LIMIT_MS);
    while (!isMet()) {
      if (isLate) throw new Error(`Waited in vain for ${what}`);
      await new Promise<void>((resolve) => this.#waiting.push(resolve));
    }
    clearTimeout(timer);
  }

  #changed(): void {
    const waiting = this.#waiting;
    this.#waiting = [];
    for (const resolve of waiting) resolve();
  }
}

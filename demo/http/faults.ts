import { isRequestOf, type RouteName } from './routes';

/**
 * What happens at one point of a request: a wait in milliseconds, a wait until the promise is
 * settled, the connection cut, or no response ever.
 */
export type Trouble = number | Promise<unknown> | 'cut' | 'silence';

export interface Fault {
  /** Before the request is applied. */
  readonly before?: Trouble;
  /** After it was applied and before the response: `cut` loses the response. */
  readonly after?: Trouble;
  /** Sent in place of the route, which is not called. A string is sent verbatim. */
  readonly answer?: {
    readonly status: number;
    readonly headers?: Readonly<Record<string, string>>;
    readonly body?: unknown;
  };
  /** The response's body: cut half-way, or sent in slow pieces with this many ms between them. */
  readonly body?: 'cut' | number;
}

interface PlacedFault {
  readonly fits: (method: string, path: string) => boolean;
  readonly fault: Fault;
  left: number;
}

/** Faults that a test injects into requests, oldest first. */
export class Faults {
  readonly #placed = new Set<PlacedFault>();

  /** For the next requests of a route; the returned function removes the fault. */
  next(route: RouteName, fault: Fault, times = 1): () => void {
    return this.#place((method, path) => isRequestOf(route, method, path), fault, times);
  }

  /** For every request of a route, until it is removed. */
  always(route: RouteName, fault: Fault): () => void {
    return this.next(route, fault, Number.POSITIVE_INFINITY);
  }

  /** For every request that fits, of whichever route, until it is removed. */
  everywhere(fault: Fault, fits: PlacedFault['fits'] = () => true): () => void {
    return this.#place(fits, fault, Number.POSITIVE_INFINITY);
  }

  clear(): void {
    this.#placed.clear();
  }

  take(method: string, path: string): Fault | null {
    for (const placed of this.#placed) {
      if (!placed.fits(method, path)) continue;
      placed.left -= 1;
      if (placed.left <= 0) this.#placed.delete(placed);
      return placed.fault;
    }
    return null;
  }

  #place(fits: PlacedFault['fits'], fault: Fault, left: number): () => void {
    const placed: PlacedFault = { fits, fault, left };
    this.#placed.add(placed);
    return () => void this.#placed.delete(placed);
  }
}

import { Refusal } from './refusal';
import { json, noContent } from './reply';
import {
  type Call,
  type FoundRoute,
  type Route,
  type RouteFinder,
  type RouteName,
  RouteTable,
  route,
  shapeOf,
} from './routes';

/** Returns the body of a response; null is sent as 204. */
type Answer = (call: Call) => unknown;

/**
 * The routes of the coaching server. An API path that none of them serves gets 501. A 404 would
 * not do: the application takes that for "already deleted" or "not offered" and carries on.
 */
export class ApiRoutes implements RouteFinder {
  readonly #built: readonly Route[];
  readonly #overrides = new Map<string, Route>();
  #table: RouteTable;

  constructor(built: readonly Route[]) {
    this.#built = built;
    this.#table = new RouteTable(built);
  }

  /** Lets a test decide what a route returns, built or not, until it calls the release. */
  set(name: RouteName, answer: Answer): () => void {
    const shape = shapeOf(name);
    const override = route(name, async (call) => {
      const body = (await answer(call)) ?? null;
      return body === null ? noContent : json(body);
    });
    this.#overrides.set(shape, override);
    this.#rebuild();
    return () => {
      if (this.#overrides.get(shape) !== override) return;
      this.#overrides.delete(shape);
      this.#rebuild();
    };
  }

  find(method: string, path: string): FoundRoute | null {
    const found = this.#table.find(method, path);
    if (found || !path.startsWith('/api/')) return found;
    throw new Refusal(501, 'NOT_IMPLEMENTED', `The demo server does not serve ${method} ${path}`);
  }

  #rebuild(): void {
    const kept = this.#built.filter(({ name }) => !this.#overrides.has(shapeOf(name)));
    this.#table = new RouteTable([...kept, ...this.#overrides.values()]);
  }
}

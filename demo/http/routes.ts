import type { Caller } from '../people/caller';
import type { Reply } from './reply';
import type { ServerRequest } from './request';

export interface Call {
  readonly request: ServerRequest;
  readonly params: Readonly<Record<string, string>>;
  /** Who asks. Without a valid access token the request ends here with 401. */
  readonly caller: Caller;
}

export type Handler = (call: Call) => Reply | Promise<Reply>;

/** Method and path with `:placeholders`, as `PUT /api/v2/me/password`. */
export type RouteName = `${'HEAD' | 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;

export interface Route {
  readonly name: RouteName;
  /** Served without an access token. */
  readonly open: boolean;
  readonly handle: Handler;
}

export const route = (name: RouteName, handle: Handler): Route => ({ name, open: false, handle });

export const openRoute = (name: RouteName, handle: Handler): Route => ({
  name,
  open: true,
  handle,
});

const segmentsOf = (path: string) => path.split('/').slice(1);

/** The placeholders' values when the path fits the pattern, else null. */
export function matchPath(pattern: string, path: string): Record<string, string> | null {
  const expected = segmentsOf(pattern);
  const given = segmentsOf(path);
  if (expected.length !== given.length) return null;
  const params: Record<string, string> = {};
  for (const [index, segment] of expected.entries()) {
    const value = given[index] ?? '';
    if (!segment.startsWith(':')) {
      if (segment !== value) return null;
    } else {
      if (value === '') return null;
      params[segment.slice(1)] = decode(value);
    }
  }
  return params;
}

const decode = (value: string) => {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
};

/** Whether a request of this method and path is one of the named route. */
export function isRequestOf(name: RouteName, method: string, path: string): boolean {
  const [wanted = '', pattern = ''] = name.split(' ');
  return wanted === method && matchPath(pattern, path) !== null;
}

export interface FoundRoute {
  readonly route: Route;
  readonly params: Readonly<Record<string, string>>;
}

/** Finds the route of a request; a fixed segment wins over a placeholder. */
export class RouteTable {
  readonly #routes: readonly (Route & { method: string; pattern: string })[];

  constructor(routes: readonly Route[]) {
    const names = routes.map(({ name }) => name);
    const twice = names.find((name, index) => names.indexOf(name) !== index);
    if (twice) throw new Error(`Two routes are named ${twice}`);
    this.#routes = routes
      .map((route) => {
        const [method = '', pattern = ''] = route.name.split(' ');
        return { ...route, method, pattern };
      })
      .sort((a, b) => rank(b.pattern).localeCompare(rank(a.pattern)));
  }

  find(method: string, path: string): FoundRoute | null {
    for (const route of this.#routes) {
      if (route.method !== method) continue;
      const params = matchPath(route.pattern, path);
      if (params) return { route, params };
    }
    return null;
  }
}

/** One digit for each segment: fixed ones count more, the earlier the more. */
const rank = (pattern: string) =>
  segmentsOf(pattern)
    .map((segment) => (segment.startsWith(':') ? '0' : '1'))
    .join('');

import type { Caller } from '../people/caller';
import type { Reply } from './reply';
import type { ServerRequest } from './request';

export interface Call {
  readonly request: ServerRequest;
  readonly params: Readonly<Record<string, string>>;
  /** The caller. Without a valid access token the request ends here with 401. */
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

/** Method, then the path's segments. */
const stepsOf = (method: string, path: string): readonly string[] => [
  method,
  ...path.split('/').slice(1),
];

const stepsOfName = (name: RouteName): readonly string[] => {
  const [method = '', path = ''] = name.split(' ');
  return stepsOf(method, path);
};

/** The placeholders' values when the request fits the route, else null. */
function matchSteps(
  wanted: readonly string[],
  given: readonly string[],
): Record<string, string> | null {
  if (wanted.length !== given.length) return null;
  const params: Record<string, string> = {};
  for (const [index, step] of wanted.entries()) {
    const value = given[index] ?? '';
    if (step.startsWith(':') && value !== '') params[step.slice(1)] = decode(value);
    else if (step !== value) return null;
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
export const isRequestOf = (name: RouteName, method: string, path: string): boolean =>
  matchSteps(stepsOfName(name), stepsOf(method, path)) !== null;

export interface FoundRoute {
  readonly route: Route;
  readonly params: Readonly<Record<string, string>>;
}

export interface RouteFinder {
  find(method: string, path: string): FoundRoute | null;
}

/** Names that differ only in what they call their placeholders match the same requests. */
export const shapeOf = (name: RouteName): string => name.replace(/\/:\w+/g, '/:');

/** Finds the route of a request; a fixed segment wins over a placeholder. */
export class RouteTable implements RouteFinder {
  readonly #routes: readonly { readonly route: Route; readonly steps: readonly string[] }[];

  constructor(routes: readonly Route[]) {
    const shapes = routes.map(({ name }) => shapeOf(name));
    const twice = routes.find(({ name }, index) => shapes.indexOf(shapeOf(name)) !== index);
    if (twice) throw new Error(`Two routes serve ${twice.name}`);
    this.#routes = routes
      .map((route) => ({ route, steps: stepsOfName(route.name) }))
      .sort((a, b) => rank(b.steps).localeCompare(rank(a.steps)));
  }

  find(method: string, path: string): FoundRoute | null {
    const given = stepsOf(method, path);
    for (const { route, steps } of this.#routes) {
      const params = matchSteps(steps, given);
      if (params) return { route, params };
    }
    return null;
  }
}

/** One digit for each step: fixed ones count more, the earlier the more. */
const rank = (steps: readonly string[]) =>
  steps.map((step) => (step.startsWith(':') ? '0' : '1')).join('');

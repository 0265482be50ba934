import { json, noContent } from '../http/reply';
import { type Call, type Route, type RouteName, route } from '../http/routes';

/** Finds the body of an answer; null is answered as 204. */
type Answer = (call: Call) => unknown;

/** Answers of the routes that keep no state: empty ones, until a test or the demo sets others. */
export class Answers {
  readonly #answers: Map<RouteName, Answer>;

  constructor(empty: Readonly<Partial<Record<RouteName, unknown>>>) {
    const names = Object.keys(empty) as RouteName[];
    this.#answers = new Map(names.map((name) => [name, () => empty[name]]));
  }

  set(name: RouteName, answer: Answer): void {
    if (!this.#answers.has(name)) throw new Error(`${name} keeps its own state, or is unknown`);
    this.#answers.set(name, answer);
  }

  get routes(): readonly Route[] {
    return [...this.#answers.keys()].map((name) =>
      route(name, (call) => {
        const body = this.#answers.get(name)?.(call) ?? null;
        return body === null ? noContent : json(body);
      }),
    );
  }
}

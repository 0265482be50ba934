import {
  type Failure,
  HELLO_EVENT,
  type Shape,
  type ToBridge,
  type ToPage,
} from '@shared/bridge/world-messages';
import { isRecord } from '@shared/core/guards';

type Callable = (...args: unknown[]) => unknown;

/**
 * Lets the page use values of this world without ever holding one: the page gets proxies whose
 * functions call back here. It can call what was handed to it and nothing else.
 */
export class PageExposure {
  #line: EventTarget | null = null;
  #waiting: (() => void)[] = [];
  #lastId = 0;
  readonly #functions = new Map<number, Callable>();
  readonly #texts = new WeakMap<object, string>();
  /** Tells the page when nobody here holds one of its callbacks any more. */
  readonly #callbacks = new FinalizationRegistry<number>((id) => this.#tell('drop-callback', id));

  constructor() {
    // The page's half of the channel is the very first script there, before any of the page's own.
    addEventListener(
      HELLO_EVENT,
      (event) => {
        event.stopImmediatePropagation();
        if (event instanceof MouseEvent && event.relatedTarget) this.#connect(event.relatedTarget);
      },
      { once: true, capture: true },
    );
  }

  publish(name: string, value: unknown): void {
    const shape = this.#describe(value);
    if (this.#line) this.#tell('publish', { name, value: shape });
    else this.#waiting.push(() => this.#tell('publish', { name, value: shape }));
  }

  /**
   * Notes the JSON that a message was parsed from. If a promise resolves with its value, the page
   * parses that text too, which takes a fraction of the time of a copy between the worlds.
   */
  noteText({ value }: { readonly value: unknown }, json: string): void {
    if (isRecord(value)) this.#texts.set(value, json);
  }

  #connect(line: EventTarget): void {
    this.#line = line;
    this.#hear('call', (call) => this.#runCall(call));
    this.#hear('drop-function', (id) => this.#functions.delete(id));
    for (const publish of this.#waiting) publish();
    this.#waiting = [];
  }

  #tell<E extends keyof ToPage>(type: E, detail: ToPage[E]): void {
    this.#line?.dispatchEvent(new CustomEvent(type, { detail }));
  }

  #hear<E extends keyof ToBridge>(type: E, listener: (detail: ToBridge[E]) => void): void {
    this.#line?.addEventListener(type, (event) => {
      if (event instanceof CustomEvent && event.detail !== null) listener(event.detail);
    });
  }

  #runCall({ id, args, callbacks }: ToBridge['call']): void {
    try {
      const target = this.#functions.get(id);
      if (!target) throw new Error('This function no longer exists');
      const given = [...args];
      for (const [place, callback] of callbacks) given[place] = this.#callbackOf(callback);
      this.#tell('return', { value: this.#describe(target(...given)) });
    } catch (error) {
      this.#tell('return', { failure: failureOf(error) });
    }
  }

  #callbackOf(id: number): Callable {
    const callback = (...args: unknown[]) => this.#tell('callback', { id, args });
    this.#callbacks.register(callback, id);
    return callback;
  }

  #describe(value: unknown): Shape {
    if (isCallable(value)) return { kind: 'function', id: this.#keep(value) };
    if (value instanceof Promise) return { kind: 'promise', id: this.#follow(value) };
    if (!holdsFunction(value)) return { kind: 'data', data: value };
    const entries = Object.entries(value).map(
      ([key, item]) => [key, this.#describe(item)] as const,
    );
    return { kind: 'record', entries };
  }

  #keep(target: Callable): number {
    this.#lastId += 1;
    this.#functions.set(this.#lastId, target);
    return this.#lastId;
  }

  #follow(promise: Promise<unknown>): number {
    this.#lastId += 1;
    const id = this.#lastId;
    promise.then(
      (value) => {
        const json = isRecord(value) && this.#texts.get(value);
        this.#tell('settle', json ? { id, json } : { id, value });
      },
      (error) => this.#tell('settle', { id, failure: failureOf(error) }),
    );
    return id;
  }
}

const isCallable = (value: unknown): value is Callable => typeof value === 'function';

/** Records with functions are rebuilt piece by piece; all other data is copied whole. */
function holdsFunction(value: unknown): value is object {
  return (
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.values(value).some((item) => isCallable(item) || holdsFunction(item))
  );
}

function failureOf(error: unknown): Failure {
  return error instanceof Error
    ? { name: error.name, message: error.message }
    : { name: 'Error', message: String(error) };
}

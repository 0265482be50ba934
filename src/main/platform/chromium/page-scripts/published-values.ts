/*
 * Turns described shapes into frozen values on `window` and carries calls of their functions over
 * one private `EventTarget`. A call is answered by a `return` event while its own event is still
 * being dispatched. Promises settle and callbacks run later, looked up by number in two maps. The
 * line is handed over last, when its listeners are ready.
 */
import type { Failure, Shape, ToBridge, ToPage } from '@shared/bridge/world-messages';

/**
 * The page's half of the channel to the bridge script: builds what the bridge publishes. It is sent
 * to the page as text, so it uses nothing from outside itself. Nothing here is a secret: whatever
 * the page finds out, it can only call what was published for it.
 */
export function installPublishedValues(helloEvent: string): void {
  type Callable = (...args: unknown[]) => unknown;
  const line = new EventTarget();
  const callbacks = new Map<number, Callable>();
  const promises = new Map<number, (outcome: ToPage['settle']) => void>();
  // Holds just the id, so it doesn't keep the function alive; once the page has let go of the
  // function, the other end hears of it.
  const functions = new FinalizationRegistry<number>((id) => tell('drop-function', id));
  let lastCallback = 0;
  let returned: ToPage['return'] | null = null;

  function tell<E extends keyof ToBridge>(type: E, detail: ToBridge[E]): void {
    line.dispatchEvent(new CustomEvent(type, { detail }));
  }

  function hear<E extends keyof ToPage>(type: E, listener: (detail: ToPage[E]) => void): void {
    line.addEventListener(type, (event) => {
      if (event instanceof CustomEvent) listener(event.detail);
    });
  }

  const errorOf = ({ name, message }: Failure) => Object.assign(new Error(message), { name });

  function build(shape: Shape): unknown {
    switch (shape.kind) {
      case 'data':
        return freezeDeeply(shape.data);
      case 'function':
        return functionFor(shape.id);
      case 'promise':
        return new Promise((resolve, reject) => {
          // JSON arrives wrapped in an object: '{"value":5}' resolves to 5, and '{}' to undefined.
          promises.set(shape.id, (outcome) => {
            if ('failure' in outcome) reject(errorOf(outcome.failure));
            else resolve('json' in outcome ? JSON.parse(outcome.json).value : outcome.value);
          });
        });
      case 'record':
        return Object.freeze(
          Object.fromEntries(shape.entries.map(([key, value]) => [key, build(value)])),
        );
    }
  }

  function functionFor(id: number): Callable {
    const call = (...given: unknown[]) => {
      // Functions travel as numbers beside the arguments. If the first callback ever is passed in
      // `f('a', done)`, `args` is ['a', undefined] and this is [[1, 1]]: place, then number.
      const passed: [number, number][] = [];
      const args = given.map((value, place) => {
        if (typeof value !== 'function') return value;
        lastCallback += 1;
        callbacks.set(lastCallback, value as Callable);
        passed.push([place, lastCallback]);
        return undefined;
      });
      // Cleared first, or a call without an answer would take the previous call's result for its
      // own.
      returned = null;
      tell('call', { id, args, callbacks: passed });
      // `dispatchEvent` runs listeners before it returns, so the answer is already here. The cast
      // is needed because the compiler still sees the null assigned above.
      const result = returned as ToPage['return'] | null;
      if (!result) throw new TypeError('The arguments could not be copied');
      if ('failure' in result) throw errorOf(result.failure);
      return build(result.value);
    };
    functions.register(call, id);
    return Object.freeze(call);
  }

  function freezeDeeply(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    // Freezing a typed array that has elements throws, so views stay as they are.
    if (Object.isFrozen(value) || ArrayBuffer.isView(value)) return value;
    // Frozen before its items, so that a cycle ends at the check above.
    Object.freeze(value);
    for (const item of Object.values(value)) freezeDeeply(item);
    return value;
  }

  hear('publish', ({ name, value }) => {
    // Neither writable nor configurable, so the page can't replace it; publishing a different
    // value under the same name throws.
    Object.defineProperty(window, name, { value: build(value), enumerable: true });
  });
  hear('return', (result) => {
    returned = result;
  });
  hear('settle', (outcome) => {
    // An unknown or already settled id does nothing.
    promises.get(outcome.id)?.(outcome);
    promises.delete(outcome.id);
  });
  // The entry stays after a call, so a callback can run repeatedly until it is dropped.
  hear('callback', ({ id, args }) => {
    callbacks.get(id)?.(...args);
  });
  hear('drop-callback', (id) => {
    callbacks.delete(id);
  });
  // `relatedTarget` passes the line itself to whoever listens for this event.
  window.dispatchEvent(new MouseEvent(helloEvent, { relatedTarget: line }));
}

import { type PointerEvent, useEffect, useState } from 'react';

/** Longer than a pointer takes to cross a row on its way to another. */
const REST_MS = 40;

interface Anticipation {
  readonly prepare: (target: string) => unknown;
  /** When the pointer leaves the whole element. */
  readonly forget: () => void;
}

class Pointing {
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly anticipation: Anticipation) {}

  restOn(target: string | undefined, delay: number): void {
    clearTimeout(this.#timer);
    if (target === undefined) return;
    this.#timer = setTimeout(() => this.anticipation.prepare(target), delay);
  }

  leave = (): void => {
    this.restOn(undefined, 0);
    this.anticipation.forget();
  };
}

/**
 * Event handlers that prepare what the pointer rests on or presses, since it is probably opened
 * next. The anticipation of the first render is kept.
 */
export function usePointing(
  targetAt: (event: PointerEvent) => string | undefined,
  anticipation: Anticipation,
) {
  const [pointing] = useState(() => new Pointing(anticipation));
  useEffect(() => pointing.leave, [pointing]);
  return {
    onPointerOver: (event: PointerEvent) => pointing.restOn(targetAt(event), REST_MS),
    onPointerDown: (event: PointerEvent) => pointing.restOn(targetAt(event), 0),
    onPointerLeave: pointing.leave,
  };
}

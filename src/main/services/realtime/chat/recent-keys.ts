import { forgetOldest } from '@shared/core/forget-oldest';

/** The last few keys seen, to recognise a repeated delivery. */
export class RecentKeys<Key> {
  readonly #keys = new Set<Key>();

  constructor(private readonly capacity: number) {}

  /** True the first time, and again once the key has been pushed out by newer ones. */
  remember(key: Key): boolean {
    if (this.#keys.has(key)) return false;
    this.#keys.add(key);
    forgetOldest(this.#keys, this.capacity);
    return true;
  }
}

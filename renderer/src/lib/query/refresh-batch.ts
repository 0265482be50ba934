import type { QueryClient } from '@tanstack/react-query';
import type { QueryKey } from './keys';
import { refreshReads } from './refresh-reads';

const WINDOW_MS = 100;

/**
 * Merges the refreshes of a burst. The first key opens a window, which is never extended: a
 * stream of changes can't put off a refresh.
 */
export class RefreshBatch {
  readonly #keys = new Map<string, QueryKey>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly cache: QueryClient,
    /** Checked when the window closes: work for an earlier account is dropped. */
    private readonly isWanted: () => boolean = () => true,
  ) {}

  add(keys: readonly QueryKey[]): void {
    for (const key of keys) this.#keys.set(JSON.stringify(key), key);
    this.#timer ??= setTimeout(() => this.#close(), WINDOW_MS);
  }

  discard(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#keys.clear();
  }

  #close(): void {
    const keys = [...this.#keys.values()];
    this.discard();
    if (this.isWanted()) void refreshReads(this.cache, keys);
  }
}

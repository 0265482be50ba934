import type { QueryClient } from '@tanstack/react-query';
import type { QueryKey } from './keys';
import { refreshReads } from './refresh-reads';

const WINDOW_MS = 100;
const MAX_HOLD_MS = 5000;

const holds = new Set<object>();

/**
 * Puts off this window's batched refreshes until a write of many rows has ended. Otherwise each row
 * would queue behind the screens that are refetching because of earlier rows.
 */
export function holdingRefreshes<Result>(write: Promise<Result>): Promise<Result> {
  const hold = {};
  const release = () => holds.delete(hold);
  // A write that hangs must not freeze the screens.
  const timer = setTimeout(release, MAX_HOLD_MS);
  holds.add(hold);
  return write.finally(() => {
    clearTimeout(timer);
    release();
  });
}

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
    if (holds.size > 0) {
      this.#timer = setTimeout(() => this.#close(), WINDOW_MS);
      return;
    }
    const keys = [...this.#keys.values()];
    this.discard();
    if (this.isWanted()) void refreshReads(this.cache, keys);
  }
}

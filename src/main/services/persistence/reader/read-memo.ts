import { setImmediate as nextTurn } from 'node:timers/promises';
import type { TableName } from '@shared/sdk/generated/tables';
import { registerLocalReadCache } from '../query/read-caches';
import type { SdkStorageService } from '../sdk-storage';

export type MemoStore = Pick<
  SdkStorageService,
  'canPageBeforeHealthAdmission' | 'getLocalReadRevision'
>;

const MAX_CACHE_AGE_MS = 5 * 60_000;
const MAX_CACHE_BYTES = 16 * 1024 * 1024;
const PRELOAD_ATTEMPTS = 3;

/** A load that yields wherever it may be paused. */
export type Steps<Value> = Generator<void, Value, void>;

export function inOneGo<Value>(steps: Steps<Value>): Value {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

interface Kept<Value> {
  readonly scope: string;
  readonly revision: string;
  readonly createdAt: number;
  readonly value: Value;
}

/**
 * Keeps the last result of one synchronous read while nothing is written to the mirror, so that a
 * list is loaded once and filtered in memory for each typed letter.
 */
export class ReadMemo<Value> {
  #kept: Kept<Value> | null = null;
  #preloading: Promise<void> | null = null;
  #resets = 0;

  constructor(
    private readonly store: MemoStore,
    private readonly tables: readonly TableName[],
  ) {
    registerLocalReadCache(this);
  }

  /** `scope` names everything besides the mirror that the result depends on. */
  read(scope: string, now: number, load: () => Value): Value {
    const revision = this.#revision();
    const kept = this.#current(scope, revision, now);
    if (kept) return kept.value;
    this.#kept = null;
    const value = load();
    if (revision !== null && revision === this.#revision()) {
      this.#keep({ scope, revision, createdAt: now, value });
    }
    return value;
  }

  /**
   * Spares the next `read` its load, letting the event loop run between the steps. A write between
   * two steps voids the attempt; after a few of those, `read` is left to load in one go.
   */
  preload(scope: string, now: number, load: () => Steps<Value>): Promise<void> {
    this.#preloading ??= this.#preload(scope, now, load).finally(() => {
      this.#preloading = null;
    });
    return this.#preloading;
  }

  clearCache(): void {
    this.#kept = null;
    this.#resets += 1;
  }

  async #preload(scope: string, now: number, load: () => Steps<Value>): Promise<void> {
    const resets = this.#resets;
    for (let attempt = 0; attempt < PRELOAD_ATTEMPTS && resets === this.#resets; attempt += 1) {
      const revision = this.#revision();
      if (revision === null || this.#current(scope, revision, now)) return;
      const steps = load();
      while (resets === this.#resets && revision === this.#revision()) {
        const { done, value } = steps.next();
        if (done) return this.#keep({ scope, revision, createdAt: now, value });
        await nextTurn();
      }
    }
  }

  #current(scope: string, revision: string | null, now: number): Kept<Value> | null {
    const kept = this.#kept;
    if (kept?.scope !== scope || kept.revision !== revision) return null;
    const age = now - kept.createdAt;
    return age >= 0 && age < MAX_CACHE_AGE_MS ? kept : null;
  }

  #keep(kept: Kept<Value>): void {
    this.#kept = Buffer.byteLength(JSON.stringify(kept.value)) <= MAX_CACHE_BYTES ? kept : null;
  }

  /** Null while a consent may hide rows, which the revision would not show. */
  #revision(): string | null {
    const { store, tables } = this;
    const showsEveryRow = tables.every((table) => store.canPageBeforeHealthAdmission(table));
    return showsEveryRow ? store.getLocalReadRevision() : null;
  }
}

import { heavyTurn } from '@main/services/heavy-turn';
import { slices } from '@shared/core/slices';
import type { TableName } from '@shared/sdk/schema/tables';
import { registerLocalReadCache } from '../query/read-caches';
import type { SdkStorageService } from '../sdk-storage';

export type MemoStore = Pick<
  SdkStorageService,
  'getAnalyticsScopeRevision' | 'getLocalReadRevision'
>;

const MAX_CACHE_AGE_MS = 5 * 60_000;
const MAX_CACHE_LENGTH = 16 * 1024 * 1024;

const ITEMS_WEIGHED_AT_ONCE = 500;

/** Weighs long lists a part at a time, since the text of a large company's would block the windows. */
async function isTooLarge(value: unknown): Promise<boolean> {
  let length = 0;
  for (const part of Array.isArray(value) ? [value] : Object.values(value ?? {})) {
    for (const items of Array.isArray(part) ? slices(part, ITEMS_WEIGHED_AT_ONCE) : [part]) {
      await heavyTurn();
      length += JSON.stringify(items)?.length ?? 0;
    }
  }
  return length > MAX_CACHE_LENGTH;
}

/** A load that yields wherever it may be paused. */
export type Steps<Value> = Generator<void, Value, void>;

interface Kept<Value> {
  readonly scope: string;
  readonly revision: string | null;
  readonly createdAt: number;
  readonly value: Value;
}

/**
 * Keeps the last result of one query while none of its tables changes, so that a list is loaded
 * once and filtered in memory for each typed letter. A change of the health consents clears every
 * registered cache, so a result never outlives those that it was loaded under.
 */
export class ReadMemo<Value> {
  #kept: Kept<Value> | null = null;
  readonly #loading = new Map<string, Promise<Value>>();
  #resets = 0;

  /** `tables` are all that the query reads. */
  constructor(
    private readonly store: MemoStore,
    private readonly tables: readonly TableName[],
  ) {
    registerLocalReadCache(this);
  }

  /** `scope` names everything besides the mirror that the result depends on. */
  read(scope: string, now: number, load: () => Value): Value {
    const kept = this.#current(scope, now);
    if (kept) return kept.value;
    const revision = this.#revision();
    return this.#keep({ scope, revision, createdAt: now, value: load() });
  }

  /**
   * Like `read`, but the event loop runs between the steps. After a write between two of them the
   * result is returned and not kept: the page is notified of that write and queries again, whereas
   * starting over would never end during a long sync.
   */
  async readInSteps(scope: string, now: number, load: () => Steps<Value>): Promise<Value> {
    // A load under way may have missed a write that this caller knows of. All who waited for it
    // share the next one.
    await this.#loading.get(scope)?.catch(() => undefined);
    const kept = this.#current(scope, now);
    if (kept) return kept.value;
    const loading =
      this.#loading.get(scope) ??
      this.#runSteps(scope, now, load).finally(() => this.#loading.delete(scope));
    this.#loading.set(scope, loading);
    return loading;
  }

  clearCache(): void {
    this.#kept = null;
    this.#resets += 1;
  }

  /** Starts over when consents or rights change: what was loaded before may be withdrawn now. */
  async #runSteps(scope: string, now: number, load: () => Steps<Value>): Promise<Value> {
    const rights = this.store.getAnalyticsScopeRevision();
    const revision = this.#revision();
    const steps = load();
    while (rights === this.store.getAnalyticsScopeRevision()) {
      const { done, value } = steps.next();
      if (done) return this.#keep({ scope, revision, createdAt: now, value });
      await heavyTurn();
    }
    return this.#runSteps(scope, now, load);
  }

  #current(scope: string, now: number): Kept<Value> | null {
    const kept = this.#kept;
    if (kept?.scope !== scope || kept.revision !== this.#revision()) return null;
    const age = now - kept.createdAt;
    return age >= 0 && age < MAX_CACHE_AGE_MS ? kept : null;
  }

  #keep(loaded: Kept<Value>): Value {
    const { revision, value } = loaded;
    this.#kept = revision !== null && revision === this.#revision() ? loaded : null;
    // The caller need not wait for it.
    if (this.#kept) void this.#weigh(loaded);
    return value;
  }

  async #weigh(loaded: Kept<Value>): Promise<void> {
    if ((await isTooLarge(loaded.value)) && this.#kept === loaded) this.#kept = null;
  }

  /** Null inside a transaction. */
  #revision(): string | null {
    const revision = this.store.getLocalReadRevision(this.tables);
    return revision && `${this.#resets}:${revision}`;
  }
}

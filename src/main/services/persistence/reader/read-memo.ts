import type { TableName } from '@shared/sdk/generated/tables';
import { registerLocalReadCache } from '../query/read-caches';
import type { SdkStorageService } from '../sdk-storage';

export type MemoStore = Pick<
  SdkStorageService,
  'canPageBeforeHealthAdmission' | 'getLocalReadRevision'
>;

const MAX_CACHE_AGE_MS = 5 * 60_000;
const MAX_CACHE_BYTES = 16 * 1024 * 1024;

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

  constructor(
    private readonly store: MemoStore,
    private readonly tables: readonly TableName[],
  ) {
    registerLocalReadCache(this);
  }

  /** `scope` names everything besides the mirror that the result depends on. */
  read(scope: string, now: number, load: () => Value): Value {
    const revision = this.#revision();
    const kept = this.#kept;
    if (kept?.scope === scope && kept.revision === revision) {
      const age = now - kept.createdAt;
      if (age >= 0 && age < MAX_CACHE_AGE_MS) return kept.value;
    }
    this.#kept = null;
    const value = load();
    const isKeepable =
      revision !== null &&
      revision === this.#revision() &&
      Buffer.byteLength(JSON.stringify(value)) <= MAX_CACHE_BYTES;
    if (isKeepable) this.#kept = { scope, revision, createdAt: now, value };
    return value;
  }

  clearCache(): void {
    this.#kept = null;
  }

  /** Null while a consent may hide rows, which the revision would not show. */
  #revision(): string | null {
    const { store, tables } = this;
    const showsEveryRow = tables.every((table) => store.canPageBeforeHealthAdmission(table));
    return showsEveryRow ? store.getLocalReadRevision() : null;
  }
}

import { registerLocalReadCache } from '../query/read-caches';
import type { SdkStorageService } from '../sdk-storage';
import { type HealthState, parseHealthState } from './health-state';

const STATE_TABLE = '_legal_health_state';

type StateStore = Pick<SdkStorageService, 'getRawRowById' | 'getLocalReadRevision' | 'storeRows'>;

/** Keeps one record per user, and caches the one that every mirror query needs. */
export class StateBook {
  #last: { readonly actor: string; readonly state: HealthState } | null = null;

  constructor(private readonly store: StateStore) {
    registerLocalReadCache(this);
  }

  /** The store calls it whenever a record changes or is deleted. */
  clearCache(): void {
    this.#last = null;
  }

  read(actor: string): HealthState {
    if (this.#last?.actor === actor) return this.#last.state;
    const state = parseHealthState(this.store.getRawRowById(STATE_TABLE, actor) ?? {});
    // What a transaction has written may still be undone.
    if (this.store.getLocalReadRevision() !== null) this.#last = { actor, state };
    return state;
  }

  save(actor: string, state: HealthState): void {
    this.store.storeRows(STATE_TABLE, [{ id: actor, ...state }]);
    this.clearCache();
  }
}

import type { UnknownRecord } from '@shared/core/guards';

export type DocumentsState = readonly (readonly [key: string, value: UnknownRecord])[];

/** Settings of a person, a company or a client that have no table of their own. */
export class Documents {
  readonly #kept = new Map<string, UnknownRecord>();

  /** Puts the documents of a snapshot over those that the demo's data created. */
  restore(state: DocumentsState): void {
    for (const [key, value] of state) this.#kept.set(key, value);
  }

  get state(): DocumentsState {
    return [...this.#kept];
  }

  read(name: string, owner: string): UnknownRecord {
    return this.#kept.get(`${name}/${owner}`) ?? {};
  }

  merge(name: string, owner: string, changes: UnknownRecord): UnknownRecord {
    return this.replace(name, owner, { ...this.read(name, owner), ...changes });
  }

  replace(name: string, owner: string, value: UnknownRecord): UnknownRecord {
    this.#kept.set(`${name}/${owner}`, value);
    return value;
  }
}

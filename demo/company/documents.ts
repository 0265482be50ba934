import type { UnknownRecord } from '@shared/core/guards';

export type DocumentsState = readonly (readonly [key: string, value: UnknownRecord])[];

/** Settings of a person, a company or a client that have no table of their own. */
export class Documents {
  readonly #kept: Map<string, UnknownRecord>;

  constructor(state: DocumentsState = []) {
    this.#kept = new Map(state);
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

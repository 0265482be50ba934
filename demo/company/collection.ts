/*
 * Builds a small keyed store on top of `Documents`: the collection's name and the owner select one
 * document, whose members are the entries under their ids.
 */
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import { notFound } from '../http/refusal';
import type { Documents } from './documents';

export type Entry = UnknownRecord & { readonly id: string };

/**
 * Members without a text `id` are passed over when reading.
 */
const isEntry = (value: unknown): value is Entry => isRecord(value) && typeof value.id === 'string';

/** Records that have no table, kept by id in one document for each owner. */
export class Collection {
  constructor(
    private readonly documents: Documents,
    private readonly name: string,
  ) {}

  all(owner: string): Entry[] {
    return Object.values(this.documents.read(this.name, owner)).filter(isEntry);
  }

  find(owner: string, id: unknown): Entry | undefined {
    return this.all(owner).find((entry) => entry.id === id);
  }

  /** Refuses with 404 when there is none. */
  get(owner: string, id: unknown): Entry {
    const entry = this.find(owner, id);
    if (!entry) throw notFound(`Entry of ${this.name}`);
    return entry;
  }

  /**
   * An entry with the same id is replaced whole, not merged member by member.
   */
  put(owner: string, entry: Entry): Entry {
    this.documents.merge(this.name, owner, { [entry.id]: entry });
    return entry;
  }

  remove(owner: string, id: string): void {
    // `merge` can only add or overwrite members, so dropping one means writing back the rest with
    // `replace`. An unknown id changes nothing.
    const { [id]: _removed, ...others } = this.documents.read(this.name, owner);
    this.documents.replace(this.name, owner, others);
  }
}

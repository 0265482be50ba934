/*
 * Gives the folder operations access to templates, whichever way their kind is stored. A kind with
 * a table in `libraryTables` is read from and written to the database; one without lives as
 * documents in the `contract-templates` collection. `copy` duplicates a template with its
 * supplement items and gathers the new table rows in `written`, from which the route builds its
 * answer.
 */
import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import { type LibraryKind, libraryTables } from '@shared/library/template-folders';
import type { TableName } from '@shared/sdk/schema/tables';
import { Collection } from '../company/collection';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';
import type { Templates } from './folder-tree';

/** The templates of one of the caller's libraries. Remembers the mirrored rows that it writes. */
export class LibraryTemplates implements Templates {
  /**
   * Grouped by table. Copies of contract templates are documents and do not appear here.
   */
  readonly written: { [T in TableName]?: Row[] } = {};
  readonly #table: TableName | undefined;
  readonly #company: string;
  readonly #contractTemplates: Collection;

  constructor(
    private readonly parts: ServerParts,
    private readonly caller: Caller,
    private readonly kind: LibraryKind,
  ) {
    this.#table = libraryTables[kind];
    this.#company = parts.reach.company(caller);
    this.#contractTemplates = new Collection(parts.documents, 'contract-templates');
  }

  names(): ReadonlyMap<string, string> {
    const all = this.#table
      ? this.parts.database.find(this.#table, (row) => this.#belongs(row))
      : this.#contractTemplates.all(this.#company);
    return new Map(all.map(({ id, name }) => [String(id), String(name)]));
  }

  copy(source: string, name: string): string {
    const { database, reach } = this.parts;
    const id = randomUUID();
    // Comes before the first write. Contract templates have no table of their own, so the right to
    // create client contracts decides.
    reach.assert(this.caller, 'create', this.#table ?? 'client_contracts');
    if (!this.#table) {
      const template = this.#contractTemplates.get(this.#company, source);
      return this.#contractTemplates.put(this.#company, { ...template, id, name }).id;
    }
    this.#writeCopy(this.#table, reach.row(this.caller, this.#table, source), { id, name });
    // Each item gets a new id and points to the copy; the items of the source stay as they are.
    const items = database.find('supplement_template_items', (row) => row.template_id === source);
    for (const item of items) {
      this.#writeCopy('supplement_template_items', item, { id: randomUUID(), template_id: id });
    }
    return id;
  }

  /**
   * Phase templates belong to a user and are marked as templates. Other rows belong to the company
   * and count only while they are not tied to a client's contract.
   */
  #belongs(row: Row): boolean {
    if (this.kind === 'phase')
      return row.user_id === this.caller.userId && row.is_template === true;
    return row.company_id === this.#company && !row.client_contract_id;
  }

  /**
   * The source's creation time is dropped and the caller becomes the creator. `changes` follows
   * the row, so its values win.
   */
  #writeCopy(table: TableName, { created_at: _, ...row }: Row, changes: UnknownRecord): void {
    const copy = this.parts.database.write(table, {
      ...row,
      ...changes,
      created_by: this.caller.userId,
    });
    this.written[table] = [...(this.written[table] ?? []), copy];
  }
}

import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';
import { rowsHaving } from '../persistence/store/rows-having';
import { isOwnMirror } from './own-mirror';

/** A table of this machine's own, which reads as empty while no account owns the store. */
export class LocalTable<Row extends { readonly id: string }> {
  constructor(private readonly name: string) {}

  /** Only `put` writes the table, so a row of it needs no check. */
  typed(row: object): Row {
    return row as Row;
  }

  all(): Row[] {
    return this.#isReadable() ? sdkStorage.getRows(this.name).map(this.typed) : [];
  }

  get(id: string): Row | null {
    const row = this.#isReadable() ? sdkStorage.getRowById(this.name, id) : null;
    return row && this.typed(row);
  }

  /** The rows with one of these values at a path that has an index. */
  having(path: string, ...values: readonly string[]): Row[] {
    return isOwnMirror() ? rowsHaving(sdkStorage, this.name, path, values).map(this.typed) : [];
  }

  /** The rows in which this field is true, without reading them whole: they can be long. */
  idsWhere(field: keyof Row & string): string[] {
    if (!this.#isReadable()) return [];
    return sdkStorage
      .rawSelect(
        `SELECT id FROM ${this.name} WHERE deleted_at IS NULL AND json_extract(data, '$.' || ?)`,
        [field],
      )
      .map(([id]) => String(id));
  }

  put(row: Row): void {
    if (!isOwnMirror()) throw new Error('Local store not ready');
    sdkStorage.storeRows(this.name, [{ ...row }]);
  }

  /** Restores a row that a forced sign-out kept, unless it was rewritten since. */
  restore(kept: MirrorRow): void {
    if (!this.get(String(kept.id))) this.put(this.typed(kept));
  }

  remove(...ids: readonly string[]): void {
    sdkStorage.deleteRows(this.name, ids, false);
  }

  #isReadable(): boolean {
    return isOwnMirror() && sdkStorage.hasTable(this.name);
  }
}

import type { UnknownRecord } from '@shared/core/guards';
import { tableConfigs } from '@shared/sdk/schema/tables';

class GenericRepository {
  readonly #rows = new Map<string, UnknownRecord>();

  getAll(): UnknownRecord[] {
    return [...this.#rows.values()];
  }

  getById(id: string): UnknownRecord | null {
    return this.#rows.get(id) ?? null;
  }

  create(row: UnknownRecord & { readonly id: string }): void {
    this.#rows.set(row.id, row);
  }

  update(id: string, patch: UnknownRecord): void {
    this.#rows.set(id, { ...this.#rows.get(id), ...patch });
  }

  delete(id: string): void {
    this.#rows.delete(id);
  }
}

/**
 * The store from before the mirror; only the revert log and a diagnostic still use it. It lives
 * in memory, so it can't block the start and leaves nothing on disk.
 */
class LocalPersistenceService {
  readonly #repositories = new Map<string, GenericRepository>();

  getRepository(table: string): GenericRepository | undefined {
    if (!this.#repositories.has(table) && tableConfigs.some((config) => config.table === table))
      this.#repositories.set(table, new GenericRepository());
    return this.#repositories.get(table);
  }

  /** Drops every row; the next use starts empty. */
  close(): void {
    this.#repositories.clear();
  }
}

export const localPersistence = new LocalPersistenceService();

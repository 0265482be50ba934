import type { TableName } from '@shared/sdk/schema/tables';
import { ClientLinks, isAboutClients } from './client-links';
import type { ClientSummaries } from './client-summaries';
import type { StoreDatabase } from './connection';
import { type MirrorRow, parseRow, type StorageRow } from './rows';
import { storedTexts } from './stored-rows';

/** The stored text of a row before and after a write; a side is absent for an insert or a delete. */
export interface StoredChange {
  readonly before?: string;
  readonly after?: string;
}

/** What the analytics write themselves: as an input it would invalidate every result at once. */
const OUTPUT_TABLES: ReadonlySet<string> = new Set(['client_analytics', 'analytics_run_log']);

/**
 * What clients' figures and the list of exercises are put together from beside the clients' own
 * rows. The company's other tables, such as tasks, change all day and would empty their caches.
 */
const CATALOGUE_TABLES: ReadonlySet<string> = new Set<TableName>([
  'user_company_roles',
  'progress_metrics',
  'exercises',
  'exercise_equipment',
  'equipment',
  'exercise_brands',
  'brands',
]);

const isInput = (table: string): boolean => !table.startsWith('_') && !OUTPUT_TABLES.has(table);

/**
 * Counts the changes that analytics depend on: per client, and for all that clients share. Read
 * models compare the numbers before and after a computation. A write that is rolled back may
 * leave a number moved; that costs a recomputation and never a stale result.
 */
export class AnalyticsInputRevisions {
  readonly #clients = new Map<string, number>();
  #everyClient = 0;
  #changes = 0;
  #catalogue = 0;

  constructor(
    private readonly db: StoreDatabase,
    private readonly summaries: ClientSummaries,
  ) {}

  /** Without a client, it moves whenever anybody's does. */
  inputRevision(client?: string): string {
    return client === undefined
      ? String(this.#changes)
      : `${this.#everyClient}.${this.#clients.get(client) ?? 0}`;
  }

  catalogueRevision(): string {
    return String(this.#catalogue);
  }

  /** Call before the rows are written. Returns the changed rows of `metric_entries`. */
  recordStores(table: string, bindings: readonly StorageRow[]): StoredChange[] {
    if (!this.#isAboutClients(table)) return [];
    const stored = storedTexts(
      this.db,
      table,
      bindings.map(({ id }) => id),
    );
    const rows: MirrorRow[] = [];
    const changes: StoredChange[] = [];
    for (const { id, data, row } of bindings) {
      const before = stored.get(id);
      if (before === data) continue;
      rows.push(row);
      if (before !== undefined) rows.push(parseRow(before));
      if (table === 'metric_entries') changes.push({ before, after: data });
    }
    this.summaries.outdate(this.#recordRows(table, rows));
    return changes;
  }

  /** Call before the rows go. Returns the stored text of each row of `metric_entries`. */
  recordDeletes(table: string, ids: readonly string[], soft: boolean): StoredChange[] {
    if (!this.#isAboutClients(table)) return [];
    const texts = [...storedTexts(this.db, table, ids).values()];
    const rows = texts.map(parseRow).filter((row) => !(soft && row.deleted_at));
    const clients = this.#recordRows(table, rows);
    // What is removed outright may have been withdrawn, and a summary could still tell it.
    if (soft) this.summaries.outdate(clients);
    else this.summaries.remove(clients);
    return table === 'metric_entries' ? texts.map((before) => ({ before })) : [];
  }

  /** Call before the table is emptied. */
  recordClear(table: string): void {
    if (this.#isAboutClients(table)) this.recordDerivedGlobalChange();
  }

  recordDerivedClientChange(...clients: readonly string[]): void {
    for (const client of clients) this.#count(client);
    this.summaries.outdate(clients);
  }

  recordDerivedGlobalChange(): void {
    this.#everyClient += 1;
    this.#changes += 1;
    this.summaries.outdateAll();
  }

  /** True when the affected clients depend on the rows; shared data is counted immediately. */
  #isAboutClients(table: string): boolean {
    if (CATALOGUE_TABLES.has(table)) this.#catalogue += 1;
    return isInput(table) && isAboutClients(table);
  }

  /** Returns the clients whom the rows are about. */
  #recordRows(table: string, rows: readonly MirrorRow[]): ReadonlySet<string> {
    const links = new ClientLinks(this.db);
    const clients = new Set<string>();
    let isAboutAnybody = false;
    for (const subject of rows.flatMap((row) => links.subjectsOf(table, row))) {
      if (subject === 'shared') this.#catalogue += 1;
      else if (subject === 'unknown') isAboutAnybody = true;
      else clients.add(subject.client);
    }
    for (const client of clients) this.#count(client);
    if (isAboutAnybody) this.recordDerivedGlobalChange();
    return clients;
  }

  #count(client: string): void {
    this.#clients.set(client, (this.#clients.get(client) ?? 0) + 1);
    this.#changes += 1;
  }
}

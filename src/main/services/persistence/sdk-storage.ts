import type { SqlPage } from './query/page-query';
import type { SqlValue, StoreDatabase } from './store/connection';
import type { MirrorRow } from './store/rows';

export type { SqlValue, StoreDatabase } from './store/connection';
export type { MirrorRow } from './store/rows';

export interface StoredPage {
  readonly items: MirrorRow[];
  readonly total: number;
}

/** The signed-in user and the company they work in. */
export interface StoreAccount {
  readonly actorId: string;
  readonly companyId: string;
}

export interface BasicPageParams {
  readonly offset?: number;
  readonly limit?: number;
  readonly search?: string;
  readonly orderBy?: string;
  readonly orderDir?: 'ASC' | 'DESC';
}

/** The row, a redacted copy of it, or null when it must not be read. */
export type AdmitRow = (table: string, row: MirrorRow, actor: string) => MirrorRow | null;
export type AdmitBatch = (actor: string) => (table: string, row: MirrorRow) => MirrorRow | null;
export type CanPage = (actor: string, table: string) => boolean;
export type CanFilter = (actor: string, table: string, fields: readonly string[]) => boolean;

export interface KeptRow {
  readonly source: string;
  readonly keptAt: string;
  readonly row: MirrorRow;
}

export interface TableMetadata {
  readonly lastSyncAt: string | null;
  readonly lastModified: string | null;
  readonly rowCount: number;
}

export type EmbeddedRowsListener = (table: string, rows: readonly MirrorRow[]) => void;

export interface SdkStorageOptions {
  /** Asked when the store opens, never on import. */
  readonly userDataPath: () => string;
}

const pending = (): never => {
  throw new Error('Not there yet');
};

/** The signatures first, so that everything around the store can be written against them. */
export class SdkStorageService {
  constructor(readonly options: SdkStorageOptions) {}

  // --- life of the connection
  initialize(): Promise<void> {
    return pending();
  }
  close(): void {
    pending();
  }
  /** The open connection, or null; services that keep own tables in this file reach it through `sdkOutboxDb`. */
  get connection(): StoreDatabase | null {
    return pending();
  }

  // --- the account
  bindOwner(_userId: string | null | undefined): boolean {
    return pending();
  }
  getMirrorOwner(): string | null {
    return pending();
  }
  setMirrorOwner(_userId: string): void {
    pending();
  }
  /** Who is signed in, as the main SDK service knows it; set once at load. */
  setAccountSource(_source: () => StoreAccount | null): void {
    pending();
  }

  // --- layout
  hasTable(_name: string): boolean {
    return pending();
  }
  createTableFromData(_table: string, _sampleRow?: MirrorRow): void {
    pending();
  }
  ensureExpressionIndexes(_table: string): void {
    pending();
  }
  getStats(): {
    readonly tables: readonly { name: string; rowCount: number; lastSync: string | null }[];
  } {
    return pending();
  }

  // --- reads
  getRows(
    _table: string,
    _includeSoftDeleted = false,
    _bypassHealthAdmission = false,
  ): MirrorRow[] {
    return pending();
  }
  getRowsSince(_table: string, _since: string): MirrorRow[] {
    return pending();
  }
  getRowById(_table: string, _id: string): MirrorRow | null {
    return pending();
  }
  getRawRowById(_table: string, _id: string): MirrorRow | null {
    return pending();
  }
  getRowsSql(_table: string, _sql: string, _values: readonly SqlValue[]): MirrorRow[] {
    return pending();
  }
  getPageSql(_table: string, _page: SqlPage): StoredPage {
    return pending();
  }
  getBasicPageSql(_table: string, _params: BasicPageParams): StoredPage | null {
    return pending();
  }
  rawSelect(
    _sql: string,
    _values: readonly SqlValue[] = [],
    _physicalMaintenance = false,
  ): unknown[][] {
    return pending();
  }
  canPageBeforeHealthAdmission(_table: string): boolean {
    return pending();
  }
  canFilterBeforeHealthAdmission(_table: string, _fields: readonly string[]): boolean {
    return pending();
  }
  setHealthAdmission(
    _admit: AdmitRow,
    _admitBatch: AdmitBatch,
    _canPage: CanPage,
    _canFilter: CanFilter,
  ): void {
    pending();
  }
  getLocalReadRevision(): string | null {
    return pending();
  }

  // --- writes
  storeRows(_table: string, _rows: readonly MirrorRow[]): void {
    pending();
  }
  storeServerRows(_table: string, _rows: readonly MirrorRow[]): MirrorRow[] {
    return pending();
  }
  atomicWrite<T>(_write: () => T): T {
    return pending();
  }
  deleteRows(_table: string, _ids: readonly string[], _soft = true): void {
    pending();
  }
  clearTable(_table: string): void {
    pending();
  }
  clearAll(_options: { readonly keepOutboxFor?: string } = {}): void {
    pending();
  }
  fingerprintStoredRows(_table: string, _rows: readonly MirrorRow[]): Map<string, string> {
    return pending();
  }
  /** The server has committed these workout rows as they are stored now; older copies no longer replace them. */
  confirmWorkoutRows(_table: string, _ids: readonly string[]): void {
    pending();
  }
  newerConfirmedWorkoutRow(_table: string, _incoming: MirrorRow): MirrorRow | null {
    return pending();
  }
  /** Told of child rows that arrived inside their parents and changed; returns its release. */
  onEmbeddedRowsChanged(_listener: EmbeddedRowsListener): () => void {
    return pending();
  }

  // --- bookkeeping of synchronisation
  getMetadata(_table: string): TableMetadata {
    return pending();
  }
  setSyncCursor(_table: string, _cursor: string): void {
    pending();
  }
  getSyncCursor(_table: string): string | null {
    return pending();
  }
  getAllSyncCursors(): Map<string, string> {
    return pending();
  }
  clearSyncCursor(_table: string): boolean {
    return pending();
  }
  clearSyncCursors(): void {
    pending();
  }
  getPendingChangeTimestamps(_table: string): Map<string, string> {
    return pending();
  }
  getPendingOutboxCounts(): Map<string, number> {
    return pending();
  }

  // --- work kept over a forced sign-out
  keepRowsFor(_owner: string, _source: string, _rows: readonly MirrorRow[]): number {
    return pending();
  }
  countKeptWorkFor(_owner: string): number {
    return pending();
  }
  countKeptOutboxRows(_owner?: string): number {
    return pending();
  }
  filterKeptRowsFor(
    _owner: string,
    _filter: (source: string, row: MirrorRow) => MirrorRow | null,
  ): void {
    pending();
  }
  takeKeptOutbox(_userId: string): {
    readonly rows: readonly KeptRow[];
    readonly discarded: number;
  } {
    return pending();
  }

  // --- revisions that read models compare
  getAnalyticsScopeRevision(): string {
    return pending();
  }
  getAnalyticsInputRevision(_subject: string): string | null {
    return pending();
  }
  getAnalyticsCatalogRevision(): string {
    return pending();
  }
  /** Health consent or the scope of clients changed: reads may now answer otherwise. */
  moveAnalyticsScope(): void {
    pending();
  }

  // --- upkeep
  maybePrune(): void {
    pending();
  }
}

export const sdkStorage = new SdkStorageService({ userDataPath: () => pending() });

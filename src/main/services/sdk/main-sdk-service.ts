import { isRecord } from '@shared/core/guards';
import { sum } from '@shared/core/numbers';
import { countBucket } from '@shared/usage/count-bucket';
import { logger } from '../../logger';
import { reportMainUsageFeature } from '../performance/telemetry';
import { clearHealthPurgeListeners } from '../persistence/health/purge-listeners';
import { clearLocalReadCaches } from '../persistence/query/read-caches';
import { API_BASE_URL } from '../server-address';
import { type OfflineDependencies, offlineDependencies } from './offline/dependencies';
import { SdkOfflineRepository } from './offline/repository';
import { isAuthFailure } from './offline/server/failures';
import { QuorvandelSDK, type SdkConfig } from './quorvandel-sdk';
import { callServer, jsonOf, requestHeaders } from './server-call';
import { BaseTableClient } from './table-client';

export interface SdkServiceDependencies extends OfflineDependencies {
  readonly connect: (config: SdkConfig) => QuorvandelSDK;
  /** Returns whether a new access token is held. */
  readonly refreshToken: () => Promise<boolean>;
}

const dependencies: SdkServiceDependencies = {
  ...offlineDependencies,
  connect: (config) => new QuorvandelSDK(config),
  refreshToken: async () => false,
};

/** A queue that can't be read yet has nothing to send either. */
function hasWork(repo: SdkOfflineRepository): boolean {
  try {
    return repo.getPendingCount() > 0;
  } catch {
    return false;
  }
}

/**
 * The main process's one holder of the server session as the data layer sees it: who is signed
 * in, the table clients, and one offline repository for each table.
 */
export class MainSdkService {
  private sdk: QuorvandelSDK | null = null;
  private authToken: string | null = null;
  private userRoles: readonly string[] = [];
  private userId: string | null = null;
  private companyId: string | null = null;
  private currentClientContractId: string | null = null;
  private readonly apiBaseUrl = `${API_BASE_URL}/api/v1`;
  private readonly repos = new Map<string, SdkOfflineRepository>();
  private refreshing: Promise<boolean> | null = null;

  private refreshToken: SdkServiceDependencies['refreshToken'];

  constructor(private readonly deps: SdkServiceDependencies = dependencies) {
    this.refreshToken = deps.refreshToken;
    deps.store.setAccountSource(() =>
      this.userId && this.companyId ? { actorId: this.userId, companyId: this.companyId } : null,
    );
  }

  // --- the session, as the session service reports it ---------------------------

  setTokenRefresh(refresh: SdkServiceDependencies['refreshToken']): void {
    this.refreshToken = refresh;
  }
  setAuthToken(token: string | null): void {
    this.authToken = token;
  }
  getAuthToken(): string | null {
    return this.authToken;
  }
  setUserRoles(roles: readonly string[]): void {
    this.userRoles = roles;
  }
  getUserRoles(): readonly string[] {
    return this.userRoles;
  }
  setUserId(id: string | null): void {
    this.userId = id;
  }
  getUserId(): string | null {
    return this.userId;
  }
  setCompanyId(id: string | null): void {
    this.companyId = id;
  }
  getCompanyId(): string | null {
    return this.companyId;
  }
  /** The company that scopes reads, writes and identity guards. */
  getEffectiveTenantId(): string | null {
    return this.companyId;
  }
  setCurrentClientContractId(id: string | null): void {
    this.currentClientContractId = id;
  }
  getCurrentClientContractId(): string | null {
    return this.currentClientContractId;
  }
  getSDK(): QuorvandelSDK | null {
    return this.sdk;
  }
  getApiBaseUrl(): string {
    return this.apiBaseUrl;
  }
  isInitialized(): boolean {
    return this.sdk !== null;
  }
  isAuthenticated(): boolean {
    return this.authToken !== null;
  }

  // --- session lifecycle --------------------------------------------------------

  /** Rebuilds the server side of a session and opens the mirror for the signed-in user. */
  async initialize(
    config: { readonly authToken?: string | null; readonly userRoles?: readonly string[] } = {},
  ): Promise<void> {
    clearLocalReadCaches();
    this.authToken = config.authToken ?? null;
    this.userRoles = config.userRoles ?? [];
    this.disposeRepositories();
    // After the repositories: none of them may react to a purge of the next account.
    clearHealthPurgeListeners();
    this.sdk = this.deps.connect({
      ...this.clientOptions(),
      refreshToken: async () => ((await this.refreshOnce()) ? this.authToken : null),
      onError: (error) => logger.error('[Main SDK] Error:', error),
    });
    await this.deps.store.initialize();
    // Before the first query: a mirror that another account left behind is wiped here.
    this.deps.store.bindOwner(this.userId);
    logger.info('[Main SDK] Initialized successfully');
  }

  clear(): void {
    this.authToken = null;
    this.userRoles = [];
    this.userId = null;
    this.companyId = null;
    this.currentClientContractId = null;
    this.disposeRepositories();
  }

  disposeRepositories(): void {
    for (const repo of this.repos.values()) repo.dispose();
    this.repos.clear();
  }

  private clientOptions() {
    return {
      apiBaseUrl: this.apiBaseUrl,
      getAuthToken: () => this.authToken,
      getUserRoles: () => this.userRoles,
      getCurrentClientContractId: () => this.currentClientContractId,
    };
  }

  // --- server operations --------------------------------------------------------

  /** Runs an operation, and once more after a token refresh when the server refused the token. */
  async withAuthRetry<T>(
    context: string,
    operation: () => Promise<T>,
    refusesToken: (error: unknown) => boolean = isAuthFailure,
  ): Promise<T> {
    const { userId } = this;
    try {
      return await operation();
    } catch (error) {
      if (!refusesToken(error) || this.userId !== userId) throw error;
      logger.warn(`[Main SDK] ${context} failed with auth error, refreshing token`);
      // The new token may be another account's, in whose name this must not run.
      if (!(await this.refreshOnce()) || this.userId !== userId) throw error;
      return operation();
    }
  }

  /** All tables push at once, so an expired token is noticed by many and refreshed by one. */
  private refreshOnce(): Promise<boolean> {
    this.refreshing ??= this.refreshToken()
      .catch(() => false)
      .finally(() => {
        this.refreshing = null;
      });
    return this.refreshing;
  }

  getTableClient(table: string): BaseTableClient {
    if (!this.sdk) throw new Error('SDK not initialized');
    return (
      this.sdk.getTableClient(table) ??
      new BaseTableClient({ ...this.clientOptions(), tableName: table, useV2Mutations: false })
    );
  }

  /** The table's repository of this session; the next sign-in replaces it. */
  getOfflineRepo(table: string): SdkOfflineRepository {
    if (!this.sdk) throw new Error('SDK not initialized');
    const known = this.repos.get(table);
    if (known) return known;
    const repo = new SdkOfflineRepository(table, this.getTableClient(table), {
      ...this.deps,
      account: this,
    });
    this.repos.set(table, repo);
    return repo;
  }

  async syncAll(): Promise<{ synced: string[]; failed: string[] }> {
    const synced: string[] = [];
    const failed: string[] = [];
    for (const [table, repo] of [...this.repos]) {
      if (!hasWork(repo)) continue;
      try {
        await repo.sync();
        synced.push(table);
      } catch (error) {
        logger.error(`[Main SDK] Failed to sync ${table}:`, error);
        failed.push(table);
      }
    }
    return { synced, failed };
  }

  /**
   * Pushes every table that has queued changes. It never pulls: a storm of reconnects must not
   * become a download of every table.
   */
  async drainOutbox(reason: string): Promise<{ attempted: string[] }> {
    if (!this.isAuthenticated()) return { attempted: [] };
    const stored = this.storedCounts();
    const live = [...this.repos].filter(([, repo]) => hasWork(repo));
    // Repositories are built lazily: work of an earlier session is known from its counts alone.
    const attempted = [...new Set([...stored.keys(), ...live.map(([table]) => table)])];
    if (attempted.length === 0) return { attempted };
    logger.info(`[Main SDK] Draining outbox (${reason}): ${attempted.length} table(s)`);
    await Promise.all(
      attempted.map(async (table) => {
        try {
          await this.getOfflineRepo(table).pushPendingChanges(reason === 'logout');
        } catch (error) {
          logger.warn(`[Main SDK] Outbox drain of ${table} failed, will retry:`, error);
        }
      }),
    );
    this.reportDrain(sum(stored.values()));
    return { attempted };
  }

  private storedCounts(): ReadonlyMap<string, number> {
    try {
      return this.deps.store.getPendingOutboxCounts();
    } catch (error) {
      logger.warn('[Main SDK] Outbox drain could not read the persisted queue:', error);
      return new Map();
    }
  }

  private reportDrain(before: number): void {
    if (before === 0) return;
    let left = before;
    try {
      left = sum(this.deps.store.getPendingOutboxCounts().values());
    } catch {
      // Unreadable counts don't count as progress.
    }
    if (left >= before) return;
    reportMainUsageFeature('offline_writes_drained', {
      pending: countBucket(before),
      outcome: left === 0 ? 'ok' : 'error',
    });
  }

  /** When each table last changed on the server; null for a table without rows. */
  fetchSyncMetadata(): Promise<Map<string, string | null>> {
    return this.withAuthRetry('Sync metadata fetch', async () => {
      if (!this.authToken) throw new Error('No auth token for metadata fetch');
      const response = await callServer(`${this.apiBaseUrl}/sync/metadata`, {
        headers: requestHeaders(this.authToken),
      });
      if (!response.ok) throw new Error(`Metadata fetch failed: ${response.status}`);
      return tableStamps(await jsonOf(response));
    });
  }
}

function tableStamps(response: unknown): Map<string, string | null> {
  const tables = isRecord(response) && Array.isArray(response.tables) ? response.tables : [];
  return new Map(
    tables.flatMap((entry: unknown) =>
      isRecord(entry) && typeof entry.name === 'string'
        ? [
            [
              entry.name,
              typeof entry.last_modified === 'string' ? entry.last_modified || null : null,
            ],
          ]
        : [],
    ),
  );
}

export const mainSdkService = new MainSdkService();

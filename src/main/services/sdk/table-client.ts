/*
 * Pulls and pushes the rows of one table, choosing between version 1 and the version 2 routes of
 * the caller's silo. A pull checks the permission, sends its query, repeats it without sensor
 * options if the server doesn't know them, then validates the page and strips columns that the
 * role may not see. `pushChanges` checks permissions and drops closed columns before it sends,
 * whereas `pushBatch` does neither and relies on its caller. The only state that changes between
 * calls is the time until which pulls leave sensor options out.
 */
import { isRecord } from '@shared/core/guards';
import type { ServerRow } from '@shared/sdk/change-set';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import type { Permission } from '@shared/sdk/schema/access';
import { TABLE_MUTATIONS, TABLE_NAMESPACES, TABLE_V2_SYNC_PATHS } from '@shared/sdk/schema/tables';
import { type Silo, siloOf } from '@shared/sdk/silo';
import { deleteMutation, type Mutation, mutationsOf, type OutgoingChanges } from './mutations';
import { waitUntil } from './retry-delay';
import { type BatchResponse, sendBatch } from './send-batch';
import { callServer, jsonOf, requestHeaders } from './server-call';
import { syncHttpError } from './sync-http-error';
import type { SyncOptions } from './sync-options';
import { queryOf, refusesSensorOption, withoutSensorOptions } from './sync-query';
import { ACCEPTED, pushChangesV2, stripApiV1 } from './v2-dispatch';

export interface SyncPage {
  readonly data: readonly ServerRow[];
  readonly cursor?: string | null;
  /** What the next page's request sends as its cursor. */
  readonly next_cursor?: string | null;
  readonly has_more?: boolean;
  /** The sensor policy that the server applied to a page of `metric_entries`. */
  readonly sensor_history_days?: number;
  readonly sensor_history_before?: string;
  readonly omitted_metric_keys?: readonly string[];
  /** Set here, never by the server: it didn't know the sensor options and sent the page without. */
  readonly sensor_policy_fallback?: true;
}

export interface TableClientOptions {
  readonly tableName: string;
  /** The server's origin followed by `/api/v1`. */
  readonly apiBaseUrl: string;
  /**
   * An empty result makes the operation fail before any request.
   */
  readonly getAuthToken: () => MaybePromise<string | null | undefined>;
  readonly getUserRoles: () => MaybePromise<readonly string[]>;
  readonly getCurrentClientContractId?: () => MaybePromise<string | null>;
  readonly onError?: (error: Error) => void;
  readonly useV2Mutations?: boolean;
}

type MaybePromise<T> = T | Promise<T>;

/**
 * Five minutes, after which a pull tries the full query again, in case the server has learnt the
 * options since.
 */
const SENSOR_FALLBACK_MS = 300_000;

/**
 * A class of its own, so that a successful response with unusable content can be told from a
 * refusal, which is a `SyncHttpError`.
 */
export class InvalidSyncPageError extends Error {}

/**
 * Checks only what the pull itself relies on: rows that are records, and cursors that are texts,
 * null or absent. The other fields pass unchecked.
 */
function isSyncPage(page: unknown): page is SyncPage {
  const isCursor = (value: unknown): boolean => typeof (value ?? '') === 'string';
  return (
    isRecord(page) &&
    Array.isArray(page.data) &&
    page.data.every(isRecord) &&
    isCursor(page.cursor) &&
    isCursor(page.next_cursor)
  );
}

/**
 * The API client for one table. Token and roles are looked up for every operation, so a refreshed
 * session reaches clients that were built before it.
 */
export class BaseTableClient {
  readonly tableName: string;
  readonly apiBaseUrl: string;
  readonly getAuthToken: TableClientOptions['getAuthToken'];
  readonly getUserRoles: TableClientOptions['getUserRoles'];
  readonly getCurrentClientContractId: () => MaybePromise<string | null>;
  readonly onError: ((error: Error) => void) | undefined;
  readonly useV2Mutations: boolean;
  /** Until then the server's last refusal keeps sensor options out of every pull. */
  private sensorPolicyFallbackUntil = 0;

  constructor(options: TableClientOptions) {
    this.tableName = options.tableName;
    this.apiBaseUrl = options.apiBaseUrl;
    this.getAuthToken = options.getAuthToken;
    this.getUserRoles = options.getUserRoles;
    this.getCurrentClientContractId = options.getCurrentClientContractId ?? (() => null);
    this.onError = options.onError;
    this.useV2Mutations = options.useV2Mutations ?? false;
  }

  /** The silo that serves the caller. Silos are strict: a caller without one uses version 1. */
  async resolveNamespace(): Promise<Silo | 'v1'> {
    const silos = TABLE_NAMESPACES[this.tableName];
    if (!silos?.length) return 'v1';
    const roles = await this.getUserRoles();
    const own = siloOf(roles);
    // A caller whose silo isn't listed for the table gets version 1, never another silo. A
    // `client` pulling `tasks` thus calls `/api/v1/sync/tasks`.
    return own && silos.includes(own) ? own : 'v1';
  }

  /** Pulls one page. */
  async sync(options: SyncOptions = {}): Promise<SyncPage> {
    // Comes first, so that a forbidden pull neither asks for a token nor sends a request.
    await this.checkPermission('view');
    const token = await this.token();
    const full = queryOf(options);
    const reduced = withoutSensorOptions(full);
    // Compares the number of parameters, not their values, so an empty `omit_metric_keys=` counts
    // too.
    const asksForSensors = full.size > reduced.size;
    let fallback = waitUntil(this.sensorPolicyFallbackUntil) > 0;

    const address = await this.pullAddress();
    const request = (query: URLSearchParams): Promise<Response> =>
      callServer(query.size > 0 ? `${address}?${query}` : address, {
        headers: requestHeaders(token),
      });

    let response = await request(fallback ? reduced : full);
    // Without sensor options in the query a second request would be the same as the first, so it
    // is made only when there was something to leave out.
    if (asksForSensors && !fallback && (await refusesSensorOption(response))) {
      // Set only after a full query was refused. Pulls during the fallback don't prolong it, so a
      // full query is tried again at the latest with the first sensor pull after it.
      this.sensorPolicyFallbackUntil = Date.now() + SENSOR_FALLBACK_MS;
      fallback = true;
      response = await request(reduced);
    }
    // Judges the last response: after a repetition that is the reduced query's, and the first
    // refusal is forgotten.
    if (!response.ok) {
      throw await syncHttpError(
        response,
        `[${this.tableName} ${new URL(address).pathname}] `,
        `Sync failed (status ${response.status})`,
      );
    }

    const page = await jsonOf(response);
    if (!isSyncPage(page))
      throw new InvalidSyncPageError(`[${this.tableName}] Sync response without rows`);
    // Looked up again after the response, so the columns are filtered by the roles that hold now,
    // not by those at the start.
    const role = this.getMostPermissiveRole(await this.getUserRoles());
    // The order matters: `data` comes last and replaces the page's unfiltered rows. The server's
    // cursor becomes `next_cursor` only if it sent none, and the fallback is reported only to a
    // caller who asked for sensor options.
    return {
      ...page,
      ...(page.cursor && !page.next_cursor && { next_cursor: page.cursor }),
      ...(fallback && asksForSensors && { sensor_policy_fallback: true }),
      data: PermissionChecker.filterRestrictedColumnsArray(this.tableName, role, page.data),
    };
  }

  /** Pushes rows for a caller that has no outbox, after checking what the roles may write. */
  async pushChanges(changes: OutgoingChanges): Promise<BatchResponse> {
    // Each kind needs its own permission, and an empty list needs none. All checks come before the
    // first request, so a push that is partly forbidden sends nothing.
    if (changes.inserts?.length) await this.checkPermission('create');
    if (changes.updates?.length) await this.checkPermission('edit');
    if (changes.deletes?.length) await this.checkPermission('delete');
    const token = await this.token();
    const role = this.getMostPermissiveRole(await this.getUserRoles());
    const writable = this.filterWriteColumns(changes, role);

    // Needs both the option and a table with mutation routes. Otherwise the changes go out as one
    // batch.
    if (this.useV2Mutations && TABLE_MUTATIONS[this.tableName]) {
      const silo = await this.resolveNamespace();
      // A caller without a silo uses the batch route.
      if (silo !== 'v1') {
        const { tableName: table, apiBaseUrl } = this;
        return pushChangesV2({ table, apiBaseUrl, token, silo, changes: writable });
      }
    }
    const mutations = mutationsOf(this.tableName, writable);
    // Without a mutation no request is made, and the caller gets the same kind of result as after
    // a success.
    return mutations.length > 0 ? this.send(token, mutations, 'Push') : ACCEPTED;
  }

  /** Sends mutations as they are: the outbox has built them and decided what may be sent. */
  async pushBatch(
    mutations: readonly Mutation[],
    healthEpochs: ConsentEpochs = {},
  ): Promise<BatchResponse> {
    // The consents default to an empty object, not to undefined, so the header is sent as `{}`
    // even when the caller names none.
    return this.send(await this.token(), mutations, 'Batch push', healthEpochs);
  }

  /**
   * Goes through the batch route even when `useV2Mutations` is set.
   */
  async softDelete(id: string): Promise<BatchResponse> {
    await this.checkPermission('delete');
    return this.send(await this.token(), [deleteMutation(this.tableName, id)], 'Soft delete');
  }

  /**
   * Tells `onError` before it throws, so a refusal is reported even if the caller swallows the
   * rejection.
   */
  async checkPermission(permission: Permission): Promise<void> {
    const roles = await this.getUserRoles();
    if (PermissionChecker.hasPermissionMultiRole(this.tableName, roles, permission)) return;
    const refusal = new Error(`Permission denied: ${permission} on ${this.tableName}`);
    this.onError?.(refusal);
    throw refusal;
  }

  getMostPermissiveRole(roles: readonly string[]): string {
    return mostPermissiveRole(roles);
  }

  /** The changes without the columns that the role may not write. */
  filterWriteColumns<T extends OutgoingChanges>(changes: T, role: string): T {
    // Unites the columns that the role may not see with those that it may see but not change.
    const closed = new Set([
      ...PermissionChecker.getRestrictedColumns(this.tableName, role),
      ...PermissionChecker.getReadOnlyColumns(this.tableName, role),
    ]);
    const writable = (row: ServerRow): ServerRow =>
      Object.fromEntries(Object.entries(row).filter(([column]) => !closed.has(column)));
    // Only lists that were given are replaced, so a missing one stays missing. Deletes hold ids,
    // not rows, and pass as they are. The caller's own rows aren't changed.
    return {
      ...changes,
      ...(changes.inserts && { inserts: changes.inserts.map(writable) }),
      ...(changes.updates && { updates: changes.updates.map(writable) }),
    };
  }

  private async token(): Promise<string> {
    const token = await this.getAuthToken();
    if (!token) throw new Error('No auth token available');
    return token;
  }

  private async pullAddress(): Promise<string> {
    const namespace = await this.resolveNamespace();
    if (namespace === 'v1') return `${this.apiBaseUrl}/sync/${this.tableName}`;
    const path = TABLE_V2_SYNC_PATHS[this.tableName];
    // The two tables of the schema must agree: a table with silos needs a path too. Falling back
    // to version 1 here would hide the mismatch.
    if (!path) {
      throw new Error(
        `[${this.tableName}] has a v2 namespace but no v2 sync path — regenerate the SDK`,
      );
    }
    return `${stripApiV1(this.apiBaseUrl)}/api/v2/${namespace}/${path}`;
  }

  /**
   * The common way to the batch route. `action` opens the message of a refusal, as in `Batch push
   * failed (status 429)`, and the consents are passed on only if given, which decides whether
   * their header is sent.
   */
  private send(
    token: string,
    mutations: readonly Mutation[],
    action: string,
    healthEpochs?: ConsentEpochs,
  ): Promise<BatchResponse> {
    return sendBatch({
      apiBaseUrl: this.apiBaseUrl,
      token,
      mutations,
      ...(healthEpochs && { healthEpochs }),
      refusal: [`[${this.tableName} /sync/batch] `, action],
    });
  }
}

import { type EntityName, entityNameOf } from '@shared/sdk/entity-channels';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import type { Permission } from '@shared/sdk/schema/access';
import { PERMISSIONS } from '@shared/sdk/schema/permissions';
import { isServerTable, type ServerTable, serverTables } from '@shared/sdk/schema/tables';
import { type Mutation, mutationsOf, type OutgoingChanges } from './mutations';
import { type BatchResponse, sendBatch } from './send-batch';
import { BaseTableClient, type TableClientOptions } from './table-client';

export interface SdkConfig extends Omit<TableClientOptions, 'tableName'> {
  readonly refreshToken?: () => Promise<string | null>;
}

export interface TableChanges extends OutgoingChanges {
  readonly table: string;
}

/** One client for every server table, under the table's camelCase name: `sdk.clientNotes`. */
type TableAccessors = { readonly [T in ServerTable as EntityName<T>]: BaseTableClient };

/** What a role, or the most permissive one of several, may do with the server's tables. */
export interface RoleCapabilities {
  readonly role: string;
  readonly canView: readonly string[];
  readonly canCreate: readonly string[];
  readonly canEdit: readonly string[];
  readonly canDelete: readonly string[];
  readonly restrictedTables: readonly {
    readonly table: string;
    readonly restrictedColumns: readonly string[];
  }[];
}

const NOTHING_SENT = {
  success: true,
  summary: { total: 0, succeeded: 0, failed: 0, skipped: 0 },
  operations: { inserts: 0, updates: 0, deletes: 0 },
  results: [],
} as const;

function tablesWith(permission: Permission, role: string | readonly string[]): string[] {
  const roles = typeof role === 'string' ? [role] : role;
  return Object.keys(PERMISSIONS).filter((table) =>
    PermissionChecker.hasPermissionMultiRole(table, roles, permission),
  );
}

/** The table clients of one sign-in, each built on first use. */
class TableClients {
  readonly config: SdkConfig;
  readonly clients = new Map<ServerTable, BaseTableClient>();

  constructor(config: SdkConfig) {
    this.config = config;
  }

  /** The client of a table that the server contract names; nothing for any other name. */
  getTableClient(table: string): BaseTableClient | undefined {
    if (!isServerTable(table)) return undefined;
    const known = this.clients.get(table);
    if (known) return known;
    const { refreshToken: _, ...options } = this.config;
    const client = new BaseTableClient({ ...options, tableName: table });
    this.clients.set(table, client);
    return client;
  }
}

for (const table of serverTables) {
  Object.defineProperty(TableClients.prototype, entityNameOf(table), {
    get(this: TableClients) {
      return this.getTableClient(table);
    },
  });
}

const NamedTableClients = TableClients as new (config: SdkConfig) => TableClients & TableAccessors;

/** The coaching server's tables, as one object for the length of a sign-in. */
export class QuorvandelSDK extends NamedTableClients {
  /**
   * Pushes the changes of several tables at once. The caller is responsible for rights and columns.
   */
  async bulkSync(changeSets: readonly TableChanges[]): Promise<BatchResponse> {
    const token = await this.token();
    const mutations = changeSets.flatMap((changes) => mutationsOf(changes.table, changes));
    if (mutations.length === 0) return NOTHING_SENT;
    return this.send(token, mutations, '[bulkSync /sync/batch] ');
  }

  /** Pushes mutations of any tables, under the consents that their health data were entered with. */
  async pushBatch(
    mutations: readonly Mutation[],
    healthEpochs: ConsentEpochs = {},
  ): Promise<BatchResponse> {
    return this.send(await this.token(), mutations, '[/sync/batch] ', healthEpochs);
  }

  getAccessibleTables(role: string | readonly string[]): string[] {
    return tablesWith('view', role);
  }

  getCreatableTables(role: string | readonly string[]): string[] {
    return tablesWith('create', role);
  }

  getEditableTables(role: string | readonly string[]): string[] {
    return tablesWith('edit', role);
  }

  getDeletableTables(role: string | readonly string[]): string[] {
    return tablesWith('delete', role);
  }

  getRoleCapabilities(role: string): RoleCapabilities {
    return {
      role,
      canView: this.getAccessibleTables(role),
      canCreate: this.getCreatableTables(role),
      canEdit: this.getEditableTables(role),
      canDelete: this.getDeletableTables(role),
      restrictedTables: Object.keys(PERMISSIONS).flatMap((table) => {
        const restrictedColumns = PermissionChecker.getRestrictedColumns(table, role);
        return restrictedColumns.length > 0 ? [{ table, restrictedColumns }] : [];
      }),
    };
  }

  private async token(): Promise<string> {
    const token = await this.config.getAuthToken();
    if (!token) throw new Error('No auth token available');
    return token;
  }

  private send(
    token: string,
    mutations: readonly Mutation[],
    prefix: string,
    healthEpochs?: ConsentEpochs,
  ): Promise<BatchResponse> {
    return sendBatch({
      apiBaseUrl: this.config.apiBaseUrl,
      token,
      mutations,
      ...(healthEpochs && { healthEpochs }),
      refusal: [prefix, 'Batch push'],
    });
  }
}

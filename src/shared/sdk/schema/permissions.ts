import { isManagementRole } from '../staff-roles';
import { type Permission, ROLES, type Role } from './access';
import type { ClientScope, TableDefinition } from './table-definition';
import { TABLES, tableNames } from './tables';

/** What one role may do with one table. Absent members count as false or empty. */
export interface TablePermission {
  readonly canView?: boolean;
  readonly canCreate?: boolean;
  readonly canEdit?: boolean;
  readonly canDelete?: boolean;
  readonly restrictedColumns?: readonly string[];
  readonly readOnlyColumns?: readonly string[];
  readonly hasRowFilter?: boolean;
  readonly rowFilter?: string;
  readonly hasWriteRowFilter?: boolean;
  readonly writeRowFilter?: string;
}

const MEMBERS: Readonly<Record<Permission, keyof TablePermission>> = {
  view: 'canView',
  create: 'canCreate',
  edit: 'canEdit',
  delete: 'canDelete',
};

/**
 * The rows that a trainer reads, as the server's filter: terms joined by `OR`. `clients($user_id)`
 * are the users whom the caller looks after, `contracts($user_id)` their contracts; a table's name
 * denotes the keys of its rows that the caller may read.
 */
function trainerFilter(scope: ClientScope): string {
  const { client, contract, parent, sharedThrough, sharedWhen, sharedWithout } = scope;
  return [
    client && `${client} = $user_id OR ${client} IN clients($user_id)`,
    contract && `${contract} IN contracts($user_id)`,
    parent && `${parent[0]} IN ${parent[1]}`,
    sharedThrough && `${sharedThrough[0]} IN ${sharedThrough[1]}`,
    sharedWhen && `${sharedWhen} = true`,
    sharedWithout && `${sharedWithout} IS NULL`,
  ]
    .filter(Boolean)
    .join(' OR ');
}

/** Leaders see the whole company, trainers their clients, everybody else themselves. */
function rowFilter(role: Role, scope: ClientScope): string | undefined {
  if (isManagementRole(role)) return undefined;
  if (role === 'trainer') return trainerFilter(scope);
  return scope.client && `${scope.client} = $user_id`;
}

function permissionOf(definition: TableDefinition, role: Role): TablePermission {
  const granted: readonly Permission[] = definition.access[role] ?? [];
  const filter = definition.personal ?? (definition.scope && rowFilter(role, definition.scope));
  return {
    ...Object.fromEntries(granted.map((permission) => [MEMBERS[permission], true])),
    ...(definition.hidden && { restrictedColumns: definition.hidden.split(/\s+/) }),
    ...(filter && { hasRowFilter: true, rowFilter: filter }),
    ...(role === 'trainer' &&
      definition.author && {
        hasWriteRowFilter: true,
        writeRowFilter: `${definition.author} = $user_id`,
      }),
  };
}

/** The permission matrix: table, then role. What it doesn't name is closed. */
export const PERMISSIONS: Readonly<
  Record<string, Readonly<Record<string, TablePermission | undefined>> | undefined>
> = Object.fromEntries(
  tableNames.map((table) => {
    const definition = TABLES[table];
    const roles = ROLES.filter((role) => definition.access[role]);
    return [table, Object.fromEntries(roles.map((role) => [role, permissionOf(definition, role)]))];
  }),
);

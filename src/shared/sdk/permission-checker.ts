/*
 * Answers what a role may do with a table, which columns are withheld or read-only for it, and
 * which rows it is confined to, all read from `PERMISSIONS` through `recordOf`. Nothing here keeps
 * state. Only the check for several roles reduces them to one, by `mostPermissiveRole`; the other
 * look-ups expect a single role. Row filters are returned as text and are not applied here.
 */
import { ownEntry } from '../core/own-entry';
import { ROLES } from './schema/access';
import { PERMISSIONS, type TablePermission } from './schema/permissions';

type Row = Readonly<Record<string, unknown>>;

/**
 * A Map knows only the names put into it, so 'read' or 'constructor' gives undefined, which
 * `hasPermission` refuses.
 */
const MEMBERS = new Map<string, 'canView' | 'canCreate' | 'canEdit' | 'canDelete'>([
  ['view', 'canView'],
  ['create', 'canCreate'],
  ['edit', 'canEdit'],
  ['delete', 'canDelete'],
]);

function recordOf(table: string, role: string): TablePermission | undefined {
  const roles = ownEntry(PERMISSIONS, table);
  return roles && ownEntry(roles, role);
}

/**
 * The one role of a list by which the whole list is evaluated. An unknown role (a platform
 * operator's) outranks all others, and since no table grants it anything, its holder is refused
 * everywhere.
 */
export function mostPermissiveRole(roles: readonly string[]): string {
  const rank = (role: string): number => (ROLES as readonly string[]).indexOf(role);
  // The strict comparison keeps the earlier role on a tie. Starting from 'client' at rank 4, an
  // empty list stays there, and so does 'personal_pro' at rank 5.
  return roles.reduce((pick, role) => (rank(role) < rank(pick) ? role : pick), 'client');
}

function without<T extends Row>(row: T, columns: readonly string[]): T {
  // A row with none of these columns comes back as the same object, so callers must not treat the
  // result as their own copy.
  if (!columns.some((column) => column in row)) return row;
  return Object.fromEntries(Object.entries(row).filter(([name]) => !columns.includes(name))) as T;
}

/** Look-ups in the permission matrix. Anything unknown is denied. */
export const PermissionChecker = {
  PERMISSIONS,

  hasPermission(table: string, role: string, permission: string): boolean {
    const member = MEMBERS.get(permission);
    return member !== undefined && recordOf(table, role)?.[member] === true;
  },

  hasPermissionMultiRole(table: string, roles: readonly string[], permission: string): boolean {
    return PermissionChecker.hasPermission(table, mostPermissiveRole(roles), permission);
  },

  getRestrictedColumns(table: string, role: string): readonly string[] {
    // The list is also empty for an unknown table or role, so it grants nothing; `hasPermission`
    // decides that.
    return recordOf(table, role)?.restrictedColumns ?? [];
  },

  getReadOnlyColumns(table: string, role: string): readonly string[] {
    return recordOf(table, role)?.readOnlyColumns ?? [];
  },

  isColumnRestricted(table: string, role: string, column: string): boolean {
    return PermissionChecker.getRestrictedColumns(table, role).includes(column);
  },

  isColumnReadOnly(table: string, role: string, column: string): boolean {
    return PermissionChecker.getReadOnlyColumns(table, role).includes(column);
  },

  filterRestrictedColumns<T extends Row>(table: string, role: string, row: T): T {
    return without(row, PermissionChecker.getRestrictedColumns(table, role));
  },

  filterRestrictedColumnsArray<T extends Row>(
    table: string,
    role: string,
    rows: readonly T[],
  ): T[] {
    // Looked up once for all rows. The array is new, but rows that lose nothing are still the
    // caller's objects.
    const restricted = PermissionChecker.getRestrictedColumns(table, role);
    return rows.map((row) => without(row, restricted));
  },

  hasRowFilter(table: string, role: string): boolean {
    return recordOf(table, role)?.hasRowFilter ?? false;
  },

  getRowFilter(table: string, role: string): string | undefined {
    const record = recordOf(table, role);
    return record?.hasRowFilter ? record.rowFilter : undefined;
  },

  getWriteRowFilter(table: string, role: string): string | undefined {
    const record = recordOf(table, role);
    // A write filter replaces the read filter and is not combined with it, so it has to be
    // complete in itself.
    return record?.hasWriteRowFilter
      ? record.writeRowFilter
      : PermissionChecker.getRowFilter(table, role);
  },
};

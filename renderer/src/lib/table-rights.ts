import { PermissionChecker } from '@shared/sdk/permission-checker';

export interface TableRights {
  readonly canView: boolean;
  readonly canCreate: boolean;
  readonly canEdit: boolean;
  readonly canDelete: boolean;
}

/** What a role may do with the rows of a table; nothing when either of them is unknown. */
export function tableRightsFor(table: string, role: string | null | undefined): TableRights {
  const may = (permission: string) =>
    PermissionChecker.hasPermission(table, role ?? '', permission);
  return {
    canView: may('view'),
    canCreate: may('create'),
    canEdit: may('edit'),
    canDelete: may('delete'),
  };
}

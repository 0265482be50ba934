import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import type { TableName } from '@shared/sdk/schema/tables';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { forbidden, notFound } from '../http/refusal';
import type { Caller } from '../people/caller';
import type { Database } from '../tables/database';
import type { RowAccess } from '../tables/row-access';
import type { Row } from '../tables/stored-table';

type Right = 'view' | 'create' | 'edit' | 'delete';

/** What routes beside the sync protocol ask before they touch a table. */
export class Reach {
  constructor(
    private readonly database: Database,
    private readonly access: RowAccess,
  ) {}

  assert({ roles }: Caller, right: Right, table: TableName): void {
    const role = mostPermissiveRole(roles);
    if (PermissionChecker.hasPermission(table, role, right)) return;
    throw forbidden(`${role} may not ${right} ${table}`);
  }

  /** A live row that the caller may see; any other is not found. */
  row(caller: Caller, table: TableName, key: string | undefined): Row {
    const row = this.database.live(table, key);
    if (!row || !this.access.reader(caller, table)(row)) throw notFound(`Row of ${table}`);
    return row;
  }

  /** What staff set up for a client, leaders do for everybody and trainers for their own clients. */
  assertLooksAfter(caller: Caller, clientId: string | undefined): void {
    const contracts = this.database.find('client_contracts', (row) => row.client_id === clientId);
    const isOwn = contracts.some(this.access.reader(caller, 'client_contracts'));
    if (!isOwn || !hasStaffRole(caller.roles)) throw forbidden('This client is not one of yours');
  }

  company(caller: Caller): string {
    if (caller.companyId === null) throw forbidden('This account belongs to no company');
    return caller.companyId;
  }
}

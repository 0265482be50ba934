/*
 * Turns one mutation of a push into a change of the database, or throws a `MutationRefusal` that
 * names the reason. `apply` settles the table, the operation and the right of the role, then hands
 * over to a delete or a write. A write first strips closed columns, then tests the stored row, the
 * stamps, the company, the parents and the uniqueness, and stores the row only after all of these
 * have passed. The row that comes back goes into the `Outcome`.
 */
import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import { mostPermissiveRole, PermissionChecker } from '@shared/sdk/permission-checker';
import { RESTORABLE_TABLES } from '@shared/sdk/recyclable';
import { parentLinksFor } from '@shared/sdk/schema/references';
import {
  isServerTable,
  isTableName,
  type TableName,
  tableColumnAllowSets,
} from '@shared/sdk/schema/tables';
import { asStored } from '../chat/archiving';
import { earlier, parseInstant } from '../clock';
import type { Caller } from '../people/caller';
import { type Database, definitionOf, isLive } from '../tables/database';
import type { RowAccess } from '../tables/row-access';
import type { Row } from '../tables/stored-table';
import { checkColumns } from './column-check';
import { type Mutation, MutationRefusal } from './mutation';
import type { Outcome } from './outcomes';

const RIGHTS = { create: 'create', update: 'edit', delete: 'delete' } as const;

/** Applies one mutation under the rights of its sender, or refuses it. */
export class MutationWriter {
  constructor(
    private readonly database: Database,
    private readonly access: RowAccess,
  ) {}

  apply(caller: Caller, { table, operation, payload }: Mutation): Outcome {
    if (!isTableName(table)) throw new MutationRefusal('invalid_table', `No table ${table}`);
    if (!isServerTable(table)) {
      throw new MutationRefusal('table_not_configured', `${table} is not synchronised`);
    }
    // Narrows the operation from free text to the three keys of `RIGHTS`, so the lookup below
    // can't miss.
    if (operation !== 'create' && operation !== 'update' && operation !== 'delete') {
      throw new MutationRefusal('unknown_operation', `No operation ${operation}`);
    }
    const role = mostPermissiveRole(caller.roles);
    if (!PermissionChecker.hasPermission(table, role, RIGHTS[operation])) {
      throw new MutationRefusal('permission_denied', `${role} may not ${operation} ${table}`);
    }
    const row =
      operation === 'delete'
        ? this.#delete(caller, table, payload)
        : this.#write(caller, table, payload, operation === 'create');
    return { applied: operation, table, row };
  }

  /**
   * A live row is marked as deleted; one already deleted is erased if its table is restorable, and
   * its last state is returned. A deleted row of another table, or one the caller can't see,
   * counts as not there.
   */
  #delete(caller: Caller, table: TableName, payload: UnknownRecord): Row {
    const key = payload[this.database.table(table).key];
    const stored = this.#changeable(caller, table, key);
    if (stored && !isLive(stored) && RESTORABLE_TABLES.has(table)) {
      // Deleting what is in the recycle bin erases it.
      this.database.remove(table, String(key));
      return stored;
    }
    const deleted = stored && isLive(stored) && this.database.delete(table, String(key));
    if (!deleted) throw notThere(table);
    return deleted;
  }

  #write(caller: Caller, table: TableName, payload: UnknownRecord, creates: boolean): Row {
    const { key } = this.database.table(table);
    // Only a create may come without a key; it gets a random one.
    const id = payload[key] ?? (creates ? randomUUID() : undefined);
    // The key is put back after the filtering, so that a column closed to the role can't cost the
    // row its identity.
    const columns = checkColumns(table, { ...allowed(caller, table, payload), [key]: id }, creates);
    const stored = this.database.get(table, id);
    // An update that sets `deleted_at` to null may reach a deleted row and bring it back. For
    // other updates such a row is not there.
    const restores = columns.deleted_at === null;
    if (!creates && !(stored && (isLive(stored) || restores))) throw notThere(table);
    // A create whose id is already stored becomes a write over that row, so it needs the same
    // access as an update. `#changeable` throws by itself if the row may be read but not written.
    if (stored && !this.#changeable(caller, table, id)) {
      throw creates
        ? new MutationRefusal('tenant_mismatch', 'This id belongs to another company')
        : notThere(table);
    }
    if (stored) this.#compareStamps(stored, payload, key);
    const next = this.#completed(caller, table, columns, stored, creates);
    this.#assertParents(caller, table, next);
    this.#assertUnique(table, next);
    if (table === 'kb_courses') assertMayPublish(caller, stored, next);
    // A user who opens a chat is not a member of it yet; only clients bind a new row.
    const bound = !creates || definitionOf(table).scope !== undefined;
    // `#changeable` tested the row as it was; this tests it as it would become, with the change
    // laid over the stored fields. Without it, a caller could move a row to where they may not
    // write.
    if (bound && !this.access.writer(caller, table)({ ...stored, ...next, updated_at: '' })) {
      throw new MutationRefusal('permission_denied', `This row of ${table} is out of reach`);
    }
    const isConversation = table === 'chat_conversations';
    const row = this.database.write(
      table,
      isConversation ? asStored(caller.userId, next, stored) : next,
    );
    // Looks at the change, not at the stored row: an edit that doesn't mention `is_active` leaves
    // the other plans alone.
    if (table === 'nutrition_plans' && next.is_active) this.#switchOffBeside(row);
    return row;
  }

  /** A contract has one nutrition plan switched on: the last one. */
  #switchOffBeside({ id, client_contract_id, is_template }: Row): void {
    if (is_template || !client_contract_id) return;
    const isBeside = (other: Row) =>
      other.id !== id && other.client_contract_id === client_contract_id && !other.is_template;
    for (const other of this.database.find('nutrition_plans', isBeside))
      if (other.is_active)
        this.database.write('nutrition_plans', { id: other.id, is_active: false });
  }

  /** The stored row. One that the caller may not see is not there, a closed one is refused. */
  #changeable(caller: Caller, table: TableName, key: unknown): Row | undefined {
    const row = this.database.get(table, key);
    if (!row || !this.access.reader(caller, table)(row)) return undefined;
    if (this.access.writer(caller, table)(row)) return row;
    throw new MutationRefusal('permission_denied', `This row of ${table} may only be read`);
  }

  /** Last writer wins: a change that was made before the stored one loses. */
  #compareStamps(stored: Row, payload: UnknownRecord, key: string): void {
    const now = this.database.clock.instant();
    // A missing or unreadable stamp counts as now, and one from the future is cut back to now.
    // With a stored row of 10:05 and a clock at 10:10, an edit of 10:00 loses, while one of 10:20
    // counts as 10:10 and wins. Equal stamps win too.
    const stamp = earlier(parseInstant(payload.updated_at) ?? now, now);
    if (stored.updated_at <= stamp) return;
    const { updated_at, sync_version } = stored;
    throw new MutationRefusal('conflict_concurrent_update', 'The row was changed after this edit', {
      client_updated_at: stamp,
      server_updated_at: updated_at,
      server_row: { [key]: stored[key], updated_at, sync_version },
    });
  }

  /** Keeps the row in its company and adds the server's own fields to a new one. */
  #completed(
    { companyId }: Caller,
    table: TableName,
    columns: UnknownRecord,
    stored: Row | undefined,
    creates: boolean,
  ): UnknownRecord {
    // The company of a stored row takes precedence over the caller's. A `company_id` that is left
    // out or null passes the test.
    const company = stored?.company_id ?? companyId;
    if ((columns.company_id ?? company) !== company) {
      throw new MutationRefusal('tenant_mismatch', 'The row belongs to another company');
    }
    // A create over a deleted row revives it, unless it brings a `deleted_at` of its own. The
    // company is filled in for a create and in place of an explicit null, so a row can't be
    // detached from its company.
    return {
      ...columns,
      ...(creates && stored && !isLive(stored) && { deleted_at: columns.deleted_at ?? null }),
      ...((columns.company_id === null || creates) &&
        namesCompany(table) && { company_id: company }),
    };
  }

  /** The rows that this one points to have to exist, and in the same company. */
  #assertParents(caller: Caller, table: TableName, row: UnknownRecord): void {
    // The client column of a table's scope is checked as a link to `profiles`, besides the
    // declared parent links. A link that is null or not part of the change is skipped, since its
    // key isn't a string.
    const { client } = definitionOf(table).scope ?? {};
    const person = client ? [{ column: client, table: 'profiles' }] : [];
    for (const { column, table: parent } of [...person, ...parentLinksFor(table)]) {
      const key = row[column];
      if (typeof key !== 'string' || !isTableName(parent)) continue;
      const above = this.database.get(parent, key);
      if (above && this.access.insideCompany(caller, parent)(above)) continue;
      throw above
        ? new MutationRefusal('tenant_mismatch', `${table}.${column} leads to another company`)
        : new MutationRefusal('fk_parent_missing', `${table}.${column}: no such row in ${parent}`);
    }
  }

  #assertUnique(table: TableName, row: UnknownRecord): void {
    const columns = UNIQUE_KEYS[table];
    if (!columns) return;
    // A twin has to match in all columns of the key: the same course assigned to two people is no
    // duplicate. The row itself is left out by its id, so that it can be saved again.
    const twins = this.database.find(
      table,
      (other) => other.id !== row.id && columns.every((column) => other[column] === row[column]),
    );
    if (twins.length === 0) return;
    throw new MutationRefusal(
      'validation_error',
      `duplicate key value violates unique constraint "${table}_${columns.join('_')}_key"`,
    );
  }
}

const UNIQUE_KEYS: Partial<Record<TableName, readonly string[]>> = {
  kb_assignments: ['course_id', 'assigned_to'],
  company_habit_templates: ['company_id', 'name'],
};

function assertMayPublish({ roles }: Caller, stored: Row | undefined, next: UnknownRecord): void {
  // Sending the flag unchanged is no publishing. A new course has no stored flag, which counts as
  // false, so anybody who gets this far may create it with `is_public` false, but not with true.
  const changes = 'is_public' in next && Boolean(next.is_public) !== Boolean(stored?.is_public);
  if (!changes || roles.some((role) => role === 'owner' || role === 'admin')) return;
  throw new MutationRefusal('permission_denied', 'Only an owner or an admin publishes a course');
}

/**
 * A table without a column list is taken to have the column.
 */
const namesCompany = (table: TableName) =>
  tableColumnAllowSets.get(table)?.has('company_id') ?? true;

/** The payload without the columns that the caller's role may not write. */
function allowed({ roles }: Caller, table: TableName, payload: UnknownRecord): UnknownRecord {
  // Closed columns are dropped without a word, so the rest of the payload still goes through.
  const role = mostPermissiveRole(roles);
  const closed = new Set([
    ...PermissionChecker.getRestrictedColumns(table, role),
    ...PermissionChecker.getReadOnlyColumns(table, role),
  ]);
  return Object.fromEntries(Object.entries(payload).filter(([name]) => !closed.has(name)));
}

const notThere = (table: string) =>
  new MutationRefusal('conflict_not_found', `The row of ${table} is not there`);

import { AsyncLocalStorage } from 'node:async_hooks';
import { isDeepStrictEqual } from 'node:util';
import type { UnknownRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import type { Route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { Commit, Database } from '../tables/database';

const AUDITED: ReadonlySet<TableName> = new Set([
  'companies',
  'profiles',
  'user_company_roles',
  'client_contracts',
  'client_goals',
  'client_trainer_assignments',
  'manager_trainer_assignments',
]);

/** Of a goal only its beginning and its completion are recorded. */
const isAudited = ({ table, operation, row, before }: Commit): boolean =>
  table === 'client_goals'
    ? operation === 'created' || (row.status === 'completed' && before?.status !== 'completed')
    : AUDITED.has(table);

const ACTIONS = { created: 'INSERT', updated: 'UPDATE', deleted: 'DELETE' } as const;
const BOOKKEEPING = ['created_at', 'updated_at', 'sync_version'];

/** One for all servers: Node.js 20 carries each that was ever made from promise to promise. */
const currentCaller = new AsyncLocalStorage<Caller>();

/** Records who changed people, roles, contracts, goals or the company, whichever route they took. */
export class AuditTrail {
  constructor(private readonly database: Database) {}

  /** The same route, whose writes are booked to its caller. */
  attributed(route: Route): Route {
    if (route.open) return route;
    return { ...route, handle: (call) => currentCaller.run(call.caller, route.handle, call) };
  }

  follow(commits: readonly Commit[]): void {
    const caller = currentCaller.getStore();
    if (!caller) return;
    for (const commit of commits.filter(isAudited)) {
      const values = valuesOf(commit);
      if (!values) continue;
      this.database.write('audit_log', {
        company_id: commit.row.company_id ?? caller.companyId,
        table_name: commit.table,
        primary_key: { id: commit.key },
        action: ACTIONS[commit.operation],
        changed_by: caller.userId,
        changed_at: this.database.clock.instant(),
        ...values,
      });
    }
  }
}

/** An update keeps only the columns that it changed; null when it changed none. */
function valuesOf({ operation, row, before }: Commit) {
  if (operation === 'created') return { row_old: null, row_new: row };
  if (operation === 'deleted') return { row_old: before, row_new: null };
  const changed = Object.keys(row).filter(
    (column) => !BOOKKEEPING.includes(column) && !isDeepStrictEqual(row[column], before?.[column]),
  );
  const pick = (from: UnknownRecord = {}) =>
    Object.fromEntries(changed.map((column) => [column, from[column] ?? null]));
  return changed.length > 0 ? { row_old: pick(before), row_new: pick(row) } : null;
}

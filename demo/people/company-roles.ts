import type { Commit, Database } from '../tables/database';
import type { Accounts } from './accounts';
import type { Sessions } from './sessions';

const isPersonal = (role: string) => role.startsWith('personal_');

/**
 * An account's rights follow from its roles in the company. A change of them ends its sessions, since
 * an application learns its roles when it signs in.
 */
export class CompanyRoles {
  constructor(
    private readonly database: Database,
    private readonly accounts: Accounts,
    private readonly sessions: Sessions,
  ) {}

  follow(commits: readonly Commit[]): void {
    for (const { table, row } of commits) {
      if (table === 'user_company_roles') this.#apply(String(row.user_id), row.company_id);
    }
  }

  #apply(userId: string, companyId: unknown): void {
    const account = this.accounts.byId(userId);
    if (!account || account.companyId !== companyId) return;
    const held = this.database.find(
      'user_company_roles',
      (row) => row.user_id === userId && row.company_id === companyId,
    );
    const roles = new Set([
      ...account.roles.filter(isPersonal),
      ...held.map(({ role }) => String(role)),
    ]);
    const isSame =
      roles.size === account.roles.length && account.roles.every((role) => roles.has(role));
    if (isSame) return;
    this.accounts.change(userId, { roles: [...roles] });
    this.sessions.endAllOf(userId);
  }
}

import { hasStaffRole, isManagementRole } from '@shared/sdk/staff-roles';
import type { Account, Accounts } from '../people/accounts';
import { type Commit, type Database, isLive } from '../tables/database';
import type { Relations } from '../tables/relations';
import type { Row } from '../tables/stored-table';
import type { Broker } from './broker';

/**
 * Orders the workstations to drop what their users may not hold any more: a client's health data
 * after a withdrawn consent, and everything of a client whom a trainer has lost.
 */
export class PurgeOrders {
  constructor(
    private readonly database: Database,
    private readonly relations: Relations,
    private readonly accounts: Accounts,
    private readonly broker: Broker,
  ) {}

  follow(commits: readonly Pick<Commit, 'table' | 'row'>[]): void {
    for (const { table, row } of commits) {
      if (table === 'health_data_consent' && row.revoked_at) this.#purgeHealth(row);
      if (table === 'staff_scope_revocations' && isLive(row)) this.#purgeScope(row);
      if (table === 'client_contracts') this.#followClient(row.client_id);
      if (table === 'client_trainer_assignments') this.#followClient(this.#clientOf(row));
      if (table === 'trainer_substitutions') this.#followSubstitute(row);
      if (table === 'user_company_roles') this.#followRole(row);
    }
  }

  #purgeHealth({ user_id, company_id, category }: Row): void {
    const order = { t: '__health_purge', puid: user_id, pcats: [category] };
    for (const { userId, companyId, roles } of this.accounts.all) {
      if (companyId === company_id && hasStaffRole(roles)) {
        this.broker.publish(userId, 'sync-hints', order);
      }
    }
  }

  #purgeScope({ staff_user_id, client_id, client_contract_id }: Row): void {
    const order = { t: '__scope_purge', puid: client_id };
    const contract = typeof client_contract_id === 'string' && { pcid: client_contract_id };
    this.broker.publish(String(staff_user_id), 'sync-hints', { ...order, ...contract });
  }

  #clientOf({ client_contract_id }: Row): unknown {
    return this.database.get('client_contracts', client_contract_id)?.client_id;
  }

  /** Whom one trainer takes over, another one loses, and with them whoever covers for that one. */
  #followClient(client: unknown): void {
    // Those who were taken off are among them.
    const assignments = [...this.database.table('client_trainer_assignments').rows()].filter(
      (row) => this.#clientOf(row) === client,
    );
    for (const row of assignments) {
      this.#keepMarker(row, row.trainer_id);
      const covers = this.database.find(
        'trainer_substitutions',
        ({ absent_trainer_id }) => absent_trainer_id === row.trainer_id,
      );
      for (const cover of covers) this.#keepMarker(row, cover.substitute_trainer_id);
    }
  }

  /** A substitute looks after all clients of the absent trainer, and no longer than agreed. */
  #followSubstitute({ absent_trainer_id, substitute_trainer_id }: Row): void {
    const assignments = this.database.find(
      'client_trainer_assignments',
      ({ trainer_id }) => trainer_id === absent_trainer_id,
    );
    for (const assignment of assignments) this.#keepMarker(assignment, substitute_trainer_id);
  }

  /** Whoever becomes a manager may hold every client again. */
  #followRole({ user_id }: Row): void {
    if (this.#mereTrainer(user_id)) return;
    const markers = this.database.find(
      'staff_scope_revocations',
      ({ staff_user_id }) => staff_user_id === user_id,
    );
    for (const { id } of markers) this.database.delete('staff_scope_revocations', String(id));
  }

  /** The account, unless its roles open more than the own clients. */
  #mereTrainer(userId: unknown): Account | undefined {
    const account = this.accounts.byId(String(userId));
    return account?.roles.some(isManagementRole) ? undefined : account;
  }

  /** A marker stays open as long as no path leads from the trainer to the client. */
  #keepMarker(assignment: Row, trainer_id: unknown): void {
    const trainer = this.#mereTrainer(trainer_id);
    const client_id = this.#clientOf(assignment);
    if (!trainer || !client_id) return;
    const [marker] = this.database.find(
      'staff_scope_revocations',
      (row) => row.staff_user_id === trainer_id && row.client_id === client_id,
    );
    const hasAccess = this.relations.tiesOf(trainer.userId).clients.has(client_id);
    if (hasAccess && marker) this.database.delete('staff_scope_revocations', String(marker.id));
    if (hasAccess || marker) return;
    const { client_contract_id, company_id } = assignment;
    const lost = { staff_user_id: trainer_id, client_id, client_contract_id, company_id };
    this.database.write('staff_scope_revocations', lost);
  }
}

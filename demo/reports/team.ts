import { isCurrentPlan, type WorkoutPlanFields } from '@shared/analytics/planned-days';
import {
  type ContractFields,
  type ContractTerms,
  contractTerms,
} from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { dateOnly, ymdUtc } from '@shared/days/civil-day';
import { coversDay, type DayTerm } from '@shared/days/day-term';
import type { TableName } from '@shared/sdk/generated/tables';
import { forbidden } from '../http/refusal';
import { type Caller, holdsOne } from '../people/caller';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';

export type Contract = Row & ContractFields;

/** Of several assignments the oldest counts, so that nothing is counted for two people. */
const firstAssigned = (assignments: Row[], of: string, to: string): Map<unknown, string> =>
  new Map(
    assignments
      .sort((a, b) => String(b.assigned_at).localeCompare(String(a.assigned_at)))
      .map((row) => [row[of], String(row[to])]),
  );

/** The people whom a caller's reports cover: the company, or a manager's own trainers. */
export class Team {
  readonly today: string;
  readonly managers: readonly string[];
  readonly trainers: readonly string[];
  /** Every client with their contracts, oldest first. */
  readonly clients: ReadonlyMap<string, readonly Contract[]>;
  readonly #terms: ContractTerms;
  readonly #trainerOfContract: ReadonlyMap<unknown, string>;
  readonly #managerOfTrainer: ReadonlyMap<unknown, string>;
  readonly #seesAll: boolean;

  constructor(
    private readonly database: Database,
    private readonly caller: Caller,
  ) {
    if (!caller.companyId || !holdsOne(caller.roles, ['owner', 'admin', 'manager']))
      throw forbidden('Reports are for owners and managers');
    this.today = ymdUtc(database.clock.now());
    this.#seesAll = holdsOne(caller.roles, ['owner', 'admin']);
    const assignments = this.rows('client_trainer_assignments');
    this.#trainerOfContract = firstAssigned(assignments, 'client_contract_id', 'trainer_id');
    const led = this.rows('manager_trainer_assignments');
    this.#managerOfTrainer = firstAssigned(led, 'trainer_id', 'manager_id');

    const members = this.rows('user_company_roles');
    const staff = (role: string, more: Iterable<string>) =>
      [...new Set([...members.filter((m) => m.role === role).map((m) => m.user_id), ...more])]
        .map(String)
        .filter((id) => this.covers(id));
    this.managers = staff('manager', this.#managerOfTrainer.values());
    this.trainers = staff('trainer', this.#trainerOfContract.values());
    // Every write was checked against the catalogue.
    const allContracts = this.rows('client_contracts') as Contract[];
    this.#terms = contractTerms(allContracts, this.today);
    const contracts = allContracts
      .filter(({ id }) => this.covers(this.#trainerOfContract.get(id)))
      .sort((a, b) => String(a.start_date).localeCompare(String(b.start_date)));
    this.clients = groupBy(contracts, ({ client_id }) => String(client_id));
  }

  /** Those of the whole company. */
  rows(table: TableName): Row[] {
    return this.database.find(table, (row) => row.company_id === this.caller.companyId);
  }

  currentWorkoutPlans(): Row[] {
    const plans = this.rows('workout_plans') as (Row & WorkoutPlanFields)[];
    return plans.filter(
      (plan) => plan.published_at && isCurrentPlan(plan, this.today, this.#terms),
    );
  }

  covers(staffId: string | undefined): boolean {
    const { userId } = this.caller;
    return this.#seesAll || staffId === userId || this.managerOf(staffId) === userId;
  }

  managerOf(trainerId: string | undefined): string | undefined {
    return this.#managerOfTrainer.get(trainerId);
  }

  /** The trainer of that contract, else of the client's latest. */
  trainerOf(clientId: unknown, contractId?: unknown): string | undefined {
    return (
      this.#trainerOfContract.get(contractId) ??
      this.#trainerOfContract.get(this.clients.get(String(clientId))?.at(-1)?.id)
    );
  }

  /** The days on which a contract binds; null when it never does. */
  termOf({ id }: Contract): DayTerm | null {
    return this.#terms.get(id) ?? null;
  }

  hasContractOn(day: string, contracts: readonly Contract[]): boolean {
    return contracts.some((contract) => coversDay(this.termOf(contract), day));
  }

  joinedOn(contracts: readonly Contract[]): string | undefined {
    return contracts.flatMap((contract) => this.termOf(contract)?.from ?? [])[0];
  }

  nameOf(id: unknown): string {
    const profile = this.database.get('profiles', id);
    return String(profile?.full_name ?? profile?.email ?? '');
  }

  emailOf(id: unknown): string {
    return String(this.database.get('profiles', id)?.email).toLowerCase();
  }

  /** The days on which sessions were completed, by client, oldest first. */
  sessionDays(): Map<unknown, string[]> {
    const done = this.rows('workout_sessions').filter(({ status }) => status === 'completed');
    return new Map(
      [...groupBy(done, ({ user_id }) => user_id)].map(([client, sessions]) => [
        client,
        sessions.flatMap(({ completed_at }) => dateOnly(completed_at) ?? []).sort(),
      ]),
    );
  }
}

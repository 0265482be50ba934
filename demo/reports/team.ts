import {
  type ContractFields,
  type ContractTerms,
  clientTerms,
  contractsInCare,
} from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { coversDay, type DayTerm } from '@shared/days/day-term';
import type { TableName } from '@shared/sdk/schema/tables';
import { isCurrentPlan, type WorkoutPlanFields } from '@shared/training/planned-days';
import { forbidden } from '../http/refusal';
import { type Caller, holdsOne } from '../people/caller';
import { type Database, isLive } from '../tables/database';
import type { Row } from '../tables/stored-table';

export type Contract = Row & ContractFields;

const oldestFirst = (assignments: Row[]): Row[] => {
  const since = ({ assigned_at, created_at }: Row) => String(assigned_at ?? created_at);
  return assignments.sort((a, b) => since(a).localeCompare(since(b)));
};

/** The people whom a caller's reports cover: the company, or a manager's own trainers. */
export class Team {
  readonly today: string;
  readonly managers: readonly string[];
  readonly trainers: readonly string[];
  /** Every client with their contracts, oldest first. */
  readonly clients: ReadonlyMap<string, readonly Contract[]>;
  readonly #terms: ContractTerms;
  /** By contract, also those that are over. */
  readonly #assignments: ReadonlyMap<unknown, readonly Row[]>;
  readonly #trainersOfClient: ReadonlyMap<unknown, readonly string[]>;
  readonly #managerOfTrainer: ReadonlyMap<unknown, string>;
  readonly #seesAll: boolean;

  constructor(
    private readonly database: Database,
    private readonly caller: Caller,
  ) {
    if (!caller.companyId || !holdsOne(caller.roles, ['owner', 'admin', 'manager']))
      throw forbidden('Reports are for owners and managers');
    this.today = database.clock.today();
    this.#seesAll = holdsOne(caller.roles, ['owner', 'admin']);
    const assignments = [...database.table('client_trainer_assignments').rows()].filter(
      (row) => row.company_id === caller.companyId,
    );
    this.#assignments = groupBy(oldestFirst(assignments), (row) => row.client_contract_id);
    const led = oldestFirst(this.rows('manager_trainer_assignments')).reverse();
    this.#managerOfTrainer = new Map(led.map((row) => [row.trainer_id, String(row.manager_id)]));

    const members = this.rows('user_company_roles');
    const staff = (role: string, more: readonly Row[], column: string) => [
      ...new Set([
        ...members.filter((member) => member.role === role).map((member) => String(member.user_id)),
        ...more.map((row) => String(row[column])),
      ]),
    ];
    this.managers = staff('manager', led, 'manager_id').filter((id) => this.covers(id));
    this.trainers = staff('trainer', assignments.filter(isLive), 'trainer_id').filter((id) =>
      this.covers(id),
    );
    // Every write was checked against the catalogue.
    const allContracts = this.rows('client_contracts') as Contract[];
    this.#terms = clientTerms(allContracts, this.today);
    const clients = groupBy(
      allContracts.sort((a, b) => String(a.start_date).localeCompare(String(b.start_date))),
      ({ client_id }) => String(client_id),
    );
    this.#trainersOfClient = new Map(
      [...clients].map(([client, contracts]) => {
        const inCare = contractsInCare(contracts, this.today);
        const assigned = inCare.flatMap(({ id }) => this.#assignments.get(id) ?? []).filter(isLive);
        return [client, oldestFirst(assigned).map(({ trainer_id }) => String(trainer_id))];
      }),
    );
    this.clients = new Map([...clients].filter(([client]) => this.covers(this.trainerOf(client))));
  }

  /** Those of the whole company. */
  rows(table: TableName): Row[] {
    return this.database.find(table, (row) => row.company_id === this.caller.companyId);
  }

  currentWorkoutPlans(): Row[] {
    const plans = this.rows('workout_plans') as (Row & WorkoutPlanFields)[];
    const zoneOf = ({ user_id }: Row) =>
      textOrNull(this.database.get('profiles', user_id)?.timezone);
    const { today } = this;
    return plans.filter(
      (plan) => plan.published_at && isCurrentPlan(plan, { today, timeZone: zoneOf(plan) }),
    );
  }

  /** Whether the reports count this person's clients: a manager's own as well as the team's. */
  covers(staffId: string | undefined): boolean {
    return this.#seesAll || [staffId, this.managerOf(staffId)].includes(this.caller.userId);
  }

  managerOf(trainerId: string | undefined): string | undefined {
    return this.#managerOfTrainer.get(trainerId);
  }

  /** Everybody who looks after the client now, who has done so longest first. */
  trainersOf(clientId: unknown): readonly string[] {
    return this.#trainersOfClient.get(String(clientId)) ?? [];
  }

  /** For whom of them the client's goals and sessions count, so that none counts for two people. */
  trainerOf(clientId: unknown): string | undefined {
    const trainers = this.trainersOf(clientId);
    return trainers.find((id) => this.covers(id)) ?? trainers[0];
  }

  /** Who looked after the client at that moment, under that contract. */
  trainerAt(instant: unknown, clientId: unknown, contractId: unknown): string | undefined {
    const then = this.#assignments
      .get(contractId)
      ?.find(({ deleted_at }) => !deleted_at || String(deleted_at) > String(instant));
    return textOrNull(then?.trainer_id) ?? this.trainerOf(clientId);
  }

  /** The days on which a contract makes a client of somebody; null when it never does. */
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

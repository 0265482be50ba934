/*
 * Answers which company a person belongs to and which clients, contracts and chats they are tied
 * to. Each answer is read from the tables on first use and kept, and a commit to one of the source
 * tables drops all kept answers together, so the next question reads afresh. Ties start from the
 * person, add the colleagues they stand in for, and lead from assignments over contracts to
 * clients.
 */
import { type ContractFields, contractsInCare } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import type { TableName } from '@shared/sdk/schema/tables';
import type { Instant } from '../clock';
import type { Database } from './database';
import type { Row } from './stored-table';

/** What a person has to do with: the sets that the row filters name. */
export interface Ties {
  /** User ids of the clients in the person's care. */
  readonly clients: ReadonlySet<unknown>;
  /** Ids of their contracts. */
  readonly contracts: ReadonlySet<unknown>;
  /** Chats that the person takes part in. */
  readonly conversations: ReadonlySet<unknown>;
}

/**
 * The tables that the class below reads. Another table read there has to be added here, or its
 * commits would leave stale answers in the caches.
 */
const SOURCES: ReadonlySet<TableName> = new Set([
  'user_company_roles',
  'client_contracts',
  'client_trainer_assignments',
  'trainer_substitutions',
  'chat_conversation_participants',
] as const);

/** Whether a trainer looked after an absent colleague's clients at that moment. */
export const isCovering = ({ status, starts_at, ends_at }: Row, at: Instant): boolean =>
  status === 'active' && String(starts_at) <= at && at <= String(ends_at);

/** Who belongs to which company and who looks after whom, read from the tables and remembered. */
export class Relations {
  /**
   * Null means not read yet; an empty map is a valid answer and is not read again.
   */
  #companies: ReadonlyMap<unknown, string> | null = null;
  #contracts: ReadonlyMap<unknown, readonly ContractFields[]> | null = null;
  readonly #ties = new Map<string, Ties>();

  constructor(private readonly database: Database) {
    database.onCommit((commits) => {
      if (commits.some(({ table }) => SOURCES.has(table))) this.forget();
    });
  }

  forget(): void {
    this.#companies = null;
    this.#contracts = null;
    this.#ties.clear();
  }

  companyOf(userId: unknown): string | null {
    this.#companies ??= this.#readCompanies();
    return this.#companies.get(userId) ?? null;
  }

  tiesOf(userId: string): Ties {
    const known = this.#ties.get(userId);
    if (known) return known;
    const ties = this.#readTies(userId);
    this.#ties.set(userId, ties);
    return ties;
  }

  #readCompanies(): ReadonlyMap<unknown, string> {
    const members = this.database.find('user_company_roles').map(link('user_id'));
    const clients = this.database.find('client_contracts').map(link('client_id'));
    // Later entries win in a Map, so somebody with both a contract and a role gets the company of
    // the role.
    return new Map([...clients, ...members]);
  }

  #readTies(userId: string): Ties {
    const now = this.database.clock.instant();
    const absent = this.database
      .find('trainer_substitutions', (row) => row.substitute_trainer_id === userId)
      .filter((row) => isCovering(row, now))
      .map((row) => row.absent_trainer_id);
    // The person's own id is in the set, so without a running substitution just their own
    // assignments count.
    const trainers = new Set<unknown>([userId, ...absent]);
    const assigned = new Set(
      this.database
        .find('client_trainer_assignments', (row) => trainers.has(row.trainer_id))
        .map((row) => row.client_contract_id),
    );
    const isAssigned = ({ id }: ContractFields) => assigned.has(id);
    this.#contracts ??= this.#readContracts();
    const today = this.database.clock.today();
    // The first test spares contractsInCare for clients without an assigned contract. The second
    // wants an assigned contract among those in care, not just some contract of the client.
    const cared = [...this.#contracts].filter(
      ([, own]) => own.some(isAssigned) && contractsInCare(own, today).some(isAssigned),
    );
    const clients = new Set(cared.map(([client]) => client));
    // Takes in all contracts of a client in care: when c2 is assigned and in care, c1 of the same
    // client counts too, whoever it is assigned to.
    const contracts = new Set(cared.flatMap(([, own]) => own.map(({ id }) => id)));
    const conversations = this.database
      .find('chat_conversation_participants', (row) => row.user_id === userId)
      .map((row) => row.conversation_id);
    return { clients, contracts, conversations: new Set(conversations) };
  }

  /** By client. */
  #readContracts(): ReadonlyMap<unknown, readonly ContractFields[]> {
    // Every write was checked against the catalogue.
    const contracts = this.database.find('client_contracts') as (Row & ContractFields)[];
    return groupBy(contracts, ({ client_id }) => client_id);
  }
}

const link =
  (column: string) =>
  (row: Row): readonly [unknown, string] => [row[column], String(row.company_id)];

import { joinName } from '@shared/people/display-name';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';

export const profileWithEmail = (database: Database, email: string): Row | undefined =>
  database.find('profiles', (row) => String(row.email).toLowerCase() === email.toLowerCase())[0];

/** Why this person cannot become a client of the company, if anything prevents it. */
export function obstacleFor(
  database: Database,
  profile: Row | undefined,
  company: string,
): 'email_is_staff' | 'client_other_company' | null {
  if (!profile) return null;
  const isStaff = (row: Row) => row.user_id === profile.id && row.role !== 'client';
  if (database.find('user_company_roles', isStaff).length > 0) return 'email_is_staff';
  const isElsewhere = (row: Row) => row.client_id === profile.id && row.company_id !== company;
  return database.find('client_contracts', isElsewhere).length > 0 ? 'client_other_company' : null;
}

/** The profile of somebody who has no account yet. */
export const createClientProfile = (
  database: Database,
  person: { readonly email: string; readonly first_name: string; readonly last_name: string },
): Row =>
  database.write('profiles', {
    ...person,
    full_name: joinName(person.first_name, person.last_name),
    account_type: 'client',
    unit_system: 'metric',
    // The studio's, until the client's own app reports one.
    timezone: 'Europe/Berlin',
    show_unverified_foods: true,
  });

/** The contract that a client has already or that was prepared for them. */
export const currentContract = (database: Database, clientId: unknown): Row | undefined =>
  database.find(
    'client_contracts',
    (row) => row.client_id === clientId && ['active', 'pending'].includes(String(row.status)),
  )[0];

/** The contract of somebody who was prepared or invited, until the coaching begins. */
export const preparedContract = (database: Database, clientId: unknown): Row | undefined =>
  database.find(
    'client_contracts',
    (row) => row.client_id === clientId && row.status === 'pending',
  )[0];

/** Those of the trainers who aren't assigned already, each once. */
export function missingTrainers(
  database: Database,
  { id }: Row,
  trainerIds: readonly string[],
): string[] {
  const assigned = database
    .find('client_trainer_assignments', (row) => row.client_contract_id === id)
    .map(({ trainer_id }) => trainer_id);
  return [...new Set(trainerIds)].filter((trainer) => !assigned.includes(trainer));
}

/** Returns the new rows. */
export const assignTrainers = (
  database: Database,
  contract: Row,
  trainerIds: readonly string[],
): Row[] =>
  missingTrainers(database, contract, trainerIds).map((trainer_id) =>
    database.write('client_trainer_assignments', {
      company_id: contract.company_id,
      client_contract_id: contract.id,
      trainer_id,
    }),
  );

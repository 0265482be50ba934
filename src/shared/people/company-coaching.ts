/** Who holds which role, contract and assignment in a company: the columns that its lists show. */
import type { CoachingRoleRow } from './coaching-roles';
import { type AssignmentRow, groupTrainersByContract } from './trainer-rosters';

type Text = string | null | undefined;

export interface ListedContract {
  readonly id: string;
  readonly client_id?: Text;
  readonly title?: Text;
  readonly status?: Text;
  /** What the status is called on a screen: one that nobody closed in time has expired. */
  readonly state?: Text;
  readonly start_date?: Text;
  readonly end_date?: Text;
  readonly renewed_from_id?: Text;
}

export interface CompanyCoaching {
  readonly roles: readonly CoachingRoleRow[];
  readonly contracts: readonly ListedContract[];
  readonly assignments: readonly AssignmentRow[];
}

/**
 * The same for the bridge. A large company has some 15,000 rows that mostly repeat ids, so every
 * text is sent once and the rows hold positions in `texts`: a fraction of the bytes.
 */
export interface PackedCompanyCoaching {
  readonly texts: readonly (string | null)[];
  readonly roles: readonly (readonly [user: number, role: number])[];
  readonly contracts: readonly (readonly [
    id: string,
    client: number,
    title: number,
    status: number,
    state: number,
    start: number,
    end: number,
    renewed: number,
    ...trainers: number[],
  ])[];
}

/** Drops the assignments of contracts that aren't listed. */
export function packCoaching({
  roles,
  contracts,
  assignments,
}: CompanyCoaching): PackedCompanyCoaching {
  const positions = new Map<string | null, number>();
  function at(value: Text): number {
    const text = value ?? null;
    const position = positions.get(text) ?? positions.size;
    positions.set(text, position);
    return position;
  }
  const trainersOf = groupTrainersByContract(assignments);
  return {
    roles: roles.map(({ user_id, role }) => [at(user_id), at(role)]),
    contracts: contracts.map((contract) => [
      contract.id,
      at(contract.client_id),
      at(contract.title),
      at(contract.status),
      at(contract.state),
      at(contract.start_date),
      at(contract.end_date),
      at(contract.renewed_from_id),
      ...(trainersOf.get(contract.id) ?? []).map(at),
    ]),
    texts: [...positions.keys()],
  };
}

export const unpackCoaching = ({
  texts,
  roles,
  contracts,
}: PackedCompanyCoaching): CompanyCoaching => ({
  roles: roles.map(([user, role]) => ({ user_id: texts[user], role: texts[role] })),
  contracts: contracts.map(([id, client, title, status, state, start, end, renewed]) => ({
    id,
    client_id: texts[client],
    title: texts[title],
    status: texts[status],
    state: texts[state],
    start_date: texts[start],
    end_date: texts[end],
    renewed_from_id: texts[renewed],
  })),
  assignments: contracts.flatMap((row) =>
    row
      .slice(8)
      .map((trainer) => ({ client_contract_id: row[0], trainer_id: texts[Number(trainer)] })),
  ),
});

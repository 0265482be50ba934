/** Who coaches whom. A contract can have several trainers, so every roster is a list. */
import { groupIds } from './group-ids';

export interface AssignmentRow {
  readonly trainer_id?: string | null | undefined;
  readonly client_contract_id?: string | null | undefined;
}

export interface ContractRow {
  readonly id: string;
  readonly client_id?: string | null | undefined;
}

type Rows<Row> = readonly Row[] | null | undefined;

/** A contract without trainers has no entry. */
export const groupTrainersByContract = (assignments: Rows<AssignmentRow>): Map<string, string[]> =>
  groupIds((assignments ?? []).map((row) => [row.client_contract_id, row.trainer_id]));

function coachingPairs(assignments: Rows<AssignmentRow>, contracts: Rows<ContractRow>) {
  const clientOf = new Map(contracts?.map(({ id, client_id }) => [id, client_id]));
  return (assignments ?? []).map((row) => ({
    client: clientOf.get(row.client_contract_id ?? ''),
    trainer: row.trainer_id,
  }));
}

/** Across all of a client's contracts. Assignments of contracts that aren't given are ignored. */
export const groupTrainersByClient = (
  assignments: Rows<AssignmentRow>,
  contracts: Rows<ContractRow>,
): Map<string, string[]> =>
  groupIds(coachingPairs(assignments, contracts).map(({ client, trainer }) => [client, trainer]));

export const groupClientsByTrainer = (
  assignments: Rows<AssignmentRow>,
  contracts: Rows<ContractRow>,
): Map<string, string[]> =>
  groupIds(coachingPairs(assignments, contracts).map(({ client, trainer }) => [trainer, client]));

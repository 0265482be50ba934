import { isLater } from '../../../persistence/store/instants';
import { rulesOf } from './edit-rules';

export const clientTrainerAssignments = rulesOf<'client_trainer_assignments'>({
  /** Only an assignment that says since when takes the contract over, from all who were there. */
  replaced({ client_contract_id, assigned_at, created_at }, { reader }) {
    const table = 'client_trainer_assignments';
    const all = assigned_at ? reader.rows(table, { where: { client_contract_id } }) : [];
    return all.filter((other) => isLater(created_at, other.created_at));
  },
});

import { randomUUID } from 'node:crypto';
import { isLater } from '../../../persistence/store/instants';
import { rulesOf } from './edit-rules';

export const clientTrainerAssignments = rulesOf<'client_trainer_assignments'>({
  /** By deleted assignments the server knows whose computer has to forget the client. */
  others(_, { before, change }, { now }) {
    const isTakenOver = before && (change.trainer_id ?? before.trainer_id) !== before.trainer_id;
    return isTakenOver ? [{ ...before, id: randomUUID(), deleted_at: now }] : [];
  },
  /** An assignment changes only when somebody takes the contract over, from all who were there. */
  ended({ id, client_contract_id, assigned_at, deleted_at }, { reader }) {
    const table = 'client_trainer_assignments';
    const all = deleted_at ? [] : reader.rows(table, { where: { client_contract_id } });
    return {
      table,
      rows: all.filter((other) => other.id !== id && isLater(assigned_at, other.created_at)),
    };
  },
});

/*
 * Renews a contract by writing a new one that points back to it and archiving the old one. Rights,
 * the request body and an earlier renewal are checked before the first write. Trainer assignments
 * and, unless declined, custom field values are written anew for the new contract, while goals
 * stay with the old one.
 */
import { contractRequests } from '@shared/contracts/contract-types';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { parsedBody } from '../http/parsed-body';
import { Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { contractWriter } from './contract-writer';

/** Archives a contract, and starts one with the same trainers and fields in its place. */
export const routes: RouteFamily = (parts) => {
  const { database, reach, syncRows } = parts;

  return [
    route('POST /api/v2/staff/contracts/:id/renew', ({ request, params, caller }) => {
      reach.assert(caller, 'create', 'client_contracts');
      const old = reach.row(caller, 'client_contracts', params.id);
      const body = parsedBody(request, contractRequests.renew);
      // A contract has one successor at most. The renewal figures look successors up by
      // renewed_from_id and would keep just one of two.
      if (database.find('client_contracts', (row) => row.renewed_from_id === old.id).length > 0) {
        throw new Refusal(
          409,
          'CONTRACT_ALREADY_RENEWED',
          'This contract has been renewed already',
        );
      }
      const write = contractWriter(parts, caller);
      const ofOld = (row: Row) => row.client_contract_id === old.id;
      const oldEnd = dateOnly(old.end_date);
      // Without a requested start the new contract follows on directly: an old one that ends on a
      // Friday gives a start on Saturday, hence a gap of 0 days. An old contract with no end gives
      // today.
      const start_date = body.start_date ?? (oldEnd ? addDays(oldEnd, 1) : database.clock.today());
      return database.together(() => {
        const now = database.clock.instant();
        // Comes before the archiving because it refuses an end before the start, and the old
        // contract must not be archived by then.
        const contract = write.contract({
          client_id: old.client_id,
          title: old.title,
          start_date,
          end_date: body.end_date,
          auto_renew: body.auto_renew ?? false,
          renewed_from_id: old.id,
          renewed_at: now,
        });
        // An end that was already recorded, as for a terminated contract, is kept and not moved to
        // now.
        const archived = database.write('client_contracts', {
          id: old.id,
          status: 'archived',
          ended_at: old.ended_at ?? now,
        });
        // Only an explicit false skips the copy; leaving the option out copies the values.
        const fields =
          body.copy_custom_fields === false ? [] : database.find('custom_field_values', ofOld);
        const echo = syncRows.of({
          client_contracts: [archived, contract],
          client_trainer_assignments: database
            .find('client_trainer_assignments', ofOld)
            .map(({ trainer_id }) => write.assignment(contract, trainer_id)),
          custom_field_values: fields.map((field) => write.fieldValue(contract, field)),
        });
        return json({ ...contract, ...echo }, 201);
      });
    }),
  ];
};

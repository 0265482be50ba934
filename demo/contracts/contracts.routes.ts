/*
 * Creates a contract for a client, or completes the one being prepared, and assigns its trainers.
 * The caller's right and each person named are checked before the first write. The contract is
 * written before the assignments, which need its id, and both are echoed with the reply.
 */
import { contractRequests } from '@shared/contracts/contract-types';
import { missingTrainers } from '../clients/new-client';
import { parsedBody } from '../http/parsed-body';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { contractWriter } from './contract-writer';

/** Creates a contract together with its trainers. */
export const routes: RouteFamily = (parts) => {
  const { database, reach, syncRows } = parts;

  return [
    route('POST /api/v2/staff/contracts', ({ request, caller }) => {
      reach.assert(caller, 'create', 'client_contracts');
      const { client_id, trainer_ids = [], ...body } = parsedBody(request, contractRequests.create);
      // One person out of reach refuses the whole request before anything is written.
      for (const person of [client_id, ...trainer_ids]) reach.row(caller, 'profiles', person);
      const write = contractWriter(parts, caller);
      return database.together(() => {
        const { title, status = 'active', start_date, end_date } = body;
        // An empty or missing title is left out, because even an undefined one would override the
        // title of a prepared contract.
        const contract = write.contractFor(client_id, {
          ...(title && { title }),
          status,
          start_date,
          end_date,
        });
        // A prepared contract may have trainers already, so only the missing ones get a row, and
        // only those rows are echoed.
        const roster = missingTrainers(database, contract, trainer_ids).map((trainer) =>
          write.assignment(contract, trainer),
        );
        const echo = syncRows.of({
          client_contracts: [contract],
          client_trainer_assignments: roster,
        });
        return json({ ...contract, ...echo }, 201);
      });
    }),
  ];
};

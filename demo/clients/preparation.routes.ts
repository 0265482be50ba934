/*
 * Prepares a client before they sign up, by making sure that a profile and a contract exist for an
 * email address. Staff rights, company and conflicts are settled first; then the profile and
 * contract are each reused or created together.
 */
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { forbidden, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, text } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import {
  assignTrainers,
  createClientProfile,
  currentContract,
  obstacleFor,
  profileWithEmail,
} from './new-client';

/** A contract for somebody who has no account yet. Repeating it finds the same contract. */
export const routes: RouteFamily = ({ database, reach }) => [
  route('POST /api/v1/clients/pre-create', ({ request, caller }) => {
    if (!hasStaffRole(caller.roles)) throw forbidden('Staff only');
    const body = request.json();
    const company_id = reach.company(caller);
    if (body.company_id !== company_id) throw forbidden('This is another company');
    const person = {
      email: nonEmptyText(body, 'email').trim().toLowerCase(),
      first_name: text.optional(body, 'first_name') ?? '',
      last_name: text.optional(body, 'last_name') ?? '',
    };
    const title = text.optional(body, 'title') ?? 'Coaching';
    const known = profileWithEmail(database, person.email);
    // This must precede the contract lookup below, which doesn't filter by company: a known person
    // with a contract elsewhere has already been refused by then.
    const reason = obstacleFor(database, known, company_id);
    if (reason) throw new Refusal(409, 'CLIENT_CONFLICT', 'This address is in use', { reason });

    return database.together(() => {
      const { id: client_id } = known ?? createClientProfile(database, person);
      const current = currentContract(database, client_id);
      const contract =
        current ??
        database.write('client_contracts', { company_id, client_id, title, status: 'pending' });
      // Only a newly made contract gets the calling trainer. A repeated request finds the
      // contract, assigns nobody and answers with the same ids and "new_user: false".
      if (!current && caller.roles.includes('trainer')) {
        assignTrainers(database, contract, [caller.userId]);
      }
      const prepared = { user_id: client_id, contract_id: contract.id };
      return json({ ...prepared, new_user: !known, invite_sent: false });
    });
  }),
];

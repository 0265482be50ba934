/*
 * Answers with a client's profile, found through the contract in the path; both rows are read
 * through `reach` on behalf of the caller.
 */
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

export const routes: RouteFamily = ({ reach }) => [
  route('GET /api/v2/staff/clients/:contractId/profile', ({ params, caller }) => {
    const { client_id } = reach.row(caller, 'client_contracts', params.contractId);
    return json(reach.row(caller, 'profiles', String(client_id)));
  }),
];

import { hasStaffRole } from '@shared/people/staff-roles';
import { forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText } from '../http/request';
import { route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily } from '../route-family';

/** A client's one group, and the groups' pictures. */
export const routes: RouteFamily = ({ access, database, reach, syncRows }) => {
  const membershipOf = (clientId: string | undefined) =>
    database.find('client_group_memberships', (row) => row.client_id === clientId)[0];

  /** A trainer places their own clients, though the table itself is the leaders' to edit. */
  function assertPlaces(caller: Caller, client_id: string | undefined): void {
    const contracts = database.find('client_contracts', (row) => row.client_id === client_id);
    const isOwn = contracts.some(access.reader(caller, 'client_contracts'));
    if (!isOwn || !hasStaffRole(caller.roles)) throw forbidden('This client is not one of yours');
  }

  return [
    route('GET /api/v1/clients/:clientId/group', ({ params, caller }) => {
      reach.assert(caller, 'view', 'client_group_memberships');
      const { id: client_id } = reach.row(caller, 'profiles', params.clientId);
      const row = database.live('client_groups', membershipOf(params.clientId)?.group_id);
      const group = row && {
        id: row.id,
        name: row.name,
        color: row.color,
        abbreviation: row.abbreviation,
      };
      return json({ client_id, group: group ?? null });
    }),

    route('PUT /api/v1/clients/:clientId/group', ({ request, params, caller }) => {
      assertPlaces(caller, params.clientId);
      const { id: client_id } = reach.row(caller, 'profiles', params.clientId);
      const body = request.json();
      const before = membershipOf(params.clientId);
      if (body.group_id === null) {
        const removed = before && database.delete('client_group_memberships', String(before.id));
        const rows = syncRows.of({ client_group_memberships: removed ? [removed] : [] });
        return json({ group_id: null, ...rows });
      }
      const group = reach.row(caller, 'client_groups', nonEmptyText(body, 'group_id'));
      const written = database.write('client_group_memberships', {
        ...(before && { id: before.id }),
        client_id,
        group_id: group.id,
        company_id: reach.company(caller),
      });
      const rows = syncRows.of({ client_group_memberships: [written] });
      return json({ group_id: group.id, ...rows });
    }),

    route('PUT /api/v1/client-groups/:groupId/image', ({ request, params, caller }) => {
      reach.assert(caller, 'edit', 'client_groups');
      const { id } = reach.row(caller, 'client_groups', params.groupId);
      const image_url = nonEmptyText(request.json(), 'image_url');
      const written = database.write('client_groups', { id, image_url });
      return json({ image_url, ...syncRows.of({ client_groups: [written] }) });
    }),
  ];
};

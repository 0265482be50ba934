/*
 * Reads and changes which group a client belongs to, and sets a group's image. Membership is a row
 * of its own that links client and group, so the handlers look it up through `membershipOf` before
 * they show, replace or delete it. The writing handlers pass the affected rows through
 * `syncRows.of` and spread the result into the response.
 */
import { json } from '../http/reply';
import { nonEmptyText } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** A client's one group, and the groups' pictures. */
export const routes: RouteFamily = ({ database, reach, syncRows }) => {
  // Takes the first match, which is enough as long as the PUT below reuses the row it finds.
  const membershipOf = (clientId: string | undefined) =>
    database.find('client_group_memberships', (row) => row.client_id === clientId)[0];

  return [
    route('GET /api/v1/clients/:clientId/group', ({ params, caller }) => {
      reach.assert(caller, 'view', 'client_group_memberships');
      const { id: client_id } = reach.row(caller, 'profiles', params.clientId);
      // Without a membership the key is undefined, no group is found and the answer carries
      // `group: null`.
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
      // Though the table itself is the leaders' to edit.
      reach.assertLooksAfter(caller, params.clientId);
      const { id: client_id } = reach.row(caller, 'profiles', params.clientId);
      const body = request.json();
      const before = membershipOf(params.clientId);
      // Only an explicit null removes the client from the group; a missing `group_id` goes on to
      // `nonEmptyText`. Removing where there is no membership still succeeds, with an empty list
      // of rows.
      if (body.group_id === null) {
        const removed = before && database.delete('client_group_memberships', String(before.id));
        const rows = syncRows.of({ client_group_memberships: removed ? [removed] : [] });
        return json({ group_id: null, ...rows });
      }
      const group = reach.row(caller, 'client_groups', nonEmptyText(body, 'group_id'));
      // Reusing the id of the earlier membership turns a change of group into an update, where a
      // new id would leave the client with two rows.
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

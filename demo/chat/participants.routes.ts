/*
 * Lists, adds, removes, promotes and demotes the members of a conversation. Reading needs
 * membership, while changes to others go through the administrator check. Handlers resolve the
 * caller's right first, then the member named in the path, then the rule about the last admin, and
 * write only after all of these have passed.
 */
import { badRequest, notFound } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { brokenRule, Conversations, PARTICIPANTS } from './conversations';

const ALL = '/api/v2/chat/conversations/:id/participants';

/** Who takes part in a conversation. A group never loses its last admin. */
export const routes: RouteFamily = ({ database }) => {
  const conversations = new Conversations(database);

  // Searches only this conversation's members, so a user id from elsewhere gives the same "not
  // found" as an unknown one.
  const namedMember = ({ params }: Call): Row => {
    const member = conversations
      .members(params.id)
      .find(({ user_id }) => user_id === params.userId);
    if (!member) throw notFound('Participant');
    return member;
  };

  // Looks for another admin row besides this one. With admins A and B neither is the last; once B
  // is demoted, A is. A plain member never is, whatever the others are.
  const isLastAdmin = ({ id, conversation_id, role }: Row) =>
    role === 'admin' &&
    !conversations.members(conversation_id).some((row) => row.id !== id && row.role === 'admin');

  // Builds the handler for both promote and demote. Only a demotion can cost the group its last
  // admin, so only that role is checked.
  const assign = (role: 'admin' | 'member') => (call: Call) => {
    conversations.administer(call.caller, call.params.id);
    const member = namedMember(call);
    if (role === 'member' && isLastAdmin(member)) throw brokenRule(409, 'last_admin_cannot_leave');
    database.write(PARTICIPANTS, { id: member.id, role });
    return noContent;
  };

  return [
    route(`GET ${ALL}`, ({ caller, params }) =>
      json(conversations.members(conversations.enter(caller, params.id).conversation.id)),
    ),

    route(`POST ${ALL}`, ({ caller, params, request }) => {
      const group = conversations.administer(caller, params.id);
      const userId = nonEmptyText(request.json(), 'user_id');
      if (!conversations.isInCompany(userId, group.company_id)) throw notFound('Participant');
      conversations.join(group, userId);
      return json({ success: true, message: 'Participant added' });
    }),

    route(`DELETE ${ALL}/:userId`, (call) => {
      const { caller, params } = call;
      const { conversation } = conversations.enter(caller, params.id);
      if (!conversation.is_group) throw badRequest('This is not a group');
      const member = namedMember(call);
      // Leaving by oneself needs no admin rights. Removing somebody else does, and the creator
      // can't be removed that way, though they may leave.
      if (member.user_id !== caller.userId) {
        conversations.administer(caller, params.id);
        if (member.user_id === conversation.created_by)
          throw brokenRule(409, 'creator_cannot_be_removed');
      }
      if (isLastAdmin(member)) throw brokenRule(409, 'last_admin_cannot_leave');
      // The row stays and is only marked inactive.
      database.write(PARTICIPANTS, { id: member.id, is_active: false });
      return noContent;
    }),

    route(`POST ${ALL}/:userId/promote`, assign('admin')),
    route(`POST ${ALL}/:userId/demote`, assign('member')),
  ];
};

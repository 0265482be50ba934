import { badRequest, forbidden, notFound } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { boolean, nonEmptyText, text, textList } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { brokenRule, Conversations, PARTICIPANTS } from './conversations';
import { Messages } from './messages';

const ALL = '/api/v2/chat/conversations';
const ONE = `${ALL}/:id` as const;

export const routes: RouteFamily = (parts) => {
  const { database, reach, syncRows } = parts;
  const conversations = new Conversations(database);
  const messages = new Messages(parts);

  const response = (conversation: Row) => {
    const participants = conversations.members(conversation.id);
    const rows = syncRows.of({ chat_conversations: [conversation], [PARTICIPANTS]: participants });
    return json({ ...conversation, participants, ...rows });
  };

  const archive =
    (is_archived: boolean) =>
    ({ caller, params }: Call) => {
      const { id } = conversations.enter(caller, params.id).conversation;
      database.write('chat_conversations', { id, is_archived });
      return noContent;
    };

  const namedMember = ({ params }: Call): Row => {
    const member = conversations
      .members(params.id)
      .find(({ user_id }) => user_id === params.userId);
    if (!member) throw notFound('Participant');
    return member;
  };

  const isLastAdmin = ({ id, conversation_id, role }: Row) =>
    role === 'admin' &&
    !conversations.members(conversation_id).some((row) => row.id !== id && row.role === 'admin');

  const assign = (role: 'admin' | 'member') => (call: Call) => {
    conversations.administer(call.caller, call.params.id);
    const member = namedMember(call);
    if (role === 'member' && isLastAdmin(member)) throw brokenRule(409, 'last_admin_cannot_leave');
    database.write(PARTICIPANTS, { id: member.id, role });
    return noContent;
  };

  return [
    route(`GET ${ALL}`, ({ caller }) => json(conversations.of(caller.userId))),

    route(`POST ${ALL}`, ({ caller, request }) => {
      const body = request.json();
      if (text(body, 'company_id') !== reach.company(caller)) throw forbidden('Not your company');
      const others = textList(body, 'participant_ids').filter((id) => id !== caller.userId);
      if (boolean.optional(body, 'is_group'))
        return response(conversations.create(caller, others, nonEmptyText(body, 'title')));
      const [other, third] = others;
      if (!other || third) throw badRequest('A direct conversation needs two people');
      return response(conversations.direct(caller, other));
    }),

    route(`GET ${ONE}`, ({ caller, params }) =>
      response(conversations.enter(caller, params.id).conversation),
    ),

    route(`PUT ${ONE}`, ({ caller, params, request }) => {
      const group = conversations.administer(caller, params.id);
      const body = { group_avatar_url: null, ...group, ...request.json() };
      const group_avatar_url =
        body.group_avatar_url === null ? null : text(body, 'group_avatar_url');
      return response(
        database.write('chat_conversations', {
          id: group.id,
          title: nonEmptyText(body, 'title'),
          group_avatar_url,
        }),
      );
    }),

    route(`DELETE ${ONE}`, ({ caller, params }) => {
      const { conversation, member } = conversations.enter(caller, params.id);
      if (!conversation.is_group) throw brokenRule(403, 'conversation_delete_requires_group');
      if (member.role !== 'admin' && conversation.created_by !== caller.userId) {
        throw brokenRule(403, 'conversation_delete_requires_admin');
      }
      database.delete('chat_conversations', String(conversation.id));
      return noContent;
    }),

    route(`POST ${ONE}/archive`, archive(true)),
    route(`POST ${ONE}/unarchive`, archive(false)),

    route(`POST ${ONE}/read`, ({ caller, params }) => {
      messages.markRead(conversations.enter(caller, params.id));
      return noContent;
    }),

    route(`GET ${ONE}/participants`, ({ caller, params }) =>
      json(conversations.members(conversations.enter(caller, params.id).conversation.id)),
    ),

    route(`POST ${ONE}/participants`, ({ caller, params, request }) => {
      const group = conversations.administer(caller, params.id);
      const userId = nonEmptyText(request.json(), 'user_id');
      if (!conversations.isInCompany(userId, group.company_id)) throw notFound('Participant');
      conversations.join(group, userId);
      return json({ success: true, message: 'Participant added' });
    }),

    route(`DELETE ${ONE}/participants/:userId`, (call) => {
      const { caller, params } = call;
      const { conversation } = conversations.enter(caller, params.id);
      if (!conversation.is_group) throw badRequest('This is not a group');
      const member = namedMember(call);
      if (member.user_id !== caller.userId) {
        conversations.administer(caller, params.id);
        if (member.user_id === conversation.created_by)
          throw brokenRule(409, 'creator_cannot_be_removed');
      }
      if (isLastAdmin(member)) throw brokenRule(409, 'last_admin_cannot_leave');
      database.write(PARTICIPANTS, { id: member.id, is_active: false });
      return noContent;
    }),

    route(`POST ${ONE}/participants/:userId/promote`, assign('admin')),
    route(`POST ${ONE}/participants/:userId/demote`, assign('member')),
  ];
};

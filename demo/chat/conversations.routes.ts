/*
 * Serves the conversations of the chat to their participants. Requests for a single conversation
 * first pass through `enter` or `administer`, which refuse outsiders before anything is written.
 * Archiving is stored as a list of members but shown as one flag, so rows go out through
 * `asSeenBy` and the flag comes in through `asStored`. Rules of membership are left to
 * Conversations, and read marks to Messages.
 */
import { badRequest, forbidden } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { boolean, nonEmptyText, text, textList } from '../http/request';
import { type Call, route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { asSeenBy, asStored } from './archiving';
import { brokenRule, Conversations, PARTICIPANTS } from './conversations';
import { Messages } from './messages';

const ALL = '/api/v2/chat/conversations';
const ONE = `${ALL}/:id` as const;

export const routes: RouteFamily = (parts) => {
  const { database, reach, syncRows } = parts;
  const conversations = new Conversations(database);
  const messages = new Messages(parts);

  // The same view goes into the body and into the sync rows, so neither carries the list of who
  // else has archived the conversation. Participants who have left are not included.
  const response = ({ userId }: Caller, stored: Row) => {
    const conversation = asSeenBy(userId, stored);
    const participants = conversations.members(conversation.id);
    const rows = syncRows.of({ chat_conversations: [conversation], [PARTICIPANTS]: participants });
    return json({ ...conversation, participants, ...rows });
  };

  // The stored row is needed to keep the other members' choices: if archived_by is [a, b] and a
  // unarchives, [b] is written. Archiving twice does not list a member twice.
  const archive =
    (is_archived: boolean) =>
    ({ caller, params }: Call) => {
      const { conversation } = conversations.enter(caller, params.id);
      const { id } = conversation;
      database.write(
        'chat_conversations',
        asStored(caller.userId, { id, is_archived }, conversation),
      );
      return noContent;
    };

  return [
    route(`GET ${ALL}`, ({ caller: { userId } }) =>
      json(conversations.of(userId).map((conversation) => asSeenBy(userId, conversation))),
    ),

    route(`POST ${ALL}`, ({ caller, request }) => {
      const body = request.json();
      if (text(body, 'company_id') !== reach.company(caller)) throw forbidden('Not your company');
      // Clients may list the caller or not; without this, [caller, other] would count as two
      // others and be refused as a direct conversation.
      const others = textList(body, 'participant_ids').filter((id) => id !== caller.userId);
      // A group must have a title, because `create` tells a group from a direct conversation by
      // the title alone.
      if (boolean.optional(body, 'is_group'))
        return response(caller, conversations.create(caller, others, nonEmptyText(body, 'title')));
      const [other, third] = others;
      if (!other || third) throw badRequest('A direct conversation needs two people');
      return response(caller, conversations.direct(caller, other));
    }),

    route(`GET ${ONE}`, ({ caller, params }) =>
      response(caller, conversations.enter(caller, params.id).conversation),
    ),

    route(`PUT ${ONE}`, ({ caller, params, request }) => {
      const group = conversations.administer(caller, params.id);
      // Later values win: the request over the stored group, and that over the default. A body
      // with only a title therefore keeps the avatar, while an explicit null removes it.
      const body = { group_avatar_url: null, ...group, ...request.json() };
      const group_avatar_url =
        body.group_avatar_url === null ? null : text(body, 'group_avatar_url');
      // The columns are picked by name, so other fields of the request never reach the table.
      return response(
        caller,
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
      // The creator may delete the group even without being its admin, but must still be an active
      // participant, as `enter` has checked.
      if (member.role !== 'admin' && conversation.created_by !== caller.userId) {
        throw brokenRule(403, 'conversation_delete_requires_admin');
      }
      database.delete('chat_conversations', String(conversation.id));
      return noContent;
    }),

    route(`POST ${ONE}/archive`, archive(true)),
    route(`POST ${ONE}/unarchive`, archive(false)),

    route(`POST ${ONE}/read`, ({ caller, params }) => {
      // Marking needs the caller's participant row as well as the conversation, hence the whole
      // membership.
      messages.markRead(conversations.enter(caller, params.id));
      return noContent;
    }),
  ];
};

/*
 * Adds and removes emoji reactions to chat messages. Both routes open the message through the
 * messages class, which ties every change to a conversation the caller belongs to. Creation then
 * guards against duplicates, and deletion against touching another user's reaction.
 */
import { forbidden, notFound, Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { Messages } from './messages';

const ALL = '/api/v2/chat/messages/:id/reactions';
const REACTIONS = 'chat_message_reactions';

export const routes: RouteFamily = (parts) => {
  const { database } = parts;
  const messages = new Messages(parts);
  const messageOf = ({ caller, params }: Call) => messages.open(caller, params.id).message;

  return [
    route(`POST ${ALL}`, (call) => {
      const { id: message_id, company_id } = messageOf(call);
      const user_id = call.caller.userId;
      const emoji = nonEmptyText(call.request.json(), 'emoji');
      // The combination of message, user and emoji is unique. One user may leave two different
      // emojis on a message, but not the same one twice.
      const [known] = database.find(
        REACTIONS,
        (row) => row.message_id === message_id && row.user_id === user_id && row.emoji === emoji,
      );
      if (known) throw new Refusal(409, 'CONFLICT', 'This reaction exists already');
      return json(database.write(REACTIONS, { message_id, company_id, user_id, emoji }), 201);
    }),

    route(`DELETE ${ALL}/:reactionId`, (call) => {
      const reaction = database.live(REACTIONS, call.params.reactionId);
      // A reaction that exists under a different message is reported as missing, just like an
      // unknown id. Ownership is checked afterwards, so "not yours" is said only to someone who
      // can open the message.
      if (!reaction || reaction.message_id !== messageOf(call).id) throw notFound('Reaction');
      if (reaction.user_id !== call.caller.userId) throw forbidden('Not your reaction');
      database.delete(REACTIONS, String(reaction.id));
      return noContent;
    }),
  ];
};

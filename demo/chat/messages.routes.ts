/*
 * Serves the messages of a conversation to its participants, from paging and sending to pins and
 * receipts. Reading a list and posting pass through `conversations.enter`; requests for one
 * message start from `messages.open`, which also yields the conversation and the caller's place in
 * it. Posting, deleting and confirming delivery are handed to Messages, while edits and pins are
 * written to the table here.
 */
import { parseSetVideoReference } from '@shared/chat/set-video-reference';
import { isUuid } from '@shared/core/guards';
import { parseInstant } from '../clock';
import { badRequest, forbidden, notFound } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText, text, textList } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { attachmentColumns } from './attachment';
import { brokenRule, Conversations } from './conversations';
import { Messages } from './messages';

const ONE = '/api/v2/chat/messages/:id';

export const routes: RouteFamily = (parts) => {
  const { database, files, reach } = parts;
  const conversations = new Conversations(database);
  const messages = new Messages(parts);

  const named = ({ caller, params }: Call) => messages.open(caller, params.id).message;

  // The message is opened first, so being its sender comes on top of the access that `open`
  // demands.
  const own = (call: Call) => {
    const message = named(call);
    if (message.sender_id !== call.caller.userId)
      throw forbidden('Only its sender may change a message');
    return message;
  };

  return [
    route(
      'GET /api/v2/chat/conversations/:id/messages',
      ({ caller, params, request: { query } }) => {
        // Entering comes before the messages are read, so an outsider learns not even their
        // number.
        const all = messages.of(conversations.enter(caller, params.id).conversation.id);
        const limit = Number(query.get('limit') ?? 50);
        // Undefined means that no bound was asked for, null that the given one could not be read;
        // only the latter is refused.
        const before = query.has('before') ? parseInstant(query.get('before')) : undefined;
        // Written as a negation to catch NaN as well: the limit 'abc' becomes NaN, for which
        // `limit < 1` would be false.
        if (before === null || !(limit >= 1)) throw badRequest('Malformed bound or limit');
        // The bound itself is excluded, so a client can pass the created_at of its oldest message
        // and not get that one again. Instants are compared as text, which relies on their having
        // one format. The filter makes a new array, so sorting leaves `all` as it was.
        const older = all
          .filter(({ created_at }) => !before || String(created_at) < before)
          .sort((a, b) => String(b.created_at).localeCompare(String(a.created_at)));
        // With 120 messages and a limit of 50, the first page has more to come. If the bound
        // leaves 20, has_more is false, yet total is still 120.
        return json({
          messages: older.slice(0, limit),
          has_more: older.length > limit,
          total: all.length,
        });
      },
    ),

    route('POST /api/v2/chat/messages', ({ caller, request }) => {
      const body = request.json();
      // The client chooses the id, which makes a message sent again recognisable as the same one.
      if (!isUuid(body.id)) throw badRequest('"id" must be a UUID', { field: 'id' });
      const { conversation } = conversations.enter(caller, text(body, 'conversation_id'));
      // The attachment's columns must stay last: for an uploaded file, the media type found from
      // the file replaces the one in the request. Without a media_id they are empty and the
      // request's type stands.
      const columns = {
        id: body.id,
        content: text(body, 'content'),
        temp_id: text.optional(body, 'temp_id') ?? null,
        reply_to_id: text.optional(body, 'reply_to_id') ?? null,
        mentioned_user_ids: textList.optional(body, 'mentioned_user_ids') ?? null,
        media_url: text.optional(body, 'media_url') ?? null,
        media_type: text.optional(body, 'media_type') ?? null,
        waveform: body.waveform ?? null,
        set_video_reference: parseSetVideoReference(body.set_video_reference),
        ...attachmentColumns(files, caller, text.optional(body, 'media_id')),
      };
      // Blanks alone are no text. The media type stands for an attachment here, whether it was
      // uploaded or given by its address.
      const isEmpty =
        !columns.content.trim() && !columns.media_type && !columns.set_video_reference;
      if (isEmpty) throw badRequest('A message needs a text or an attachment');
      return json(messages.post(caller, conversation, columns), 201);
    }),

    route(`PUT ${ONE}`, (call) => {
      const { id } = own(call);
      const content = nonEmptyText(call.request.json(), 'content');
      database.write('chat_messages', {
        id,
        content,
        is_edited: true,
        edited_at: database.clock.instant(),
      });
      return noContent;
    }),

    route(`DELETE ${ONE}`, (call) => {
      messages.delete(own(call));
      return noContent;
    }),

    route(`POST ${ONE}/delivered`, (call) => {
      // Any participant who can open the message may confirm it; `own` would turn away the very
      // recipients who do so.
      messages.acknowledge(call.caller, named(call));
      return noContent;
    }),

    route(`POST ${ONE}/pin`, ({ caller, params }) => {
      const { message, conversation, member } = messages.open(caller, params.id);
      // In a direct conversation either person may pin, as there is no admin.
      if (conversation.is_group && member.role !== 'admin')
        throw brokenRule(403, 'pin_requires_group_admin');
      // The same request pins and unpins. Unpinning also clears the time and the person, so no
      // trace of the old pin stays on the row.
      const pin = message.is_pinned
        ? { is_pinned: false, pinned_at: null, pinned_by: null }
        : { is_pinned: true, pinned_at: database.clock.instant(), pinned_by: caller.userId };
      return json(database.write('chat_messages', { id: message.id, ...pin }));
    }),

    route(`GET ${ONE}/read-receipts`, (call) =>
      json(
        messages.receiptsOf(named(call)).map(({ id, message_id, user_id, read_at }) => {
          // A reader without a profile still gets a receipt, with no name and a null avatar.
          const reader = database.get('profiles', user_id);
          const avatar_url = reader?.avatar_url ?? null;
          return { id, message_id, user_id, user_name: reader?.full_name, avatar_url, read_at };
        }),
      ),
    ),

    route(`GET ${ONE}/set-video`, (call) => {
      const reference = parseSetVideoReference(named(call).set_video_reference);
      if (!reference) throw notFound('Set video');
      // The row that is found is not used. The call stands before the answer, so that a refusal by
      // `reach` keeps the reference from being sent.
      reach.row(call.caller, 'workout_sessions', reference.session_id);
      return json(reference);
    }),
  ];
};

/*
 * Translates a committed table write into the chat event that members receive. `happeningOf` picks
 * the reading for the commit's table, which names the event and may add a payload; the helpers
 * below rename columns for it. Nothing here is numbered or sent.
 */
import type { Commit } from '../tables/database';
import type { Row } from '../tables/stored-table';

/** What happened in a conversation, before it is numbered for each of its members. */
export interface ChatHappening {
  readonly event_type: string;
  readonly conversation_id: string;
  readonly payload: Readonly<Record<string, unknown>>;
}

type Reading = (commit: Commit) => readonly [type: string, payload?: ChatHappening['payload']];

/**
 * False when there is no `before`, so a newly created row doesn't count as a change of any column.
 */
const changed = ({ row, before }: Commit, column: string) =>
  before !== undefined && before[column] !== row[column];

const VERBS = { created: 'added', updated: 'updated', deleted: 'removed' } as const;

const READINGS: Readonly<Record<string, Reading>> = {
  chat_messages: (commit) => {
    const { row, operation } = commit;
    // A changed status takes precedence: a write that alters both text and status is reported as
    // `message.delivered`, without the text. Otherwise the operation names the event, such as
    // `message.created`.
    if (!changed(commit, 'status')) return [`message.${operation}`, { message: messageOf(row) }];
    return ['message.delivered', { delivery: deliveryOf(row) }];
  },
  chat_message_reactions: ({ operation }) => [`reaction.${VERBS[operation]}`],
  chat_message_read_receipts: () => ['read.cursor.updated'],
  // Archiving is reported as user state and carries no payload, unlike other changes to the
  // conversation.
  chat_conversations: (commit) =>
    changed(commit, 'archived_by')
      ? ['conversation.user_state.updated']
      : [
          'conversation.updated',
          { conversation: { id: commit.row.id, deleted_at: commit.row.deleted_at } },
        ],
  // Moving `last_read_at` gives the same event as a read receipt, not `participant.updated`.
  chat_conversation_participants: (commit) =>
    changed(commit, 'last_read_at')
      ? ['read.cursor.updated']
      : [`participant.${VERBS[commit.operation]}`],
};

/** The event for a committed write; null when it concerns no chat. */
export function happeningOf(commit: Commit, conversationId: unknown): ChatHappening | null {
  const reading = READINGS[commit.table];
  // Tables without a reading end here, as do rows for which no conversation was found.
  if (!reading || typeof conversationId !== 'string') return null;
  const [event_type, payload = {}] = reading(commit);
  return { event_type, conversation_id: conversationId, payload };
}

/**
 * Also the body of the plain status message that is published beside the events.
 */
export const deliveryOf = ({ id, status, conversation_id }: Row) => ({
  message_id: id,
  status,
  conversation_id,
});

/** A message as events carry it, whose names differ from those of the table. */
const messageOf = (row: Row) => ({
  id: row.id,
  conversation_id: row.conversation_id,
  body_text: row.content,
  sender_id: row.sender_id,
  sender_name: row.sender_name,
  is_edited: row.is_edited,
  status: row.status,
  quoted_message_id: row.reply_to_id,
  edited_at: row.edited_at,
  client_message_id: row.temp_id,
  created_at: row.created_at,
  updated_at: row.updated_at,
  deleted_at: row.deleted_at,
  set_video_reference: row.set_video_reference,
  attachments: row.media_id || row.media_url ? [attachmentOf(row)] : [],
});

const attachmentOf = (row: Row) => ({
  media_id: row.media_id,
  url: row.media_url,
  thumbnail_url: row.media_thumbnail_url,
  kind: row.media_type,
  waveform: row.waveform,
});

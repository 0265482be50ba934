/*
 * Serves the chat's contact list and its conversations: listing, creating, changing, archiving,
 * reading and exporting. The three list entries are open, so they get the user from `listForUser`,
 * which gives an empty list when signed out; reading `account` would throw there. The other
 * entries need an account and hand it to the action as its first argument. Failures go out as
 * plain text, except for deleting and marking as read, which keep the server's code and status.
 */
import { CHAT_MEDIA_KINDS } from '@shared/chat/media';
import { z } from 'zod';
import { scheduleChatBadgeUpdate } from '../../chat/unread-badge';
import { getAccessibleProfiles } from '../../conversations/contacts';
import {
  deleteConversation,
  markConversationAsRead,
  setArchived,
  updateConversation,
} from '../../conversations/conversation-actions';
import { directConversationsWith, listConversations } from '../../conversations/conversation-list';
import {
  createGroupConversation,
  createOrGetDirectConversation,
} from '../../conversations/create-conversation';
import { exportChat } from '../../conversations/export-chat';
import { refreshInBackground } from '../../conversations/refresh';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { chatFailure, id, listForUser, optional, plainFailure, thenTrue } from './chat-frame';

/**
 * An unknown key is refused, not silently dropped. The avatar may be null but the title may not: {
 * title: null } fails.
 */
const changes = z.strictObject({
  title: z.string().optional(),
  group_avatar_url: z.string().nullish(),
});
/**
 * The attachments need a text for each media kind, as a record keyed by an enum is refused when
 * one is missing.
 */
const labels = z.object({
  unknownSender: z.string(),
  dialogTitle: z.string(),
  fileTypeName: z.string(),
  attachments: z.record(z.enum(CHAT_MEDIA_KINDS), z.string()),
});

export class ChatConversationsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    chatGetClients: {
      label: 'Failed to get clients',
      open: true,
      args: z.tuple([optional(id), optional(z.int().positive())]),
      // `optional` turns null into undefined and `id` refuses '', so a falsy `clientId` can only
      // mean that none was given.
      run: ([clientId, first]) =>
        listForUser((userId) => {
          // A single client's contact is requested for every row that the pointer rests on.
          if (!clientId) refreshInBackground('user_company_roles', 'profiles');
          return getAccessibleProfiles(userId, clientId, first);
        }),
      failure: plainFailure,
    },
    chatGetAllConversations: {
      label: 'Failed to get all conversations',
      open: true,
      run: () =>
        listForUser((userId) => {
          // Not waited for: the list below is read at once and may predate what the refresh
          // brings. When signed out, none of this runs.
          refreshInBackground(
            'chat_conversation_participants',
            'chat_conversations',
            'chat_messages',
          );
          scheduleChatBadgeUpdate();
          return listConversations(userId);
        }),
      failure: plainFailure,
    },
    chatGetConversations: {
      label: 'Failed to get conversations',
      open: true,
      args: z.tuple([id]),
      run: ([clientId]) =>
        listForUser((userId) => {
          refreshInBackground('chat_conversation_participants', 'chat_conversations');
          return directConversationsWith(userId, clientId);
        }),
      failure: plainFailure,
    },

    chatCreateOrGetDirect: {
      label: 'Failed to create/get conversation',
      args: z.tuple([id, optional(z.boolean())]),
      run: (args, { account }) => createOrGetDirectConversation(account, ...args),
      failure: plainFailure,
    },
    chatCreateGroup: {
      label: 'Failed to create group conversation',
      args: z.tuple([z.string(), z.array(id)]),
      // One bad id refuses the whole group: ['a', '..'] ends with 'Invalid id' before anything is
      // created.
      run: (args, { account }) => createGroupConversation(account, ...args),
      failure: plainFailure,
    },
    chatUpdateConversation: {
      label: 'Failed to update conversation',
      args: z.tuple([id, changes]),
      run: (args, { account }) => updateConversation(account, ...args),
      failure: plainFailure,
    },
    chatDeleteConversation: {
      label: 'Failed to delete conversation',
      args: z.tuple([id]),
      // Once the deletion resolves, the answer carries `data: true`, whatever the action returned;
      // a rejection still reaches `chatFailure`.
      run: (args, { account }) => thenTrue(deleteConversation(account, ...args)),
      failure: chatFailure,
    },
    chatArchiveConversation: {
      label: 'Failed to archive conversation',
      args: z.tuple([id]),
      // Archiving and unarchiving share one action and differ only in the last argument: ['c1']
      // becomes `setArchived(account, 'c1', true)`.
      run: (args, { account }) => thenTrue(setArchived(account, ...args, true)),
      failure: plainFailure,
    },
    chatUnarchiveConversation: {
      label: 'Failed to unarchive conversation',
      args: z.tuple([id]),
      run: (args, { account }) => thenTrue(setArchived(account, ...args, false)),
      failure: plainFailure,
    },
    chatMarkConversationAsRead: {
      label: 'Failed to mark as read',
      args: z.tuple([id]),
      run: (args, { account }) => markConversationAsRead(account, ...args),
      failure: chatFailure,
    },
    chatExport: {
      label: 'Failed to export chat',
      args: z.tuple([id, labels]),
      // The window comes from the request's sender, not from the page's arguments, and goes last,
      // after the id and the labels.
      run: (args, { account, window }) => exportChat(account, ...args, window),
      failure: plainFailure,
    },
  };
}

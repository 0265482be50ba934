/*
 * Serves the page's reading requests for messages: pages, search, read receipts and set video
 * references. Pages come in two ways, one from the messages kept locally and one straight from the
 * chat's REST service. The local way answers at once and leaves fetching newer rows to a refresh
 * in the background.
 */
import { z } from 'zod';
import { getChatRestService } from '../../chat/rest/chat-rest-service';
import { getMessages } from '../../conversations/message-page';
import { refreshInBackground } from '../../conversations/refresh';
import { searchMessages } from '../../conversations/search-messages';
import { getSetVideoReference } from '../../conversations/set-video';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { id, listForUser, optional, plainFailure } from './chat-frame';

const before = optional(z.string());
/**
 * Any number passes here; bounds are applied further down, where a search for 500 hits returns at
 * most 100.
 */
const limit = optional(z.number());

export class ChatMessageReadsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    chatGetMessages: {
      label: 'Failed to get messages',
      args: z.tuple([id, optional(z.object({ before, limit }))]),
      run: (args) => {
        // Not awaited, so the page gets what is stored now and a slow or missing connection does
        // not delay it.
        refreshInBackground('chat_messages');
        return getMessages(...args);
      },
      failure: plainFailure,
    },
    chatGetMessagesPaginated: {
      label: 'Failed to get messages',
      args: z.tuple([id, before, limit]),
      // Takes `before` and `limit` as separate arguments, not as one options object like the
      // request above.
      run: (args) => getChatRestService().getMessages(...args),
      failure: plainFailure,
    },
    chatSearchMessages: {
      label: 'Failed to search messages',
      open: true,
      args: z.tuple([z.string(), limit]),
      // The id of the user is supplied by `listForUser` and not by the page.
      run: (args) => listForUser((userId) => searchMessages(userId, ...args)),
      failure: plainFailure,
    },
    chatGetReadReceipts: {
      label: 'Failed to get read receipts',
      args: z.tuple([id]),
      run: (args) => getChatRestService().getReadReceipts(...args),
      failure: plainFailure,
    },
    chatGetSetVideoReference: {
      label: 'Set video is unavailable',
      args: z.tuple([z.string('Invalid message reference')]),
      run: (args) => getSetVideoReference(...args),
      failure: plainFailure,
    },
  };
}

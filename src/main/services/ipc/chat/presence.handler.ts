/*
 * Answers the windows' requests about who is online or typing, about presence privacy, and about
 * their registration with the realtime connection. Typing and privacy go to the REST service, the
 * list of online users is read from peerPresence, and registration, reconnecting and the active
 * tab go to the realtime service. A window registers with a lease and later releases it with the
 * same value.
 */
import { z } from 'zod';
import { peerPresence } from '../../chat/peer-presence';
import { chatPresenceService } from '../../chat/presence-service';
import { getChatRestService } from '../../chat/rest/chat-rest-service';
import { getMqttRealtimeService } from '../../realtime/mqtt-realtime-service';
import { actorMatches } from '../actor';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { chatFailure, id, listForUser, plainFailure } from './chat-frame';

/**
 * Fetched once when the module loads, whereas the realtime service is looked up anew in each
 * request that needs it.
 */
const chat = getChatRestService();

/** Presence and typing, and the windows' ties to the realtime connection. */
export class ChatPresenceIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    chatSendTypingStart: {
      label: 'Failed to send typing indicator',
      args: z.tuple([id]),
      run: ([conversationId]) => chat.sendTypingIndicator(conversationId, 'start'),
      failure: plainFailure,
    },
    chatSendTypingStop: {
      label: 'Failed to send typing indicator',
      args: z.tuple([id]),
      run: ([conversationId]) => chat.sendTypingIndicator(conversationId, 'stop'),
      failure: plainFailure,
    },
    chatGetOnlineUsers: {
      label: 'Failed to get online users',
      open: true,
      // Takes no arguments from the window: listForUser supplies the user id, so a window can't
      // ask for the peers of someone else.
      run: () => listForUser((userId) => peerPresence.onlinePeersOf(userId)),
      failure: plainFailure,
    },
    chatUpdatePresence: {
      label: 'Presence heartbeat failed',
      args: z.tuple([z.enum(['online', 'away', 'offline'], 'Invalid presence status')]),
      // One window can't know the status: it depends on all of them, and on the machine.
      run: () => chatPresenceService.refresh(true),
      failure: plainFailure,
    },
    chatGetPresencePrivacy: {
      label: 'Could not load presence privacy',
      run: () => chat.getPresencePrivacy(),
      failure: chatFailure,
    },
    chatUpdatePresencePrivacy: {
      label: 'Could not save presence privacy',
      args: z.tuple([z.string('Invalid presence visibility')]),
      run: ([visibility]) => chat.updatePresencePrivacy(visibility),
      failure: chatFailure,
    },

    chatRegisterRuntime: {
      label: 'Failed to register the chat runtime',
      args: z.tuple([id, z.string()]),
      run: ([lease, actorId], { window }) => {
        // The window names the account it believes it is working for. If that has changed in the
        // meantime, registration must fail before the lease is tied to the connection, or a window
        // of the previous account would be attached to the new one.
        if (!actorMatches(actorId)) throw new Error('Identity changed');
        return getMqttRealtimeService().registerRenderer(window, lease);
      },
      failure: plainFailure,
    },
    chatUnregisterRuntime: {
      label: 'Failed to release the chat runtime',
      // A runtime ends when its account does.
      open: true,
      args: z.tuple([id]),
      // Passes the window together with the lease, so a release names both whose runtime ends and
      // which one.
      run: ([lease], { window }) =>
        getMqttRealtimeService().windows.unregisterRuntime(window, lease),
      failure: plainFailure,
    },
    chatReconnect: {
      label: 'Failed to reconnect',
      run: () => getMqttRealtimeService().reconnect(),
      failure: plainFailure,
    },
    setChatTabActive: {
      label: 'Report the active tab',
      open: true,
      args: z.tuple([z.boolean()]),
      // The state is reported per window, since one window may have the chat tab in front while
      // another has not.
      run: ([isActive], { window }) =>
        getMqttRealtimeService().windows.setChatTabActive(window, isActive),
    },
  };
}

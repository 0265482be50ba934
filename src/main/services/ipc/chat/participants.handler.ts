/*
 * Answers the windows' requests about the members of a conversation. Each table entry pairs the
 * schema of its arguments with the call that does the work and the function that shapes a failure.
 * Reading the list goes straight to the REST service, while changes go through the group-members
 * functions, which also get the account.
 */
import { z } from 'zod';
import { getChatRestService } from '../../chat/rest/chat-rest-service';
import {
  addParticipant,
  demoteFromAdmin,
  leaveGroup,
  promoteToAdmin,
  removeParticipant,
} from '../../conversations/group-members';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';
import { chatFailure, id, plainFailure, thenTrue } from './chat-frame';

export class ChatParticipantsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    chatGetParticipants: {
      label: 'Failed to get participants',
      args: z.tuple([id]),
      run: (args) => getChatRestService().getParticipants(...args),
      failure: plainFailure,
    },
    chatAddParticipant: {
      label: 'Failed to add participant',
      args: z.tuple([id, id]),
      // The account comes from the request's context and not from the arguments, so a window can't
      // choose in whose name it acts. The spread keeps the order of the tuple, so both must match
      // addParticipant's parameters.
      run: (args, { account }) => thenTrue(addParticipant(account, ...args)),
      failure: plainFailure,
    },
    chatRemoveParticipant: {
      label: 'Failed to remove participant',
      args: z.tuple([id, id]),
      run: (args, { account }) => thenTrue(removeParticipant(account, ...args)),
      failure: chatFailure,
    },
    chatPromoteToAdmin: {
      label: 'Failed to promote participant',
      args: z.tuple([id, id]),
      run: (args, { account }) => thenTrue(promoteToAdmin(account, ...args)),
      failure: plainFailure,
    },
    chatDemoteFromAdmin: {
      label: 'Failed to demote participant',
      args: z.tuple([id, id]),
      run: (args, { account }) => thenTrue(demoteFromAdmin(account, ...args)),
      failure: plainFailure,
    },
    chatLeaveGroup: {
      label: 'Failed to leave group',
      args: z.tuple([id]),
      run: (args, { account }) => thenTrue(leaveGroup(account, ...args)),
      failure: chatFailure,
    },
  };
}

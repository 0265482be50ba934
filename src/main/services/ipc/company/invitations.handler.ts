/*
 * Requests about company invitations become server calls here. Creating, sending and revoking run
 * inside writeAndAnnounce, which is handed a broadcast of onInvitationsChanged; the lists, the
 * send statistics and the acceptance run without it. Arguments pass a zod schema before the call.
 */
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import { createInvitation, listInvitations } from '../../company/invitations';
import { callEndpoint, fetchList, fetchRecord } from '../../sdk/call-endpoint';
import { writeAndAnnounce } from '../announce';
import { pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestContext, RequestTable } from '../request-table';
import { messageElse, relayFailure } from '../server-failure';

const INVITATIONS = '/api/v2/invitations';

/**
 * z.object drops keys that aren't listed, so only these five get through to createInvitation. A
 * role outside the three is refused, and the nullish fields may be missing or null.
 */
const invitationInput = z.object({
  invited_email: z.string(),
  invited_role: z.enum(['manager', 'trainer', 'client']),
  invitation_message: z.string().nullish(),
  assigned_trainer_uuids: z.array(z.string()).nullish(),
  assigned_to_manager_uuid: z.string().nullish(),
});

/**
 * The action becomes part of the tag: fail('send') reports as invitations:send.
 */
const fail = (action: string) => relayFailure(`invitations:${action}`, messageElse('Server error'));

const announced = <T>(context: RequestContext, write: () => Promise<T>) =>
  writeAndAnnounce(context, write, (change) => broadcast('onInvitationsChanged', change));

export class InvitationsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    listInvitations: {
      label: 'List invitations',
      run: listInvitations,
      failure: fail('list'),
    },
    createInvitation: {
      label: 'Create invitation',
      args: z.tuple([invitationInput]),
      run: ([input], context) => announced(context, () => createInvitation(input)),
      failure: fail('create'),
    },
    sendInvitation: {
      label: 'Send invitation',
      args: z.tuple([pathId]),
      run: ([id], context) =>
        announced(context, () => fetchRecord(`POST ${INVITATIONS}/:id/send`, { params: { id } })),
      failure: fail('send'),
    },
    getInvitationSendStats: {
      label: 'Load send statistics',
      args: z.tuple([z.array(pathId)]),
      // Without ids there is nothing to ask, so no request goes out. Otherwise the ids a and b
      // travel as the single query value a,b.
      run: ([ids]) =>
        ids.length === 0
          ? {}
          : fetchRecord(`GET ${INVITATIONS}/send-stats`, { query: { ids: ids.join(',') } }),
      failure: fail('sendStats'),
    },
    revokeInvitation: {
      label: 'Revoke invitation',
      args: z.tuple([pathId]),
      // The server's answer isn't used. The result is built from the requested id, and only after
      // the call has resolved; a rejection skips it.
      run: async ([id], context) => {
        await announced(context, () =>
          callEndpoint(`DELETE ${INVITATIONS}/:id`, { params: { id } }),
        );
        return { updated: { id, status: 'revoked' } };
      },
      failure: fail('revoke'),
    },
    listPendingInvitations: {
      label: 'List pending invitations',
      run: () => fetchList(`GET ${INVITATIONS}/pending`),
      failure: fail('listPending'),
    },
    acceptInvitation: {
      label: 'Accept invitation',
      args: z.tuple([pathId]),
      // Here the id travels in the body, not in the path.
      run: ([invitation_id]) =>
        fetchRecord(`POST ${INVITATIONS}/accept`, { body: { invitation_id } }),
      failure: fail('accept'),
    },
  };
}

/*
 * Lists the company's invitations and creates new ones. Creating goes through `sendOnce`, which
 * also gets a way to find the invitation in the list, so the answer parsed at the end may be the
 * server's response or a listed entry.
 */
import type {
  CreatedInvitation,
  CreateInvitationInput,
  Invitation,
} from '@shared/bridge/members/invitations';
import { isInvitationWaiting } from '@shared/people/admin-overview';
import { z } from 'zod';
import { callEndpoint, recordsOf, unexpectedResponse } from '../sdk/call-endpoint';
import { sendOnce } from '../sdk/send-once';
import { fromNowOn, serverNow } from '../server-clock';

/**
 * Token and code may be missing, but without an id or an expiry date the parsing throws.
 */
const createdInvitation = z.object({
  id: z.string(),
  token: z.string().nullish(),
  numeric_code: z.union([z.string(), z.number()]).nullish(),
  expires_at: z.string(),
});

/** The server may send no invitations as null. Anything else without a list is no empty one. */
export async function listInvitations(): Promise<Invitation[]> {
  const list = await callEndpoint('GET /api/v2/invitations');
  if (list !== null && !Array.isArray(list)) throw unexpectedResponse();
  return recordsOf(list);
}

export async function createInvitation(input: CreateInvitationInput): Promise<CreatedInvitation> {
  const trainers = input.assigned_trainer_uuids;
  // Undefined fields drop out of the JSON, so an empty list of trainers is not sent at all.
  const body = {
    email: input.invited_email,
    role: input.invited_role,
    message: input.invitation_message ?? '',
    // The server refuses an assignment that doesn't fit the role even when it is empty.
    assigned_trainer_ids: trainers?.length ? trainers : undefined,
    assigned_to_manager: input.assigned_to_manager_uuid || undefined,
  };
  // Taken before sending, so that an older invitation to the same address isn't mistaken for this
  // one.
  const isNew = fromNowOn();
  const isThisOne = (invitation: Invitation) =>
    invitation.invited_email?.toLowerCase() === body.email.trim().toLowerCase() &&
    invitation.invited_role === body.role &&
    isNew(invitation.created_at) &&
    isInvitationWaiting(invitation, new Date(serverNow()));
  const response = await sendOnce(
    ['invitation', body],
    () => callEndpoint('POST /api/v2/invitations', { body }),
    async () => (await listInvitations()).find(isThisOne),
  );
  const { id, token, numeric_code, expires_at } = createdInvitation.parse(response);
  // A numeric code becomes text, and without one the field is absent.
  return {
    invitation_id: id,
    token: token ?? '',
    ...(numeric_code && { code: String(numeric_code) }),
    expires_at,
  };
}

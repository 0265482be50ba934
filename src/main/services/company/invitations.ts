import type { CreatedInvitation, CreateInvitationInput } from '@shared/bridge/members/invitations';
import { z } from 'zod';
import { callEndpoint } from '../sdk/call-endpoint';

const createdInvitation = z.object({
  id: z.string(),
  token: z.string().nullish(),
  numeric_code: z.union([z.string(), z.number()]).nullish(),
  expires_at: z.string(),
});

export async function createInvitation(input: CreateInvitationInput): Promise<CreatedInvitation> {
  const trainers = input.assigned_trainer_uuids;
  const body = {
    email: input.invited_email,
    role: input.invited_role,
    message: input.invitation_message ?? '',
    // The server refuses an assignment that doesn't fit the role even when it is empty.
    assigned_trainer_ids: trainers?.length ? trainers : undefined,
    assigned_to_manager: input.assigned_to_manager_uuid || undefined,
  };
  const response = await callEndpoint('POST /api/v2/invitations', { body });
  const { id, token, numeric_code, expires_at } = createdInvitation.parse(response);
  return {
    invitation_id: id,
    token: token ?? '',
    ...(numeric_code && { code: String(numeric_code) }),
    expires_at,
  };
}

import type { CreateInvitationInput, Invitation } from '@shared/bridge/members/invitations';
import { groupBy } from '@shared/core/group-by';
import { isOneOf } from '@shared/core/guards';
import { isInvitationWaiting } from '@shared/people/admin-overview';
import { OPEN_INVITATION_STATUSES } from '@shared/people/open-invitations';
import { canSupervise } from '@shared/people/supervision';

export const STATUS_FILTERS = ['all', 'pending', 'sent', 'accepted', 'revoked', 'expired'] as const;
export type StatusFilter = (typeof STATUS_FILTERS)[number];

/** The status as it really is: the server marks expiry and acceptance late. */
export function shownStatus(invitation: Invitation, now: Date): string {
  const status = invitation.status || 'pending';
  if (!isOneOf(OPEN_INVITATION_STATUSES, status) || isInvitationWaiting(invitation, now))
    return status;
  return invitation.accepted_at ? 'accepted' : 'expired';
}

export const isRevocable = isInvitationWaiting;

/** `pending` holds all that are still waiting, sent or not, as the overview counts them. */
export function fitsFilter(invitation: Invitation, filter: StatusFilter, now: Date): boolean {
  if (filter === 'pending') return isInvitationWaiting(invitation, now);
  return filter === 'all' || shownStatus(invitation, now) === filter;
}

interface AddressedProfile {
  readonly id: string;
  readonly email?: string | null | undefined;
}

export const plainAddress = (email: string | null | undefined): string =>
  email?.trim().toLowerCase() ?? '';

/** Build it once for all invitations: a company has thousands of profiles. */
export const profilesByAddress = <Profile extends AddressedProfile>(
  profiles: readonly Profile[],
): ReadonlyMap<string, readonly Profile[]> => groupBy(profiles, ({ email }) => plainAddress(email));

/** The client who accepted an invitation, if exactly one profile has its address. */
export function acceptedClientOf<Profile extends AddressedProfile>(
  { invited_role, status, company_id, invited_email }: Invitation,
  byAddress: ReadonlyMap<string, readonly Profile[]>,
  companyId: string | undefined,
): Profile | undefined {
  const address = plainAddress(invited_email);
  if (invited_role !== 'client' || status !== 'accepted' || company_id !== companyId || !address)
    return undefined;
  const [client, ...others] = byAddress.get(address) ?? [];
  return others.length === 0 ? client : undefined;
}

export type InvitedRole = CreateInvitationInput['invited_role'];

/** Staff invite clients, and staff of a lower rank than their own. */
export const invitableRoles = (actorRole: string | undefined): InvitedRole[] =>
  (['client', 'trainer', 'manager'] as const).filter((role) =>
    canSupervise([actorRole], [role === 'client' ? 'trainer' : role]),
  );

export interface InvitationDraft {
  readonly email: string;
  readonly role: InvitedRole;
  readonly message: string;
  readonly trainerIds: readonly string[];
  readonly supervisorId: string;
}

export const EMPTY_INVITATION: InvitationDraft = {
  email: '',
  role: 'client',
  message: '',
  trainerIds: [],
  supervisorId: '',
};

/** The server refuses an assignment that doesn't fit the role, even an empty one. */
export const invitationInputOf = ({
  email,
  role,
  message,
  trainerIds,
  supervisorId,
}: InvitationDraft): CreateInvitationInput => ({
  invited_email: email.trim(),
  invited_role: role,
  ...(message.trim() && { invitation_message: message.trim() }),
  ...(role === 'client' && trainerIds.length > 0 && { assigned_trainer_uuids: trainerIds }),
  ...(role !== 'client' && supervisorId && { assigned_to_manager_uuid: supervisorId }),
});

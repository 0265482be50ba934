import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

export interface InvitationStatus {
  readonly id: string;
  readonly status: string;
}

export interface PendingInvitation {
  readonly id: string;
  readonly company_name: string;
  readonly invited_role: string;
  readonly invitation_message?: string;
}

/** Invitations into the company. */
export const invitationMembers = {
  createInvitation: request<[input: unknown], unknown>('invitations:create'),
  sendInvitation: request<[invitationId: string], unknown>('invitations:send'),
  getInvitationSendStats: request<[invitationIds: readonly string[]], Record<string, unknown>>(
    'invitations:sendStats',
  ),
  listInvitations: request<[], readonly unknown[]>('invitations:list'),
  listPendingInvitations: request<[], readonly PendingInvitation[]>('invitations:listPending'),
  revokeInvitation: request<[invitationId: string], { readonly updated: InvitationStatus }>(
    'invitations:revoke',
  ),
  acceptInvitation: request<
    [invitationId: string],
    { readonly company_id: string; readonly company_name: string; readonly role: string }
  >('invitations:accept'),
  onInvitationsChanged: event<CompanyChange>('invitations:changed'),
};

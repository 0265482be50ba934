/*
 * Covers an invitation from both sides: a company creates, sends, lists and revokes it, and the
 * invited user lists what is pending and accepts it. Creating and sending are separate calls,
 * linked by the invitation's id. `onInvitationsChanged` tells pages when a list they hold may be
 * out of date.
 */
import type { OpenInvitationRow } from '../../people/open-invitations';
import type { CompanyChange } from '../company-change';
import { event, request } from '../member';

/**
 * The reply to a revocation holds just these two fields, so merge it into a listed row and don't
 * replace the row with it.
 */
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

/**
 * The added fields can be absent or null, so a check has to cover both.
 */
export interface Invitation extends OpenInvitationRow {
  readonly company_id?: string | null;
  readonly invitation_message?: string | null;
  readonly numeric_code?: string | null;
}

/**
 * The role decides which assignment field applies, but the type doesn't enforce it: a `client`
 * with a manager's id still compiles.
 */
export interface CreateInvitationInput {
  readonly invited_email: string;
  readonly invited_role: 'manager' | 'trainer' | 'client';
  readonly invitation_message?: string | null;
  /** For a client. */
  readonly assigned_trainer_uuids?: readonly string[] | null;
  /** For a trainer. */
  readonly assigned_to_manager_uuid?: string | null;
}

/**
 * The id is called `invitation_id` here and `id` in the listed rows; it is the value that
 * `sendInvitation` takes.
 */
export interface CreatedInvitation {
  readonly invitation_id: string;
  readonly token: string;
  readonly code?: string;
  readonly expires_at: string;
}

export interface InvitationSendStats {
  /**
   * A count for the invitation as a whole, with only the latest time beside it, so single sends
   * can't be told apart.
   */
  readonly sent_count: number;
  readonly last_sent_at: string | null;
}

export const invitationMembers = {
  createInvitation: request<[input: CreateInvitationInput], CreatedInvitation>(
    'invitations:create',
  ),
  sendInvitation: request<[invitationId: string], Invitation>('invitations:send'),
  getInvitationSendStats: request<
    [invitationIds: readonly string[]],
    Readonly<Record<string, InvitationSendStats>>
  >('invitations:sendStats'),
  listInvitations: request<[], readonly Invitation[]>('invitations:list'),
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

import { groupBy } from '../core/group-by';
import { isOneOf } from '../core/guards';
import { containsText } from '../text/contains-text';

export interface OpenInvitationRow {
  readonly id: string;
  readonly invited_email?: string | null | undefined;
  readonly invited_role?: string | null | undefined;
  readonly status?: string | null | undefined;
  readonly expires_at?: string | null | undefined;
  readonly accepted_at?: string | null | undefined;
  readonly created_at?: string | null | undefined;
}

export interface PendingInvitationRow {
  /** The invitation's id: the person has no account yet, and one address can be invited twice. */
  readonly id: string;
  readonly email: string;
  readonly role: string;
  readonly createdAt: string | null;
}

export interface SelectOpenInvitationsOptions {
  /** A role, or `all`. */
  readonly roleFilter?: string;
  readonly search?: string;
  readonly now?: number;
}

export type OpenInvitationGroups = ReadonlyMap<string, readonly PendingInvitationRow[]>;

/** Such an invitation can still be accepted or revoked, unless it has expired. */
export const OPEN_INVITATION_STATUSES = ['pending', 'sent'] as const;

/**
 * Neither accepted, revoked nor expired. The server marks expiry and acceptance late, so the status
 * alone would count too many.
 */
export function isOpenInvitation(
  { status, expires_at, accepted_at }: OpenInvitationRow,
  now: number,
): boolean {
  const hasExpired = Date.parse(expires_at ?? '') <= now;
  return isOneOf(OPEN_INVITATION_STATUSES, status) && !accepted_at && !hasExpired;
}

const toPendingRow = (row: OpenInvitationRow): PendingInvitationRow => ({
  id: row.id,
  email: row.invited_email ?? '',
  role: row.invited_role || 'client',
  createdAt: row.created_at ?? null,
});

/** Open invitations by the role they were issued for, newest first. */
export function selectOpenInvitations(
  invitations: readonly OpenInvitationRow[] | null | undefined,
  { roleFilter = 'all', search = '', now = Date.now() }: SelectOpenInvitationsOptions = {},
): OpenInvitationGroups {
  const rows = (invitations ?? [])
    .filter((row) => row.id && isOpenInvitation(row, now))
    .map(toPendingRow)
    .filter(({ role }) => roleFilter === 'all' || role === roleFilter)
    .filter(({ email }) => containsText(search, email))
    .sort((a, b) => (b.createdAt ?? '').localeCompare(a.createdAt ?? ''));
  return groupBy(rows, ({ role }) => role);
}

export const countOpenInvitations = (groups: OpenInvitationGroups): number =>
  [...groups.values()].flat().length;

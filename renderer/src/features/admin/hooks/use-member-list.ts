/*
 * Joins the company's members with its invitations into lines for one role and search, and into
 * role chips with counts. Only the coaching read goes into the page's read state; the invitations
 * are returned beside it and count as none until they arrive.
 */
import { useMemo } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { useTablePermission } from '@/hooks/use-table-permission';
import { joinedRead } from '@/lib/query/read-state';
import { byRank, memberCounts, memberEntries } from '../lib/member-list';
import { useCompanyCoaching } from './use-company-coaching';
import { useInvitations } from './use-invitations';

const USUAL_ROLES = ['owner', 'manager', 'trainer', 'client'];

/**
 * One shared array, since a new one on each render would make both memos run again.
 */
const NONE: readonly never[] = [];

/** The lines of the members page. The invitations join them when the server responds. */
export function useMemberList(role: string, search: string) {
  const companyId = useCompanyId();
  const coaching = useCompanyCoaching();
  const members = coaching.data?.members;
  const { canView } = useTablePermission('invitation_tokens');
  const invitations = useInvitations(companyId, { enabled: canView });

  const invited = invitations.data ?? NONE;
  const entries = useMemo(
    () => members && memberEntries(members, invited, role, search),
    [members, invited, role, search],
  );
  const chips = useMemo(() => {
    // The usual roles get a chip even if nobody holds them, and the set keeps each role single.
    const held = new Set([...USUAL_ROLES, ...(members ?? NONE).flatMap(({ roles }) => roles)]);
    // Before the members are there, count stays undefined; afterwards a role missing from the
    // counts shows 0.
    const counts = members && memberCounts(members, invited, search);
    return ['all', ...[...held].sort(byRank)].map((value) => ({
      value,
      count: counts && (counts.get(value) ?? 0),
    }));
  }, [members, invited, search]);

  return { read: joinedRead([coaching], entries), chips, invitations };
}

import { useMemo } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { useTablePermission } from '@/hooks/use-table-permission';
import { joinedRead } from '../lib/joined-read';
import { byRank, memberEntries } from '../lib/member-list';
import { useCompanyCoaching } from './use-company-coaching';
import { useInvitations } from './use-invitations';

const USUAL_ROLES = ['owner', 'manager', 'trainer', 'client'];

/**
 * The members page's lines for every role chip. The invitations join them when the server responds.
 */
export function useMemberList(role: string, search: string) {
  const companyId = useCompanyId();
  const coaching = useCompanyCoaching();
  const members = coaching.data?.members;
  const { canView } = useTablePermission('invitation_tokens');
  const invitations = useInvitations(companyId, { enabled: canView });

  const byRole = useMemo(() => {
    const held = new Set([...USUAL_ROLES, ...(members ?? []).flatMap((member) => member.roles)]);
    const chips = ['all', ...[...held].sort(byRank)];
    return new Map(
      chips.map((chip) => [
        chip,
        members && memberEntries(members, invitations.data ?? [], chip, search),
      ]),
    );
  }, [members, invitations.data, search]);

  return { read: joinedRead([coaching], members && (byRole.get(role) ?? [])), byRole, invitations };
}

import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useTablePermission } from '@/hooks/use-table-permission';
import { joinedRead } from '../lib/joined-read';
import { buildMembers, byRank, memberEntries } from '../lib/member-list';
import { useAllAssignments, useAllContracts } from './use-company-contracts';
import { useCompanyId } from './use-company-id';
import { useInvitations } from './use-invitations';
import { useCompanyProfiles, useCompanyRoles } from './use-members';

const USUAL_ROLES = ['owner', 'manager', 'trainer', 'client'];

/** The members page's lines for every role chip. The invitations join them when the server answers. */
export function useMemberList(role: string, search: string) {
  const unknown = useTranslation().t('common.unknownPerson');
  const companyId = useCompanyId();
  const reads = [
    useCompanyProfiles(companyId),
    useCompanyRoles(companyId),
    useAllContracts(companyId),
    useAllAssignments(companyId),
  ] as const;
  const [{ data: profiles }, { data: roles }, { data: contracts }, { data: assignments }] = reads;
  const { canView } = useTablePermission('invitation_tokens');
  const invitations = useInvitations(companyId, { enabled: canView });

  const members = useMemo(
    () =>
      profiles &&
      roles &&
      contracts &&
      assignments &&
      buildMembers({ profiles, roles, contracts, assignments }, unknown),
    [profiles, roles, contracts, assignments, unknown],
  );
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

  return { read: joinedRead(reads, members && (byRole.get(role) ?? [])), byRole, invitations };
}

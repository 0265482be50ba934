/*
 * Builds the actions for one listed member, from the viewer's rights and the role the member is
 * listed under. The owner can change roles through the given callback; the other two actions only
 * open a tab where the assigning is done. The order of the pushes is the order of the list, which
 * may be empty.
 */
import { isOneOf } from '@shared/core/guards';
import { canCoach } from '@shared/people/coaching-roles';
import { useTranslation } from 'react-i18next';
import { useTablePermission } from '@/hooks/use-table-permission';
import { adminTab } from '@/lib/admin-nav';
import { contractTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import type { AdminAction } from '../components/admin-kit';
import type { Member } from '../lib/member-list';

/** Every assignment hangs off a contract, so both ways lead to the contracts. */
export function useMemberActions(
  member: Member,
  listedAs: string,
  onChangeRole: (member: Member) => void,
): AdminAction[] {
  const { t } = useTranslation();
  const mayAssign = useTablePermission('client_trainer_assignments').canCreate;
  const isOwner = useAuthStore(({ role }) => role === 'owner');
  const { id, name, roles, contract } = member;
  const actions: AdminAction[] = [];
  // Looks at the first role and not at listedAs, so somebody who is both manager and trainer gets
  // the same answer under either role.
  if (isOwner && isOneOf(['manager', 'trainer'], roles[0])) {
    actions.push({
      id: 'role',
      label: t('admin.membersPage.changeRole'),
      icon: 'user-pen',
      onClick: () => onChangeRole(member),
    });
  }
  if (mayAssign && canCoach(listedAs)) {
    const onClick = () => openTab(adminTab('admin-contracts', { trainer: id }));
    actions.push({
      id: 'clients',
      label: t('admin.membersPage.assignClients'),
      icon: 'users',
      onClick,
    });
  }
  if (mayAssign && listedAs === 'client') {
    // A client with a contract goes straight to it, and the tab takes the first non-empty of
    // title, name and a general label. Without a contract, the contracts page opens with this
    // client's id.
    const onClick = () =>
      openTab(
        contract
          ? contractTab(contract.id, contract.title || name || t('common.unknownPerson'))
          : adminTab('admin-contracts', { takeOnClient: id }),
      );
    actions.push({
      id: 'trainer',
      label: t('admin.membersPage.assignTrainer'),
      icon: 'user-plus',
      onClick,
    });
  }
  return actions;
}

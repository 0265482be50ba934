/*
 * Confirms and carries out the switch between the two staff roles. The member's first role decides
 * the direction, and the loaded role rows decide whether a row is updated or removed. The
 * assignments serve the message alone: the switch doesn't touch them, so whoever reports to the
 * member is named beforehand.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityDelete } from '@/hooks/use-entity';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useManagerAssignments, useStaffRoles, useUpdateRole } from '../hooks/use-members';
import type { Member } from '../lib/member-list';

/** Makes a trainer a manager, or a manager a trainer. */
export function RoleChangeDialog({ member, onClose }: { member: Member; onClose: () => void }) {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const { data: rows } = useStaffRoles(companyId);
  const update = useUpdateRole();
  const remove = useEntityDelete('userCompanyRoles');
  // Any first role but 'trainer' leads to 'trainer'. For somebody with manager and then trainer,
  // the target is a role they already hold.
  const [from] = member.roles;
  const role = from === 'trainer' ? 'manager' : 'trainer';
  const { data: assignments = [] } = useManagerAssignments(companyId);
  const nameOf = usePersonNameResolver();
  const team = assignments.filter(({ manager_id }) => manager_id === member.id);
  // Gives undefined while the roles are loading, and when the member has no row with that role.
  const rowOf = (held: string | undefined) =>
    rows?.find((each) => each.user_id === member.id && each.role === held);

  function confirm(): void {
    // Both writes close the dialog only on success, so after a failure it stays open and can be
    // confirmed again.
    const row = rowOf(from);
    if (!row) onClose();
    // Somebody who is both keeps the one role, and must not get it twice.
    else if (rowOf(role)) remove.mutate(row.id, { onSuccess: onClose });
    else update.mutate({ roleId: row.id, updates: { role } }, { onSuccess: onClose });
  }

  // With nobody in the team the second part is false, and the filter drops it before the parts are
  // joined.
  return (
    <ConfirmDialog
      open
      variant="primary"
      title={t(`admin.membersPage.roleChange.${role}.title`, { name: member.name })}
      message={[
        t(`admin.membersPage.roleChange.${role}.message`),
        team.length > 0 &&
          t('admin.membersPage.roleChange.keepsTeam', {
            name: member.name,
            team: team.map(({ trainer_id }) => nameOf(trainer_id)).join(', '),
          }),
      ]
        .filter(Boolean)
        .join(' ')}
      confirmLabel={t('admin.membersPage.changeRole')}
      loading={update.isPending || remove.isPending}
      onConfirm={confirm}
      onCancel={onClose}
    />
  );
}

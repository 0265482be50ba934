import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { useCompanyId } from '@/hooks/use-company-id';
import { useStaffRoles, useUpdateRole } from '../hooks/use-members';
import type { Member } from '../lib/member-list';

/** Makes a trainer a manager, or a manager a trainer. */
export function RoleChangeDialog({ member, onClose }: { member: Member; onClose: () => void }) {
  const { t } = useTranslation();
  const { data: rows } = useStaffRoles(useCompanyId());
  const update = useUpdateRole();
  const [from] = member.roles;
  const role = from === 'trainer' ? 'manager' : 'trainer';
  const row = rows?.find((each) => each.user_id === member.id && each.role === from);
  return (
    <ConfirmDialog
      open
      variant="primary"
      title={t(`admin.membersPage.roleChange.${role}.title`, { name: member.name })}
      message={t(`admin.membersPage.roleChange.${role}.message`)}
      confirmLabel={t('admin.membersPage.changeRole')}
      loading={update.isPending}
      onConfirm={() =>
        row
          ? update.mutate({ roleId: row.id, updates: { role } }, { onSuccess: onClose })
          : onClose()
      }
      onCancel={onClose}
    />
  );
}

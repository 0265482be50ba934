import { selectSupervisorsFor } from '@shared/people/supervision';
import { useTranslation } from 'react-i18next';
import { InlineSelect } from '@/components/ui/inline-select';
import { useCompanyId } from '@/hooks/use-company-id';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { Coaches } from '../hooks/use-coaches';
import { useAssignManagerToTrainer, useManagerAssignments } from '../hooks/use-members';

interface SupervisorSelectProps {
  staffId: string;
  coaches: Coaches;
}

/** Whom a staff member reports to: a choice for those who may change it, a fact for the others. */
export function SupervisorSelect({
  staffId,
  coaches: { coaches, roleRows, optionsOf },
}: SupervisorSelectProps) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const companyId = useCompanyId();
  const { canCreate } = useTablePermission('manager_trainer_assignments');
  const { data: assignments } = useManagerAssignments(companyId);
  const assign = useAssignManagerToTrainer();
  if (!assignments || !companyId) return null;

  const existing = assignments.find(({ trainer_id }) => trainer_id === staffId);
  const eligible = selectSupervisorsFor(coaches, roleRows, staffId);
  // After a change of role, the supervisor on record may no longer outrank them.
  const current = eligible.find(({ id }) => id === existing?.manager_id)?.id ?? '';
  if (!canCreate) return current && t('admin.membersPage.reportsTo', { name: nameOf(current) });

  return (
    <InlineSelect
      aria-label={t('admin.membersPage.supervisorOf', { name: nameOf(staffId) })}
      className="w-full"
      value={assign.isPending ? (assign.variables.managerId ?? '') : current}
      disabled={assign.isPending}
      onChange={({ target }) =>
        assign.mutate({
          trainerId: staffId,
          managerId: target.value,
          companyId,
          existingAssignmentId: existing?.id,
        })
      }
      options={[
        { value: '', label: t('admin.membersPage.noSupervisor') },
        ...optionsOf(eligible).map(({ value, label }) => ({
          value,
          label: t('admin.membersPage.reportsTo', { name: label }),
        })),
      ]}
    />
  );
}

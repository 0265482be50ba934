/*
 * Shows a staff member's supervisor and, with the needed permission, lets the user pick another.
 * The assignments give the present supervisor, and the coaches with their role rows give the
 * candidates. A choice goes through one mutation hook, which also supplies the value shown while
 * the write is under way.
 */
import { selectSupervisorsFor } from '@shared/people/supervision';
import { useTranslation } from 'react-i18next';
import { InlineSelect } from '@/components/ui/inline-select';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { useCompanyId } from '@/hooks/use-company-id';
import { useTablePermission } from '@/hooks/use-table-permission';
import { withNamedPeople } from '@/lib/person-options';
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
  const nameOf = useColleagueNameResolver();
  const companyId = useCompanyId();
  const { canCreate } = useTablePermission('manager_trainer_assignments');
  const { data: assignments } = useManagerAssignments(companyId);
  const assign = useAssignManagerToTrainer();
  // Without the assignments it would claim that nobody is the supervisor. The return has to stay
  // below the hooks, which React needs in the same order on each render.
  if (!assignments || !companyId) return null;

  // Two who choose a supervisor at the same time leave two rows.
  const [existing, ...others] = assignments.filter(({ trainer_id }) => trainer_id === staffId);
  const eligible = selectSupervisorsFor(coaches, roleRows, staffId);
  // The empty string stands for nobody and matches the value of the first option.
  const current = existing?.manager_id ?? '';
  if (!canCreate)
    return current
      ? t('admin.membersPage.reportsTo', { name: nameOf(current) })
      : t('admin.membersPage.noSupervisor');

  // Clears the surplus rows and then writes the choice to the first one. With rows for 'first' and
  // 'second' and the choice 'third', the second row is sent with null and the first with 'third'.
  // The choice has to come last, because the hook's pending state and variables follow its latest
  // call, and the select shows them meanwhile.
  function choose(managerId: string): void {
    if (!companyId) return;
    const choice = { trainerId: staffId, companyId };
    for (const { id } of others)
      assign.mutate({ ...choice, managerId: null, existingAssignmentId: id });
    assign.mutate({ ...choice, managerId, existingAssignmentId: existing?.id });
  }

  // The present supervisor may no longer be eligible, so withNamedPeople gets them besides the
  // candidates. Otherwise the value could lack an option.
  return (
    <InlineSelect
      aria-label={t('admin.membersPage.supervisorOf', { name: nameOf(staffId) })}
      className="w-full"
      value={assign.isPending ? (assign.variables.managerId ?? '') : current}
      disabled={assign.isPending}
      onChange={({ target }) => choose(target.value)}
      options={[
        { value: '', label: t('admin.membersPage.noSupervisor') },
        ...withNamedPeople(optionsOf(eligible), [current], nameOf).map(({ value, label }) => ({
          value,
          label: t('admin.membersPage.reportsTo', { name: label }),
        })),
      ]}
    />
  );
}

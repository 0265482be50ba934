import { useTranslation } from 'react-i18next';
import { openTab } from '@/stores/layout-store';
import { AdminPageShell } from '../components/admin-kit';
import { OverviewTile } from '../components/overview-tile';
import { useAllAssignments, useAllContracts } from '../hooks/use-company-contracts';
import { useCompanyId } from '../hooks/use-company-id';
import { useInvitations } from '../hooks/use-invitations';
import { useCompanyRoles } from '../hooks/use-members';
import { adminTab } from '../lib/admin-nav';
import {
  type AdminOverviewCounts,
  DEFAULT_EXPIRING_WITHIN_DAYS,
  deriveAdminOverview,
} from '../lib/admin-overview';
import { UNASSIGNED } from '../lib/contract-list';
import { joinedRead } from '../lib/joined-read';

/** What needs fixing in the company, each with the way to the list where it is fixed. */
export function AdminOverviewPage() {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const invitations = useInvitations(companyId);
  const contracts = useAllContracts(companyId);
  const assignments = useAllAssignments(companyId);
  const roles = useCompanyRoles(companyId);
  const counts = deriveAdminOverview({
    invitations: invitations.data ?? [],
    contracts: contracts.data ?? [],
    assignments: assignments.data ?? [],
    roles: roles.data ?? [],
    now: new Date(),
  });

  // Each tile waits for its own reads, so that a slow server doesn't hold up the mirror's counts.
  const tile = (name: keyof AdminOverviewCounts, reads: Parameters<typeof joinedRead>[0]) => {
    const { data, error, refetch } = joinedRead(
      reads,
      reads.every((read) => read.data) ? counts[name] : undefined,
    );
    return {
      label: t(`admin.overview.${name}.label`),
      hint: t(`admin.overview.${name}.hint`, { days: DEFAULT_EXPIRING_WITHIN_DAYS }),
      count: data,
      unavailable: error !== null,
      onRetry: refetch,
    };
  };

  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-overview')}
      subtitle={t('admin.overview.subtitle')}
      icon="dashboard"
    >
      <div className="grid grid-cols-[repeat(auto-fill,minmax(240px,1fr))] gap-3 pt-6">
        <OverviewTile
          {...tile('openInvitations', [invitations])}
          icon="megaphone"
          tone="info"
          onOpen={() => openTab(adminTab('admin-invitations', { status: 'pending' }))}
        />
        <OverviewTile
          {...tile('expiringContracts', [contracts])}
          icon="hourglass"
          tone="attention"
          onOpen={() => openTab(adminTab('admin-contracts', { status: 'expiring' }))}
        />
        <OverviewTile
          {...tile('clientsWithoutTrainer', [contracts, assignments])}
          icon="alert-triangle"
          tone="critical"
          onOpen={() => openTab(adminTab('admin-contracts', { trainer: UNASSIGNED }))}
        />
        <OverviewTile
          {...tile('trainersWithoutClients', [contracts, assignments, roles])}
          icon="user-minus"
          tone="info"
          onOpen={() => openTab(adminTab('admin-members', { role: 'trainer' }))}
        />
      </div>
    </AdminPageShell>
  );
}

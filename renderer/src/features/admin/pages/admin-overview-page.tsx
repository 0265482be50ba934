/*
 * Shows four counts as tiles, each of which opens the list behind its number. Two reads feed them:
 * the invitations, counted here against the current time, and the coaching query, whose data
 * already holds the other three counts. `tile` joins a count with its texts and with the error and
 * retry of the read it came from, so a count's name also has to be a key under `admin.overview`.
 */
import { countOpenInvitations, DEFAULT_EXPIRING_WITHIN_DAYS } from '@shared/people/admin-overview';
import { useTranslation } from 'react-i18next';
import { useCompanyId } from '@/hooks/use-company-id';
import { adminTab } from '@/lib/admin-nav';
import { useQuery } from '@/lib/query/view-query';
import { openTab } from '@/stores/layout-store';
import { AdminPageShell } from '../components/admin-kit';
import { OverviewTile } from '../components/overview-tile';
import { useInvitations } from '../hooks/use-invitations';
import { adminOverviewQuery } from '../lib/admin-overview-query';
import { UNASSIGNED } from '../lib/contract-list';

/** What needs fixing in the company, each with the way to the list where it is fixed. */
export function AdminOverviewPage() {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const invitations = useInvitations(companyId);
  const coaching = useQuery(adminOverviewQuery(companyId));
  // While a read has no data, its counts are undefined: spreading undefined adds nothing, and `&&`
  // passes the missing list on. An empty list is truthy, so it's still counted.
  const counts = {
    ...coaching.data,
    openInvitations: invitations.data && countOpenInvitations(invitations.data, new Date()),
  };

  // Each tile waits for its own query, so that a slow server doesn't hold up the mirror's counts.
  function tile(name: keyof typeof counts) {
    // Three tiles share the coaching query: its error marks all three unavailable, and a retry on
    // one of them refetches for the others too.
    const { error, refetch } = name === 'openInvitations' ? invitations : coaching;
    return {
      label: t(`admin.overview.${name}.label`),
      hint: t(`admin.overview.${name}.hint`, { days: DEFAULT_EXPIRING_WITHIN_DAYS }),
      count: counts[name],
      unavailable: error !== null,
      onRetry: () => void refetch(),
    };
  }

  // The contract list falls back to `all` for a status it doesn't know, so a misspelt `expiring`
  // here would open it unfiltered.
  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-overview')}
      subtitle={t('admin.overview.subtitle')}
      icon="dashboard"
    >
      <div className="grid grid-cols-[repeat(auto-fill,minmax(240px,1fr))] gap-3 pt-6">
        <OverviewTile
          {...tile('openInvitations')}
          icon="megaphone"
          tone="info"
          onOpen={() => openTab(adminTab('admin-invitations', { status: 'pending' }))}
        />
        <OverviewTile
          {...tile('expiringContracts')}
          icon="hourglass"
          tone="attention"
          onOpen={() => openTab(adminTab('admin-contracts', { status: 'expiring' }))}
        />
        <OverviewTile
          {...tile('clientsWithoutTrainer')}
          icon="alert-triangle"
          tone="critical"
          onOpen={() => openTab(adminTab('admin-contracts', { trainer: UNASSIGNED }))}
        />
        <OverviewTile
          {...tile('trainersWithoutClients')}
          icon="user-minus"
          tone="info"
          onOpen={() => openTab(adminTab('admin-members', { role: 'trainer' }))}
        />
      </div>
    </AdminPageShell>
  );
}

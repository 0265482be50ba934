/*
 * Chooses what stands in place of an empty client list. The checks run from the most specific to
 * the most general, and the first that applies wins: the invitation for a company without clients,
 * a failed read, a read still under way, clients hidden by the "only mine" setting, a search
 * without a match, and finally no clients at all. Each state that the user can change offers a
 * button for it, except the fruitless search, which only repeats the term.
 */
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { ClientRosterView } from '@/hooks/use-clients';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { useSettingsStore } from '@/stores/settings-store';
import { shouldShowInviteFirstClientHero } from '../../lib/roster';

interface NoClientsProps {
  roster: ClientRosterView;
  search: string;
  onPrepare: () => void;
}

/** Why the list is empty. */
export function NoClients({ roster, search, onPrepare }: NoClientsProps) {
  const { t } = useTranslation();
  const { isLoading, error, role, companyTotal: clientCount } = roster;
  const canInvite = isManagementRole(role);
  // Runs before the branches for error and loading, so both states are handed to the helper along
  // with the count, which alone could not tell "none" from "not known yet".
  if (
    shouldShowInviteFirstClientHero({ canInvite, isLoading, hasError: error !== null, clientCount })
  ) {
    const invite = () =>
      openTab(screenTab('admin-invitations', 'admin.sidebar.items.admin-invitations'));
    return (
      <EmptyState
        icon="user-plus"
        title={t('clients.list.heroTitle')}
        description={t('clients.list.heroHint')}
        action={<Button onClick={invite}>{t('clients.list.invite')}</Button>}
      />
    );
  }
  // An error is shown even if `isLoading` is set as well; the retry button is disabled while a
  // fetch is running.
  if (error)
    return (
      <ErrorState
        error={error}
        onRetry={() => void roster.refetch()}
        retryDisabled={roster.isFetching}
      />
    );
  if (isLoading) return <LoadingState />;
  // Whoever matches while nobody is listed is a colleague's.
  if (roster.total === 0 && roster.matchingTotal > 0) {
    // Reads the store at the time of the click through getState, so this component does not
    // subscribe to the settings.
    const showAll = () =>
      useSettingsStore.getState().updateSettings({ clientListShowOnlyMine: false });
    return (
      <EmptyState
        title={t('clients.list.notMine')}
        description={t('clients.list.notMineHint', { count: roster.matchingTotal })}
        action={<Button onClick={showAll}>{t('clients.list.showOthers')}</Button>}
      />
    );
  }
  // An empty search is falsy and leads to the offer to prepare a client.
  return search ? (
    <EmptyState
      title={t('clients.list.notFound')}
      description={t('clients.list.notFoundHint', { search })}
    />
  ) : (
    <EmptyState
      title={t('clients.list.none')}
      description={t('clients.list.noneHint')}
      action={<Button onClick={onPrepare}>{t('clients.preparation.title')}</Button>}
    />
  );
}

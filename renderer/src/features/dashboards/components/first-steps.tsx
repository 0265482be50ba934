/*
 * Shows an empty state with two ways on, each button opening a screen as a tab through the layout
 * store.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { EmptyState } from '@/components/ui/empty-state';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/** For a dashboard that has no client to tell about. */
export function FirstSteps() {
  // No key prefix is set, since the texts come from `clients`, `shell` and `analytics` alike. The
  // `nav.*` keys are handed to `screenTab` untranslated.
  const { t } = useTranslation();
  return (
    <EmptyState
      icon="user-plus"
      className="py-12"
      title={t('clients.list.none')}
      description={t('analytics.trainerDashboard.beginning')}
      action={
        <div className="flex gap-2">
          <Button onClick={() => openTab(screenTab('client-list', 'nav.clients'))}>
            {t('shell.emptyEditor.openClients')}
          </Button>
          <Button variant="secondary" onClick={() => openTab(screenTab('help', 'nav.help'))}>
            {t('analytics.trainerDashboard.openTour')}
          </Button>
        </div>
      }
    />
  );
}

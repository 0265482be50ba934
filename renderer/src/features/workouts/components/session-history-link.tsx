import { clientNameOf } from '@shared/people/display-name';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { ClientPicker } from '@/components/library/client-picker';
import { Dialog } from '@/components/ui';
import type { ClientListItem } from '@/hooks/use-clients';
import { DOMAIN_ICONS } from '@/lib/domain-icons';
import { clientTab } from '@/lib/tabs/tab-requests';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { openTab } from '@/stores/layout-store';

function openSessionHistory(client: ClientListItem): void {
  openTab(clientTab(client.id, clientNameOf(client)));
  useClientDetailUiStore.getState().requestPanelFocus(client.id, 'workoutSessions');
}

/** Sessions are kept in each client's workspace, so this first asks whose to show. */
export function SessionHistoryLink() {
  const { t } = useTranslation();
  const [isAsking, setAsking] = useState(false);
  return (
    <>
      <SidebarNavItem icon={DOMAIN_ICONS.session_history} onClick={() => setAsking(true)}>
        {t('workouts.sidebar.sessionHistory')}
      </SidebarNavItem>
      {isAsking && (
        <Dialog open title={t('workouts.sidebar.whoseHistory')} onClose={() => setAsking(false)}>
          <ClientPicker
            autoFocus
            value={null}
            onChange={(_id, client) => {
              setAsking(false);
              if (client) openSessionHistory(client);
            }}
          />
        </Dialog>
      )}
    </>
  );
}

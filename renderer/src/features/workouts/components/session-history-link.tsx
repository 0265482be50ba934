/*
 * Puts an entry in the sidebar that asks for a client in a dialog and then opens that client's tab
 * at the workout sessions. The choice is not kept: the picker starts empty each time, because the
 * dialog is mounted only while it asks.
 */
import { clientNameOf } from '@shared/people/display-name';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { ClientPicker } from '@/components/library/client-picker';
import { Dialog } from '@/components/ui';
import type { ClientListItem } from '@/hooks/use-clients';
import { DOMAIN_ICONS } from '@/lib/domain-icons';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';

/**
 * The second argument asks the tab for its sessions panel.
 */
const openSessionHistory = (client: ClientListItem) =>
  openTab(clientTab(client.id, clientNameOf(client)), { panel: 'workoutSessions' });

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
              // Closes the dialog in either case. If the picker reports no client, no tab is
              // opened.
              setAsking(false);
              if (client) openSessionHistory(client);
            }}
          />
        </Dialog>
      )}
    </>
  );
}

import { activeTabOf } from '@/lib/tabs/tab-layout';
import { useLayoutStore } from '@/stores/layout-store';
import { ClientList } from './client-list';

/** The clients beside the tab of one of them. */
export function ClientListSidebar() {
  const clientId = useLayoutStore((layout) => activeTabOf(layout)?.params.clientId);
  return <ClientList currentId={clientId} />;
}

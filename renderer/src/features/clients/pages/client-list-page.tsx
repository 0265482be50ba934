/*
 * Frames the client list as a page, titled with the navigation's own word for it.
 */
import { useTranslation } from 'react-i18next';
import { ListPage } from '@/components/layout/list-page';
import { ClientList } from '../components/list/client-list';

export function ClientListPage() {
  const { t } = useTranslation();
  return (
    <ListPage title={t('nav.clients')}>
      <ClientList />
    </ListPage>
  );
}

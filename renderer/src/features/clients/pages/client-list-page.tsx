import { useTranslation } from 'react-i18next';
import { PageHeader } from '@/components/ui/page-header';
import { ClientList } from '../components/list/client-list';

export function ClientListPage() {
  const { t } = useTranslation();
  return (
    <div className="flex h-full flex-col">
      <PageHeader title={t('nav.clients')} variant="compact" className="px-6" />
      <div className="flex min-h-0 max-w-160 flex-1 flex-col px-2">
        <ClientList />
      </div>
    </div>
  );
}

import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { ClientWorkspace } from './client-workspace';

/** The client whom the user is working with. */
export function ClientsPage({ clientId }: { clientId: string | undefined }) {
  const { t } = useTranslation();
  return (
    <main className="flex min-w-0 flex-1 flex-col bg-surface-1">
      {clientId ? (
        // A client's drafts and dialogs go with the client.
        <ClientWorkspace key={clientId} clientId={clientId} />
      ) : (
        <div className="grid h-full place-items-center">
          <EmptyState
            icon="user"
            title={t('clients.choose')}
            description={t('clients.chooseHint')}
          />
        </div>
      )}
    </main>
  );
}

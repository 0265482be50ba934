import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { saveAllWindowEditors } from '@/lib/editor-saves';
import { ClientList } from './client-list';
import { ClientWorkspace } from './client-workspace';

/** Everybody whom the user coaches, and the one they are working with. */
export function ClientsPage() {
  const { t } = useTranslation();
  const [clientId, setClientId] = useState<string>();
  /** What is still being written about one client is saved before another takes its place. */
  const select = useCallback(async (id: string) => {
    if (await saveAllWindowEditors()) setClientId(id);
  }, []);
  return (
    <>
      <ClientList selectedId={clientId} onSelect={select} />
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
    </>
  );
}

import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { EmptyState } from '@/components/ui/empty-state';
import type { PageProps } from '@/features/contribution';
import { PANEL_COMPONENTS } from '@/features/registry';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useEntityDetail } from '@/hooks/use-entity';
import { displayNameOf } from '@/stores/lookup-store';
import { ClientHeader } from '../components/client-header';

/** The workspace of one client. */
export function ClientDetailPage({ params: { clientId = '' } }: PageProps) {
  const { t } = useTranslation();
  const client = useEntityDetail('profiles', clientId);
  useEditorTabTitle(client.data && displayNameOf(client.data));
  return (
    <ReadView read={client}>
      {(profile) =>
        profile ? (
          <>
            <ClientHeader client={profile} />
            {Object.entries(PANEL_COMPONENTS).map(([id, Panel]) => (
              <div key={id} data-client-panel={id}>
                <Panel clientId={clientId} />
              </div>
            ))}
          </>
        ) : (
          <EmptyState icon="user-minus" title={t('clients.gone')} className="pt-24" />
        )
      }
    </ReadView>
  );
}

/*
 * Loads one client's profile and shows the header and the notes for it. ReadView deals with the
 * state of the read.
 */
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { EmptyState } from '@/components/ui/empty-state';
import { useEntityDetail } from '@/hooks/use-entity';
import { ClientHeader } from './client-header';
import { ClientNotesPanel } from './client-notes-panel';

export function ClientWorkspace({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  // The read can succeed without a profile; the page then says that the client is gone.
  const client = useEntityDetail('profiles', clientId);
  return (
    <ReadView read={client}>
      {(profile) =>
        profile ? (
          <>
            <ClientHeader client={profile} />
            <ClientNotesPanel clientId={clientId} />
          </>
        ) : (
          <EmptyState icon="user-minus" title={t('clients.gone')} className="pt-24" />
        )
      }
    </ReadView>
  );
}

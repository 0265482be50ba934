/*
 * Shows one client's workspace, or a notice when the client is gone. The profile comes from the
 * detail read, with the lookup store filling in until that read answers, and the same value feeds
 * the tab title, the lost drafts and the view.
 */
import { displayNameOf } from '@shared/people/display-name';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { EmptyState } from '@/components/ui/empty-state';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useEntityDetail } from '@/hooks/use-entity';
import { useLookupStore } from '@/stores/lookup-store';
import { useLostDrafts } from '../components/workspace/client-access';
import { ClientWorkspace } from '../components/workspace/client-workspace';

/** The workspace of one client. */
export function ClientDetailPage({ params: { clientId = '' } }: PageProps) {
  const { t } = useTranslation();
  const read = useEntityDetail('profiles', clientId);
  // With the profile already at hand, the panels start loading at once and outlive a dropped query.
  const known = useLookupStore(({ profiles }) => profiles.get(clientId));
  // Undefined means no answer yet, null means gone. Using `??` here would bring a removed client
  // back from the lookup store, and neither the notice nor the lost drafts would follow.
  const client = read.data === undefined ? known : read.data;
  useEditorTabTitle(client && displayNameOf(client));
  useLostDrafts(clientId, client === null);
  return (
    <ReadView read={{ ...read, data: client }}>
      {(profile) =>
        profile ? (
          <ClientWorkspace key={clientId} client={profile} />
        ) : (
          <EmptyState icon="user-minus" title={t('clients.gone')} className="pt-24" />
        )
      }
    </ReadView>
  );
}

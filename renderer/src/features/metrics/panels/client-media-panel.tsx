/*
 * Settles whether the client's photos are shared before it looks at the photos themselves, and
 * draws the gallery last. Each early return rules out one state, so their order keeps an unknown
 * or refused grant from reading as an empty album. The client's time zone reaches the gallery
 * through context rather than as a prop.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PanelProps } from '@/features/contribution';
import { ClientZoneContext, useClientDay } from '@/hooks/use-client-day';
import { PhotoGallery } from '../components/photos/photo-gallery';
import { useClientPhotos } from '../hooks/use-client-photos';

/** The body photos that a client took. "None yet" is said only where the grant is known. */
export function ClientMediaPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { timezone } = useClientDay(clientId);
  const { scope, verdict, isAsking, askAgain, photos } = useClientPhotos(clientId);
  if (isAsking) return <LoadingState message={t('clients.media.unknown')} />;
  if (verdict === 'unknown') {
    return <ErrorState message={t('clients.media.unknown')} onRetry={() => void askAgain()} />;
  }
  if (verdict === 'notShared')
    return (
      <EmptyState
        icon="lock"
        title={t('clients.media.notShared')}
        description={t('clients.media.notSharedHint')}
      />
    );
  if (photos.isError) {
    return (
      <ErrorState
        title={t('clients.media.loadError')}
        error={photos.error}
        retryDisabled={photos.isFetching}
        onRetry={() => void photos.refetch()}
      />
    );
  }
  // Neither failed nor delivered yet. Has to come before the length check, which would throw on
  // undefined.
  if (!photos.data) return <LoadingState />;
  if (photos.data.length === 0)
    return <EmptyState icon="camera" title={t('clients.media.empty')} />;
  // `key={scope}` remounts the gallery when the scope changes, so state held inside it can't carry
  // over.
  return (
    <ClientZoneContext value={timezone}>
      <PhotoGallery key={scope} photos={photos.data} scope={scope} />
    </ClientZoneContext>
  );
}

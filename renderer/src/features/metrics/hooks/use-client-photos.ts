import { releaseAll } from '@shared/core/release';
import { useEffect } from 'react';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { photoVerdict } from '../lib/health-consent-state';
import { useHealthConsent } from './use-health-consent';

/** A client's body photos, listed only while the client is known to share them. */
export function useClientPhotos(clientId: string) {
  const cache = useQueryClient();
  const scope = `${useActorScope()} ${clientId}`;
  const { state, isLoading: isAsking, refetch: askAgain } = useHealthConsent(clientId);
  const verdict = photoVerdict(state);
  const photos = useIpcQuery(
    queryKeys.clientMedia.list(scope),
    () => ipc.clientMedia.listPhotos(clientId),
    { enabled: verdict === 'shared', gcTime: 0, meta: { background: true } },
  );

  useEffect(() => {
    const relist = () => void refreshReads(cache, [queryKeys.clientMedia.list(scope)]);
    return releaseAll([
      ipc.sync.onChanges('body_photos', relist),
      // Announcements may have been lost while the connection was down.
      ipc.chat.onRealtimeConnected(relist),
      // Also while the tab is hidden, so that it never comes back showing withdrawn photos.
      ipc.sync.onChanges('health_data_consent', () => void askAgain()),
    ]);
  }, [cache, scope, askAgain]);

  useEffect(() => {
    if (verdict !== 'shared')
      void cache.resetQueries({ queryKey: queryKeys.clientMedia.all(scope) });
  }, [cache, scope, verdict]);

  return { scope, verdict, isAsking, askAgain, photos };
}

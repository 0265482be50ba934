import { useState } from 'react';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { i18n } from '@/i18n';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { queryOptions, useQueryClient } from '@/lib/query/view-query';
import { useUserId } from './use-chat-names';

const NAME_LIMIT_MS = 2000;

/** An attachment's metadata, which only the server has. */
export function useAttachmentFile(mediaId: string | null) {
  const cache = useQueryClient();
  const userId = useUserId();
  const metadataQuery = queryOptions({
    queryKey: queryKeys.chat.mediaMetadata(userId, mediaId),
    queryFn: ipcQueryFn(() => ipc.chat.getMediaMetadata(mediaId ?? '')),
    enabled: Boolean(userId && mediaId),
    staleTime: 60_000,
    meta: { background: true },
  });
  const readMetadata = async () => (mediaId ? cache.ensureQueryData(metadataQuery) : undefined);
  /** For the original name, which the dialog for saving only proposes. */
  const readForName = () =>
    Promise.race([
      readMetadata().catch(() => undefined),
      new Promise<undefined>((resolve) => setTimeout(resolve, NAME_LIMIT_MS)),
    ]);
  return { metadataQuery, readMetadata, readForName };
}

/** A save that waits for the server says so. Its failure is shown even if the message is gone. */
export function useSaving(save: () => Promise<void>) {
  const [isSaving, setSaving] = useState(false);
  function start(): void {
    setSaving(true);
    void save()
      .catch(showErrorToast)
      .finally(() => setSaving(false));
  }
  return { isSaving, start };
}

export async function saveAttachment(src: string, fileName: string): Promise<void> {
  unwrap(await ipc.chat.downloadMedia(src, fileName, i18n.t('chat.media.saveDialogTitle')));
}

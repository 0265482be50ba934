/*
 * Shows a document attachment as a card that opens the file when clicked and saves it through a
 * second button. The file comes from the media cache, while its name and type come from metadata
 * that is read separately. The describe function joins that metadata with the message's own media
 * type and content, so the card has something to show before the metadata arrives or when it can't
 * be read.
 */
import { CHAT_MEDIA_ICON } from '@shared/chat/media';
import type { ChatMediaMetadata } from '@shared/chat/records';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Spinner } from '@/components/ui/spinner';
import { UIcon } from '@/components/ui/uicon';
import { useCachedMedia } from '@/hooks/use-cached-media';
import type { MessageItem } from '@/lib/chat/view-models';
import { cn } from '@/lib/cn';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { openExternal } from '@/lib/open-external';
import { useQuery } from '@/lib/query/view-query';
import { saveAttachment, useAttachmentFile, useSaving } from '../../hooks/use-attachment-file';
import { describeDocument } from '../../lib/media-labels';

interface ChatMediaDocumentProps {
  src: string;
  message: MessageItem;
  isOwn: boolean;
}

export function ChatMediaDocument({
  src,
  message: { mediaId, mediaType, content },
  isOwn,
}: ChatMediaDocumentProps) {
  const { t } = useTranslation();
  const { cachedUrl, isLoading, error, link } = useCachedMedia(src, { category: 'chat' });
  const { metadataQuery, readMetadata, readForName } = useAttachmentFile(mediaId);
  const describe = (metadata?: ChatMediaMetadata) => describeDocument(metadata, mediaType, content);
  const { name, typeLabel } = describe(useQuery(metadataQuery).data);

  // A link takes precedence and is opened externally. A load error is thrown, so that the click
  // handler's catch shows it as a toast. While the file is still loading, none of the three cases
  // applies and the click does nothing. The metadata is awaited before opening because the MIME
  // type is passed along with the cached address.
  async function open(): Promise<void> {
    if (link) return openExternal(link);
    if (error) throw new Error(error);
    if (cachedUrl)
      unwrap(await ipc.chat.openCachedMedia(cachedUrl, describe(await readMetadata()).mimeType));
  }
  // Saving starts from src and not from the cached copy, so it doesn't depend on cachedUrl.
  const saving = useSaving(async () => saveAttachment(src, describe(await readForName()).fileName));

  return (
    <div
      className={cn(
        'flex h-14 w-75 max-w-full items-center rounded-card pr-3',
        isOwn ? 'bg-accent-surface' : 'bg-surface-2',
      )}
    >
      <button
        type="button"
        title={name}
        onClick={() => open().catch(showErrorToast)}
        className="flex h-full min-w-0 flex-1 items-center gap-3 rounded-card px-3 text-left"
      >
        <UIcon name={CHAT_MEDIA_ICON.document} size={20} className="text-foreground-muted" />
        <span className="min-w-0">
          <span className="block truncate font-medium">{name}</span>
          {name !== typeLabel && (
            <span className="block text-2xs text-foreground-muted">{typeLabel}</span>
          )}
        </span>
      </button>
      {isLoading ? (
        <Spinner size="sm" />
      ) : (
        <GlyphButton
          icon="download"
          label={t('chat.actions.saveAs')}
          loading={saving.isSaving}
          onClick={saving.start}
        />
      )}
    </div>
  );
}

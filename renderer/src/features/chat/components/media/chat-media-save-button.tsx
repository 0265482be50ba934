import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { saveAttachment, useAttachmentFile, useSaving } from '../../hooks/use-attachment-file';

interface ChatMediaSaveButtonProps {
  src: string;
  mediaId: string | null;
  /** For when the server doesn't know the original name. */
  fileName: string;
}

/** Overlays a picture or a clip, whose box must be a `group/media`. */
export function ChatMediaSaveButton({ src, mediaId, fileName }: ChatMediaSaveButtonProps) {
  const { t } = useTranslation();
  const { readForName } = useAttachmentFile(mediaId);
  const { isSaving, start } = useSaving(async () =>
    saveAttachment(src, (await readForName())?.original_file_name || fileName),
  );
  return (
    <span className="absolute top-2 right-2 flex opacity-0 focus-within:opacity-100 group-hover/media:opacity-100">
      <GlyphButton
        icon="download"
        variant="secondary"
        label={t('chat.actions.saveAs')}
        loading={isSaving}
        onClick={start}
      />
    </span>
  );
}

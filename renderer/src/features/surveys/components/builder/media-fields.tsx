/*
 * Shows the media of a content block and lets it be uploaded, replaced or removed, along with a
 * cover image where the block type supports one and a caption. Files go through the uploads
 * object, which is handed the block's id; removals and the caption go through onEdit as changes to
 * the block's content. What is shown is read from the block again on each render.
 */
import type { ContentBlockMetadata, Question } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import type { BlockUploads } from '../../hooks/use-block-uploads';
import {
  type BlockMediaType,
  getContentBlockMediaSource,
  getContentBlockPosterSource,
  supportsCoverImage,
  withContent,
  withoutContentBlockMedia,
  withoutContentBlockPoster,
} from '../../lib/content-block';
import type { QuestionEdit } from '../../lib/form-edits';
import { BlockImage } from '../answers/block-image';

interface MediaFieldsProps {
  block: Question;
  /**
   * Passed on to attachFile with the block's id. Only for 'image' is the source also drawn above
   * the buttons.
   */
  mediaType: BlockMediaType;
  /**
   * May be busy with another block than this one; its blockId tells which.
   */
  uploads: BlockUploads;
  onEdit: (edit: QuestionEdit) => void;
}

export function MediaFields({ block, mediaType, uploads, onEdit }: MediaFieldsProps) {
  const { t } = useTranslation();
  const content = block.metadata?.content;
  // Either may be missing. Without a source the button offers an upload instead of a replacement,
  // and the remove button is left out; without a cover only its remove button goes.
  const [source, cover] = [
    getContentBlockMediaSource(content),
    getContentBlockPosterSource(content),
  ];
  // A running upload disables the buttons whichever block it belongs to, but the spinner and the
  // error appear only at the block that started it. Without this check an error would show up
  // under another block.
  const isOwnUpload = uploads.blockId === block.id;
  // Hands on a function of the question instead of a finished one, so the change is made to the
  // content as it is when the edit is applied. Building it from the block of this render could put
  // back content that has been replaced since. The caption spreads now for the same reason,
  // keeping the file beside it.
  const edit = (change: (content: ContentBlockMetadata) => ContentBlockMetadata) =>
    onEdit((now) => withContent(now, change));
  return (
    <>
      {source && mediaType === 'image' && (
        <BlockImage source={source} alt={content?.fileName ?? ''} className="max-h-32 self-start" />
      )}
      <div className="flex items-center gap-2">
        <Button
          variant="secondary"
          size="sm"
          disabled={uploads.isUploading}
          loading={uploads.isUploading && isOwnUpload}
          onClick={() => uploads.attachFile(block.id, mediaType)}
        >
          {t(source ? 'surveys.builder.media.replace' : 'surveys.builder.media.upload')}
        </Button>
        <span className="flex-1 truncate text-foreground-muted" title={content?.fileName}>
          {content?.fileName}
        </span>
        {source && (
          <RemoveButton
            icon="trash"
            label={t('surveys.builder.media.remove')}
            onClick={() => edit(withoutContentBlockMedia)}
          />
        )}
      </div>
      {supportsCoverImage(block.type) && (
        <div className="flex items-center gap-2">
          <BlockImage
            source={cover}
            alt={t('surveys.builder.media.cover')}
            className="h-16 w-28 object-cover"
          />
          <Button
            variant="secondary"
            size="sm"
            disabled={uploads.isUploading}
            onClick={() => uploads.attachCover(block.id)}
          >
            {t('surveys.builder.media.chooseCover')}
          </Button>
          {cover && (
            <RemoveButton
              icon="trash"
              label={t('surveys.builder.media.removeCover')}
              onClick={() => edit(withoutContentBlockPoster)}
            />
          )}
        </div>
      )}
      {isOwnUpload && uploads.error && (
        <p role="alert" className="text-2xs text-danger-ink">
          {uploads.error}
        </p>
      )}
      <Input
        label={t('surveys.builder.media.caption')}
        value={content?.caption ?? ''}
        onChange={({ target: { value } }) => edit((now) => ({ ...now, caption: value }))}
      />
    </>
  );
}

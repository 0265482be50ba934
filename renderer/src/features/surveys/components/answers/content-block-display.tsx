/*
 * Shows the parts of a form that inform rather than ask: text, html, images, videos and PDF files.
 * Text and html return early because they carry their content themselves. The others share one
 * figure, which needs a media source and adds the caption below.
 */
import type { Question } from '@shared/surveys/form-schema';
import { renderMarkdown } from '@shared/text/markdown';
import { useTranslation } from 'react-i18next';
import { Markdown } from '@/components/markdown';
import { CachedVideo } from '@/components/media/cached-video';
import { getContentBlockMediaSource, getContentBlockPosterSource } from '../../lib/content-block';
import { BlockImage } from './block-image';
import { FileLine } from './file-line';

/** An element that collects no answer. */
export function ContentBlockDisplay({ block }: { block: Question }) {
  const { t } = useTranslation();
  const content = block.metadata?.content;
  if (block.type === 'content_text') return <Markdown text={content?.text} />;
  if (block.type === 'html') {
    // The test is on the rendered output, not on the source: html that renders to blank space
    // alone shows nothing, not even its title.
    if (!renderMarkdown(block.html).trim()) return null;
    return (
      <div className="flex flex-col gap-1">
        {block.title && <p className="font-medium">{block.title}</p>}
        <Markdown text={block.html} />
      </div>
    );
  }

  const source = getContentBlockMediaSource(content);
  // Only types that need a file get this far, so a missing source is told to the reader instead of
  // leaving an empty figure.
  if (!source) return <p className="text-foreground-subtle italic">{t('surveys.form.noMedia')}</p>;
  return (
    <figure className="flex flex-col items-start gap-1 *:max-w-full">
      {block.type === 'content_image' && (
        <BlockImage
          source={source}
          alt={content?.caption || block.title || ''}
          className="max-h-64"
        />
      )}
      {block.type === 'content_video' && (
        <CachedVideo
          src={source}
          posterSrc={getContentBlockPosterSource(content)}
          controls
          className="w-112 rounded-control"
        />
      )}
      {block.type === 'content_pdf' && (
        <FileLine url={source} name={content?.fileName || block.title} mimeType="application/pdf" />
      )}
      {content?.caption && (
        <figcaption className="text-2xs text-foreground-muted">{content.caption}</figcaption>
      )}
    </figure>
  );
}

/*
 * Shows a lesson's Markdown with its images taken from the media cache. The text becomes HTML in a
 * detached document, where each image is swapped for an empty span. The resulting nodes are moved
 * into the page through a ref, and React fills the spans through portals.
 */
import { renderMarkdown } from '@shared/text/markdown';
import { useCallback, useMemo } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useCachedImage } from '@/hooks/use-cached-image';
import { cn } from '@/lib/cn';

/**
 * The rendered HTML comes without classes of its own, so its elements are styled from the
 * container by descendant selectors.
 */
const TYPOGRAPHY = cn(
  'wrap-anywhere space-y-3 text-sm',
  '[&_a]:text-accent-ink [&_a]:underline',
  '[&_:is(ul,ol)]:pl-6 [&_ol]:list-decimal [&_ul]:list-disc',
  '[&_blockquote]:border-edge [&_blockquote]:border-l-2 [&_blockquote]:pl-3 [&_blockquote]:italic',
  '[&_:is(code,pre)]:rounded-inner [&_:is(code,pre)]:bg-surface-2 [&_code]:px-1 [&_pre]:overflow-x-auto [&_pre]:p-2',
  '[&_:is(h1,h2,h3,h4,h5,h6)]:font-semibold [&_h1]:text-lg [&_h2]:text-base',
  '[&_table]:w-full [&_th]:border-hairline [&_th]:border-b [&_th]:text-left',
);

/** Pages may not load web images: each leaves a slot, to be filled from the media cache. */
function renderLesson(markdown: string) {
  // A parsed document is inert, so nothing is fetched meanwhile.
  const inert = new DOMParser().parseFromString(
    `<div>${renderMarkdown(markdown)}</div>`,
    'text/html',
  );
  // The collection is live and shrinks with each replaced image, so it is copied first; otherwise
  // every second one would be skipped.
  const images = [...inert.images].map((image, index) => {
    const slot = inert.createElement('span');
    image.replaceWith(slot);
    return {
      key: String(index),
      slot,
      source: image.getAttribute('src'),
      alt: image.alt,
      title: image.title,
    };
  });
  // Copied as well, because the live child list empties when the nodes move to the page.
  return { nodes: [...(inert.body.firstChild?.childNodes ?? [])], images };
}

export function LessonMarkdown({ markdown, className }: { markdown: string; className?: string }) {
  const { t } = useTranslation();
  // The portals point at spans among these very nodes, so nodes and images must come from the same
  // run and stay the same until the markdown changes.
  const { nodes, images } = useMemo(() => renderLesson(markdown), [markdown]);
  // A ref function with a new identity is called again, which would replace the children on each
  // render. On unmount it gets null and does nothing.
  const show = useCallback(
    (block: HTMLElement | null) => block?.replaceChildren(...nodes),
    [nodes],
  );
  if (!markdown.trim())
    return (
      <p className={cn('text-2xs text-foreground-muted italic', className)}>
        {t('kb.markdown.empty')}
      </p>
    );
  return (
    <>
      <div ref={show} className={cn(TYPOGRAPHY, className)} />
      {images.map(({ key, slot, ...image }) => createPortal(<LessonImage {...image} />, slot, key))}
    </>
  );
}

function LessonImage({
  source,
  alt,
  title,
}: {
  source: string | null;
  alt: string;
  title: string;
}) {
  const { src, onError } = useCachedImage(source, 'team');
  // Without a cached copy the alternative text stands in for the image.
  if (!src) return alt;
  return (
    <img
      src={src}
      alt={alt}
      title={title || undefined}
      onError={onError}
      className="max-w-full rounded-control"
    />
  );
}

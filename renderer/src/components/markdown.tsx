/*
 * Turns Markdown into HTML and places it in a styled div. The string is inserted as it comes, so
 * renderMarkdown alone decides what may appear in it.
 */
import { renderMarkdown } from '@shared/text/markdown';
import { useMemo } from 'react';
import { cn } from '@/lib/cn';

/**
 * Descendant selectors, because the tags arrive inside a string and can't be given classes here.
 */
const PROSE = cn(
  'wrap-anywhere space-y-2 [&_:is(h1,h2,h3,h4,strong)]:font-semibold [&_:is(h1,h2)]:text-sm',
  '[&_:is(ul,ol)]:pl-5 [&_ol]:list-decimal [&_ul]:list-disc [&_a]:underline [&_img]:max-w-full',
  '[&_blockquote]:border-hairline [&_blockquote]:border-l-2 [&_blockquote]:pl-3 [&_hr]:border-hairline',
  '[&_code]:font-mono [&_pre]:overflow-x-auto [&_:is(td,th)]:pr-4 [&_th]:text-left',
);

/** Formatted text, whoever wrote it. */
export function Markdown({ text }: { text: string | undefined }) {
  // The same text keeps the same object and isn't parsed again.
  const markup = useMemo(() => ({ __html: renderMarkdown(text) }), [text]);
  // biome-ignore lint/security/noDangerouslySetInnerHtml: renderMarkdown drops raw HTML and unsafe links
  return <div className={PROSE} dangerouslySetInnerHTML={markup} />;
}

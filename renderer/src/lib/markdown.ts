import { Marked } from 'marked';

const LINK_TARGET = /^(https?|mailto):/i;
const IMAGE_SOURCE = /^https?:/i;

const escapeMarkup = (text: string) =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;');

const titled = (title: string | null | undefined) =>
  title ? ` title="${escapeMarkup(title)}"` : '';

/** Its rules are its own: other uses of Markdown neither see nor change them. */
const renderer = new Marked({
  gfm: true,
  breaks: true,
  async: false,
  renderer: {
    html: () => '',
    // After certain raw tags the library passes text through as it came, also an unfinished tag.
    text(token) {
      const isRaw = 'escaped' in token && token.escaped;
      return isRaw ? token.text.replaceAll('<', '&lt;').replaceAll('>', '&gt;') : false;
    },
    link({ href, title, tokens }) {
      const text = this.parser.parseInline(tokens);
      if (!LINK_TARGET.test(href)) return text;
      return `<a href="${escapeMarkup(href)}"${titled(title)} target="_blank" rel="noopener noreferrer">${text}</a>`;
    },
    image({ href, title, text }) {
      const alt = escapeMarkup(text);
      if (!IMAGE_SOURCE.test(href)) return alt;
      return `<img src="${escapeMarkup(href)}" alt="${alt}"${titled(title)}>`;
    },
  },
});

/** Markdown as markup that is safe in a page, whoever wrote it. */
export function renderMarkdown(markdown: string | null | undefined): string {
  if (!markdown) return '';
  try {
    return renderer.parse(markdown, { async: false });
  } catch {
    // Some thousand quotes or lists within each other are more than the library can follow.
    return `<p>${escapeMarkup(markdown)}</p>`;
  }
}

import { Marked, type MarkedToken, type Token } from 'marked';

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

/**
 * A dense text of 60,000 characters takes a quarter of this, while a short one can be written so
 * that the library fills the memory or reads on for minutes.
 */
const MAX_WORK = 2_000_000;
const WORK_OF_ELEMENT = 200;

let workLeft = 0;

function spend(work: number): false {
  workLeft -= work;
  if (workLeft < 0) throw new Error('This text is more than its length lets expect');
  return false;
}

/** Its rules are its own: other uses of Markdown neither see nor change them. */
const dialect = new Marked({
  gfm: true,
  breaks: true,
  async: false,
  // Each only counts, and leaves the work to the library: `space` is its first attempt at a block,
  // `escape` at a piece of a line, for which it may look through all that follows.
  tokenizer: {
    space: () => spend(WORK_OF_ELEMENT),
    escape: (rest) => spend(rest.length),
    table(rest) {
      const [, head = '', , rows = ''] = this.rules.block.table.exec(rest) ?? [];
      // However short a row is, it gets as many cells as the head.
      return spend(WORK_OF_ELEMENT * head.split('|').length * rows.split('\n').length);
    },
  },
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

/** Its search for the end of a line starts again at each of these. */
const MANY_BLANKS = /( {100}) +/g;

function tokensOf(markdown: string, read: (text: string) => Token[]): Token[] | null {
  workLeft = MAX_WORK;
  try {
    return read(markdown.replace(MANY_BLANKS, '$1'));
  } catch {
    // Or it has more quotes or lists within each other than the library can follow.
    return null;
  }
}

/** Null for a text that is better shown as it was written. */
export const markdownTokens = (markdown: string): Token[] | null =>
  tokensOf(markdown, (text) => dialect.lexer(text));

/** The lexer's type also admits the tokens of extensions, of which we install none. */
export const builtIn = (tokens: readonly Token[] = []) => tokens as readonly MarkedToken[];

export function plainText(token: MarkedToken): string {
  if (token.type === 'html') return '';
  if (token.type === 'br') return '\n';
  if ('tokens' in token && token.tokens) return builtIn(token.tokens).map(plainText).join('');
  return 'text' in token ? token.text : '';
}

/** Without the marks within lines. Those before a line may be meant: "3. May", "- 2 kg". */
export function markdownWords(markdown: string): string {
  const tokens = tokensOf(markdown, (text) => dialect.Lexer.lexInline(text, dialect.defaults));
  return tokens ? builtIn(tokens).map(plainText).join('') : markdown;
}

/** Markdown as markup that is safe in a page, whoever wrote it. */
export function renderMarkdown(markdown: string | null | undefined): string {
  if (!markdown) return '';
  const tokens = markdownTokens(markdown);
  if (tokens) return dialect.parser(tokens);
  return `<p class="whitespace-break-spaces">${escapeMarkup(markdown)}</p>`;
}

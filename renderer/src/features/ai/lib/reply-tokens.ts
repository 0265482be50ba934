import { Lexer, type MarkedToken, type Token } from 'marked';

const MAX_LENGTH = 32_768;
/** The lexer recurses once for each marker. */
const DEEP_QUOTE = /^ {0,3}(?:> ?){32}/m;

/** The lexer's type also admits the tokens of extensions, of which we install none. */
export const builtIn = (tokens: readonly Token[] = []) => tokens as readonly MarkedToken[];

/** Null when the text is better shown as it is. */
export function replyTokens(text: string): readonly Token[] | null {
  if (text.length > MAX_LENGTH || DEEP_QUOTE.test(text)) return null;
  try {
    return Lexer.lex(text, { gfm: true, breaks: true });
  } catch {
    return null;
  }
}

export function plainText(token: MarkedToken): string {
  if (token.type === 'html') return '';
  if ('tokens' in token && token.tokens) return builtIn(token.tokens).map(plainText).join('');
  return 'text' in token ? token.text : '';
}

export interface MentionCandidate {
  readonly userId: string;
  readonly name: string;
}

export interface Segment {
  readonly text: string;
  readonly isMention: boolean;
}

const sameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

const LETTER = '[\\p{L}\\p{N}]';

/** Splits a text at its mentions, which are no part of a longer word. Where several names fit, the longest wins. */
export function renderWithMentions(content: string, names: readonly string[]): Segment[] {
  const known = names
    .filter(Boolean)
    .sort((a, b) => b.length - a.length)
    .map((name) => name.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&'));
  const mention = new RegExp(`(?<!${LETTER})(@(?:${known.join('|')}))(?!${LETTER})`, 'giu');
  const parts = known.length > 0 ? content.split(mention) : [content];
  return parts
    .map((text, index) => ({ text, isMention: index % 2 === 1 }))
    .filter(({ text }) => text);
}

export function deriveMentionedUserIds(
  content: string,
  candidates: readonly MentionCandidate[],
): string[] {
  const mentioned = renderWithMentions(
    content,
    candidates.map(({ name }) => name),
  )
    .filter(({ isMention }) => isMention)
    .flatMap(({ text }) => candidates.filter(({ name }) => sameName(name, text.slice(1))));
  return [...new Set(mentioned.map(({ userId }) => userId))];
}

/** The candidates for the "@…" that ends at the caret, and where that begins. */
export function suggestMentions(
  text: string,
  caret: number,
  candidates: readonly MentionCandidate[],
) {
  const query = /(?:^|\s)@([^@\n]*)$/.exec(text.slice(0, caret))?.[1];
  if (query === undefined) return null;
  const typed = ` ${query.toLowerCase()}`;
  const matches = candidates.filter(({ name }) => ` ${name.toLowerCase()}`.includes(typed));
  return matches.length > 0 ? { start: caret - query.length - 1, matches } : null;
}

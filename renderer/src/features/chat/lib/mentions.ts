export interface MentionCandidate {
  readonly userId: string;
  readonly name: string;
}

export interface Segment {
  readonly text: string;
  readonly isMention: boolean;
}

const sameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

/** Splits a text at its mentions. Where several names fit, the longest wins. */
export function renderWithMentions(content: string, names: readonly string[]): Segment[] {
  const longestFirst = names.filter(Boolean).sort((a, b) => b.length - a.length);
  const segments: Segment[] = [];
  let done = 0;
  for (let at = content.indexOf('@'); at >= 0; at = content.indexOf('@', Math.max(at + 1, done))) {
    const name = longestFirst.find((each) =>
      sameName(each, content.slice(at + 1, at + 1 + each.length)),
    );
    if (!name) continue;
    const end = at + 1 + name.length;
    segments.push(
      { text: content.slice(done, at), isMention: false },
      { text: content.slice(at, end), isMention: true },
    );
    done = end;
  }
  return [...segments, { text: content.slice(done), isMention: false }].filter(({ text }) => text);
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

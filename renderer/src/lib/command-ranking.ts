interface Rankable {
  readonly label: string;
  readonly category: string;
  readonly keywords?: readonly string[];
}

const WORD_BREAKS = ' -:';

/**
 * For two lower-case texts. Lower is better: gaps and hits inside words cost. -1 when the letters
 * aren't there in order.
 */
export function fuzzyScore(text: string, query: string): number {
  let score = 0;
  let last = -1;
  for (const letter of query) {
    const at = text.indexOf(letter, last + 1);
    if (at < 0) return -1;
    if (last < 0 || at !== last + 1) score += 1;
    if (at > 0 && !WORD_BREAKS.includes(text.charAt(at - 1))) score += 0.5;
    last = at;
  }
  return score;
}

const lowerCased = new WeakMap<Rankable, Required<Rankable>>();

/** Once for each command, not for each letter typed: there is one for every client. */
function inLowerCase(command: Rankable): Required<Rankable> {
  let texts = lowerCased.get(command);
  if (!texts) {
    texts = {
      label: command.label.toLowerCase(),
      category: command.category.toLowerCase(),
      keywords: command.keywords?.map((keyword) => keyword.toLowerCase()) ?? [],
    };
    lowerCased.set(command, texts);
  }
  return texts;
}

/** The rank for a trimmed, lower-case query, lowest first; null drops the command. */
function matchCommand(command: Rankable, query: string): number | null {
  const { label, category, keywords } = inLowerCase(command);
  if (label.includes(query)) return 0;
  if (category.includes(query) || keywords.some((keyword) => keyword.includes(query))) return 0.5;
  const labelScore = fuzzyScore(label, query);
  if (labelScore >= 0) return 1 + labelScore;
  for (const keyword of keywords) {
    const score = fuzzyScore(keyword, query);
    if (score >= 0) return 2 + score;
  }
  return null;
}

/** The matches, best first. Equal ranks keep their order. */
export function rankCommands<T extends Rankable>(commands: readonly T[], text: string): T[] {
  const query = text.trim().toLowerCase();
  const matches: { command: T; rank: number }[] = [];
  for (const command of commands) {
    const rank = matchCommand(command, query);
    if (rank !== null) matches.push({ command, rank });
  }
  return matches.sort((a, b) => a.rank - b.rank).map(({ command }) => command);
}

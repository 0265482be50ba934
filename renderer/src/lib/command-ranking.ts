interface Rankable {
  readonly label: string;
  readonly category: string;
  readonly keywords?: readonly string[];
}

const WORD_BREAKS = ' -:';

/** Lower is better: gaps and hits inside words cost. -1 when the letters aren't there in order. */
export function fuzzyScore(target: string, query: string): number {
  const text = target.toLowerCase();
  let score = 0;
  let last = -1;
  for (const letter of query.toLowerCase()) {
    const at = text.indexOf(letter, last + 1);
    if (at < 0) return -1;
    if (last < 0 || at !== last + 1) score += 1;
    if (at > 0 && !WORD_BREAKS.includes(text.charAt(at - 1))) score += 0.5;
    last = at;
  }
  return score;
}

/** The rank for a trimmed, lower-case query, lowest first; null drops the command. */
export function matchCommand(
  { label, category, keywords = [] }: Rankable,
  query: string,
): number | null {
  const contains = (text: string) => text.toLowerCase().includes(query);
  if (contains(label)) return 0;
  if (contains(category) || keywords.some(contains)) return 0.5;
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
  return commands
    .flatMap((command) => {
      const rank = matchCommand(command, query);
      return rank === null ? [] : { command, rank };
    })
    .sort((a, b) => a.rank - b.rank)
    .map(({ command }) => command);
}

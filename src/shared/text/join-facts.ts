/** "Mon · 18:05 · 45m": a line of short facts, without those that are missing. */
export const joinFacts = (...facts: readonly (string | null | false | undefined)[]): string =>
  facts.filter(Boolean).join(' · ');

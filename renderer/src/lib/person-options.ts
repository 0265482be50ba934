interface Option {
  readonly value: string;
  readonly label: string;
}

/**
 * Whoever a record names stays among the options after they have left. Else the field would look
 * empty, and nobody could find what they leave behind.
 */
export function withNamedPeople<Choice extends Option>(
  options: readonly Choice[],
  named: Iterable<string | null | undefined>,
  nameOf: (id: string) => string,
): readonly (Choice | Option)[] {
  const offered = new Set<string | null | undefined>(options.map(({ value }) => value));
  const missing = [...new Set(named)].filter((id) => id && !offered.has(id));
  return [...options, ...missing.flatMap((id) => (id ? { value: id, label: nameOf(id) } : []))];
}

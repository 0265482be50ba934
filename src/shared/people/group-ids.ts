type Id = string | null | undefined;

/** Groups pairs by their first id, in first-seen order, without repeats or incomplete pairs. */
export function groupIds(pairs: readonly (readonly [key: Id, value: Id])[]): Map<string, string[]> {
  const groups = new Map<string, Set<string>>();
  for (const [key, value] of pairs) {
    if (key && value) groups.set(key, (groups.get(key) ?? new Set<string>()).add(value));
  }
  return new Map([...groups].map(([key, values]) => [key, [...values]]));
}

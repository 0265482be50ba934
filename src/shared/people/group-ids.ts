type Id = string | null | undefined;

/** Groups pairs by their first id, in first-seen order, without repeats or incomplete pairs. */
export function groupIds(pairs: readonly (readonly [key: Id, value: Id])[]): Map<string, string[]> {
  const groups = new Map<string, string[]>();
  for (const [key, value] of pairs) {
    if (!key || !value) continue;
    const group = groups.get(key);
    if (group) group.push(value);
    else groups.set(key, [value]);
  }
  // Most of a large company's thousands of groups have one member, and a set for each is slow.
  for (const [key, values] of groups) if (values.length > 1) groups.set(key, [...new Set(values)]);
  return groups;
}

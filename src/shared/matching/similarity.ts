/** How many characters must be inserted, deleted or replaced to turn one text into the other. */
export function levenshteinDistance(a: string, b: string): number {
  // distances[j]: from the part of `a` read so far to the first j characters of `b`.
  const distances = Array.from({ length: b.length + 1 }, (_, j) => j);
  for (let i = 1; i <= a.length; i++) {
    let diagonal = i - 1;
    distances[0] = i;
    for (let j = 1; j <= b.length; j++) {
      const above = distances[j] ?? 0;
      const left = distances[j - 1] ?? 0;
      const replaced = diagonal + (a[i - 1] === b[j - 1] ? 0 : 1);
      distances[j] = Math.min(above + 1, left + 1, replaced);
      diagonal = above;
    }
  }
  return distances[b.length] ?? 0;
}

/** From 0, nothing in common or nothing to compare, to 1 for the same text in any case. */
export function similarity(a: string, b: string): number {
  if (!a || !b) return 0;
  const [left, right] = [a.toLowerCase().trim(), b.toLowerCase().trim()];
  if (left === right) return 1;
  return 1 - levenshteinDistance(left, right) / Math.max(left.length, right.length);
}

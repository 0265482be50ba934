/**
 * Keys that follow an item through a reordering, so that its mark animates from its own length.
 * Labels repeat (two clients of one name), so each also counts its occurrence.
 */
export function keyedByLabel<T extends { readonly label: string }>(items: readonly T[]) {
  const seen = new Map<string, number>();
  return items.map((item) => {
    const occurrence = seen.get(item.label) ?? 0;
    seen.set(item.label, occurrence + 1);
    return { ...item, key: `${occurrence}:${item.label}` };
  });
}

/**
 * Gives items a `key` where what identifies them may repeat, as with two clients of one name. The
 * keys follow their items through a reordering.
 */
export function keyedBy<Item extends object>(
  items: readonly Item[],
  identify: (item: Item) => string,
) {
  const seen = new Map<string, number>();
  return items.map((item) => {
    const id = identify(item);
    const occurrence = seen.get(id) ?? 0;
    seen.set(id, occurrence + 1);
    return { ...item, key: `${occurrence}:${id}` };
  });
}

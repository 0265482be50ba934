interface Identified {
  readonly id?: string | undefined;
}

/**
 * A list that was edited here while a colleague stored another version of it, with the changes of
 * both since `base`. `mergeItem` joins an item that is still in both; without it the edit here wins.
 */
export function mergeItems<Item extends Identified>(
  own: readonly Item[],
  base: readonly Item[],
  latest: readonly Item[],
  mergeItem: (own: Item, base: Item, latest: Item) => Item = (item) => item,
): readonly Item[] {
  if (own === base) return latest;
  const idsOf = (items: readonly Item[]) => items.map(({ id }) => id);
  // Items that were stored without an id get another one whenever they are read.
  if (base.length > 0 && !idsOf(latest).some((id) => idsOf(base).includes(id))) return own;

  const isOrderKept = idsOf(own).join() === idsOf(base).join();
  const ids = new Set(idsOf(isOrderKept ? [...latest, ...own] : [...own, ...latest]));
  return [...ids].flatMap((id) => {
    const find = (items: readonly Item[]) => items.find((item) => item.id === id);
    const [mine, before, theirs] = [find(own), find(base), find(latest)];
    if (!mine) return before ? [] : (theirs ?? []);
    if (JSON.stringify(mine) === JSON.stringify(before)) return theirs ?? [];
    return before && theirs ? mergeItem(mine, before, theirs) : mine;
  });
}

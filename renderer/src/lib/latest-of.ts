/** The opened item as the list shows it now, or as it was opened once the list has lost it. */
export const latestOf = <Item extends { readonly id: string }>(
  items: readonly Item[],
  opened: Item,
): Item => items.find(({ id }) => id === opened.id) ?? opened;

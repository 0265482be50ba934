/** Runs a write for every item in turn, and goes on after a failure. Returns the items that failed. */
export async function failuresOfEach<Item>(
  items: readonly Item[],
  write: (item: Item) => Promise<unknown>,
): Promise<Item[]> {
  const failed: Item[] = [];
  for (const item of items) await write(item).catch(() => failed.push(item));
  return failed;
}

/** Whether one of `texts` contains `search`, in any case. An empty search matches. */
export function containsText(search: string, ...texts: readonly string[]): boolean {
  const needle = search.trim().toLowerCase();
  return texts.some((text) => text.toLowerCase().includes(needle));
}

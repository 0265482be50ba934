/** How every list is searched: one of the texts holds what was typed. An empty search fits all. */
export function containsText(
  search: string,
  ...texts: readonly (string | null | undefined)[]
): boolean {
  const wanted = search.trim().toLowerCase();
  return wanted === '' || texts.some((text) => text?.toLowerCase().includes(wanted));
}

/** For explanations, whose words nobody types in their order. */
export const containsWords = (
  search: string,
  ...texts: readonly (string | null | undefined)[]
): boolean => search.split(/\s+/).every((word) => containsText(word, ...texts));

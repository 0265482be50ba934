/** Nobody remembers where a word has its hyphen, a blank or neither. */
const HYPHENS = ['', ' '];

/** How every list is searched: one of the texts holds what was typed. An empty search fits all. */
export function containsText(
  search: string,
  ...texts: readonly (string | null | undefined)[]
): boolean {
  return HYPHENS.some((hyphen) => {
    const searched = (text: string) => text.toLowerCase().replaceAll('-', hyphen);
    const wanted = searched(search).trim();
    return wanted === '' || texts.some((text) => searched(text ?? '').includes(wanted));
  });
}

/** For explanations, and titles of several parts, whose words nobody types in their order. */
export const containsWords = (
  search: string,
  ...texts: readonly (string | null | undefined)[]
): boolean => search.split(/\s+/).every((word) => containsText(word, ...texts));

/** A label for a key that no catalogue lists: `sea_kayaking` becomes "Sea Kayaking". */
export const titleCaseKey = (key: string): string =>
  key
    .toLowerCase()
    .split(/[_\s]+/)
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');

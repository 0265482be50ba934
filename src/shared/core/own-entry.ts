/** A table's own entry: a key like "constructor" must not find what every object inherits. */
export const ownEntry = <T>(
  table: Readonly<Record<string | number, T>>,
  key: string | number,
): T | undefined => (Object.hasOwn(table, key) ? table[key] : undefined);

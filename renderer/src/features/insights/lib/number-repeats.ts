/** Gives rows keys of their own where the server's may repeat, as with two weights on one day. */
export function numberRepeats<Row extends object>(
  rows: readonly Row[],
  keyOf: (row: Row) => string,
) {
  const seen = new Map<string, number>();
  return rows.map((row) => {
    const key = keyOf(row);
    const repeats = seen.get(key) ?? 0;
    seen.set(key, repeats + 1);
    return { ...row, rowKey: `${key}:${repeats}` };
  });
}

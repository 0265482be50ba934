/** Both positions are inclusive. */
export interface ByteRange {
  readonly start: number;
  readonly end: number;
}

/** Null means the whole file, which is also the response to a header that we don't understand. */
export function parseByteRange(
  header: string | null | undefined,
  size: number,
): ByteRange | 'unsatisfiable' | null {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header?.trim() ?? '') ?? [];
  if ((!first && !last) || !Number.isFinite(size) || size < 0) return null;
  if (size === 0) return 'unsatisfiable';
  if (!first) {
    const length = Number(last);
    return length === 0 ? 'unsatisfiable' : { start: Math.max(0, size - length), end: size - 1 };
  }
  const start = Number(first);
  const end = last ? Number(last) : Number.POSITIVE_INFINITY;
  if (end < start) return null;
  return start >= size ? 'unsatisfiable' : { start, end: Math.min(end, size - 1) };
}

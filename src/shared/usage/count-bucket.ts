export const COUNT_BUCKETS = ['0', '1', '2_5', '6_20', '21_plus'] as const;
export type CountBucket = (typeof COUNT_BUCKETS)[number];

/** Reports roughly how many, never the exact number. */
export function countBucket(count: number): CountBucket {
  if (!(count > 0)) return '0';
  if (count <= 1) return '1';
  if (count <= 5) return '2_5';
  return count <= 20 ? '6_20' : '21_plus';
}

const FEW = {
  head: '@max-[680px]:hidden',
  fields: '@max-[680px]:order-last @max-[680px]:w-full',
  label: '@max-[680px]:block',
} as const;
const MANY = {
  head: '@max-[880px]:hidden',
  fields: '@max-[880px]:order-last @max-[880px]:w-full',
  label: '@max-[880px]:block',
} as const;

/**
 * Classes for a set's fields. Where they don't fit beside the plan, they move below it, each under a
 * label of its own in place of the table's head.
 */
export const setRowRoom = (fieldCount: number) => (fieldCount > 4 ? MANY : FEW);

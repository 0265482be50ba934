import type { SetField } from './set-fields';

const NARROW = {
  head: '@max-[680px]:hidden',
  fields: '@max-[680px]:order-last @max-[680px]:w-full',
  label: '@max-[680px]:block',
} as const;
const WIDE = {
  head: '@max-[970px]:hidden',
  fields: '@max-[970px]:order-last @max-[970px]:w-full',
  label: '@max-[970px]:block',
} as const;

/** Six characters fit, such as 102,55, beside the unit if there is one. */
export const fieldWidth = ({ unit }: Pick<SetField, 'unit'>) => (unit ? 'w-26' : 'w-18');

/**
 * Classes for a set's fields. Where they don't fit beside the plan, they move below it, each under a
 * label of its own in place of the table's head. Weight, repetitions, RPE and rest are narrow.
 */
export const setRowRoom = (fields: readonly Pick<SetField, 'unit'>[]) =>
  fields.length > 4 || fields.filter(({ unit }) => unit).length > 2 ? WIDE : NARROW;

import { isOneOf } from '../core/guards';

/** What the number in a set's weight column means on the machine. "lb" is stored as kilograms. */
export const LOAD_DISPLAY_UNITS = ['kg', 'lb', 'plate', 'level'] as const;
export type LoadProfileDisplayUnit = (typeof LOAD_DISPLAY_UNITS)[number];

/** How much of a set's effective load was measured. */
export const LOAD_BASES = ['known', 'lower_bound', 'unknown'] as const;
export type LoadBasis = (typeof LOAD_BASES)[number];

/** Plates and levels are positions on a dial: they never enter a total or an estimate. */
export const DIAL_UNITS = ['plate', 'level'] as const;

export const isKilogramDenominated = (unit: string | null | undefined): boolean =>
  !isOneOf(DIAL_UNITS, unit);

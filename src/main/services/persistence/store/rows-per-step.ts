/**
 * How many rows are removed at a time while windows wait to be served. A deleted row also leaves
 * every index of its table, which takes a good part of a millisecond.
 */
export const ROWS_PER_STEP = 50;

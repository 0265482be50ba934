/**
 * Stored among the sync cursors while a full download runs over existing rows. Such a download can
 * span several pulls and a restart, and only its end shows which rows the server does not have.
 * Its value is the server's time at the beginning.
 */
export const comparisonMarkOf = (table: string): string => `_comparing:${table}`;

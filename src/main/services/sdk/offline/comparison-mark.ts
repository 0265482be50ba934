/**
 * Stored among the sync cursors while a full download runs over existing rows. Such a download can
 * span several pulls and a restart, and only its end shows which rows the server does not have.
 */
export const comparisonMarkOf = (table: string): string => `_comparing:${table}`;

/**
 * What the walk over the controls still finds. Nothing is added here: a line goes once its cause is
 * mended, and the walk fails until it does.
 */
export const UNMENDED: readonly string[] = [];

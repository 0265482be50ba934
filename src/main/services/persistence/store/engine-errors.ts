/** A table that was never written does not exist yet; reads take that for an empty one. */
export const isMissingTable = (error: unknown): boolean =>
  error instanceof Error && error.message.startsWith('no such table');

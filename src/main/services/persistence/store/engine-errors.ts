/** A table that was never written does not exist yet; queries treat it as empty. */
export const isMissingTable = (error: unknown): boolean =>
  error instanceof Error && error.message.startsWith('no such table');

export interface ReadState {
  readonly isLoading: boolean;
  readonly error: Error | null;
  refetch(): unknown;
}

/** Several queries as one. Trying again repeats only those that failed. */
export const combineReads = (...reads: readonly ReadState[]): ReadState => ({
  isLoading: reads.some((read) => read.isLoading),
  error: reads.find((read) => read.error)?.error ?? null,
  refetch: () => Promise.all(reads.filter((read) => read.error).map((read) => read.refetch())),
});

interface Read {
  readonly error: Error | null;
  refetch(): unknown;
}

export interface ReadState extends Read {
  readonly isLoading: boolean;
}

interface DataRead extends Read {
  readonly isFetching: boolean;
}

/** Trying again repeats only the queries that failed. */
const joinFailures = (reads: readonly Read[]): Read => ({
  error: reads.find(({ error }) => error)?.error ?? null,
  refetch: () => Promise.all(reads.filter(({ error }) => error).map((read) => read.refetch())),
});

/** Several queries as one. */
export const combineReads = (...reads: readonly ReadState[]): ReadState => ({
  ...joinFailures(reads),
  isLoading: reads.some(({ isLoading }) => isLoading),
});

/** The same for `ReadView`. `data` is what was derived once all of them finished. */
export const joinedRead = <Data>(reads: readonly DataRead[], data: Data | undefined) => ({
  ...joinFailures(reads),
  data,
  isFetching: reads.some(({ isFetching }) => isFetching),
});

interface Read {
  readonly data: unknown;
  readonly error: Error | null;
  readonly isFetching: boolean;
  refetch(): unknown;
}

/** Several queries as one, for `ReadView`. `data` is what was derived once all of them finished. */
export const joinedRead = <Data>(reads: readonly Read[], data: Data | undefined) => ({
  data,
  error: reads.find(({ error }) => error)?.error ?? null,
  isFetching: reads.some(({ isFetching }) => isFetching),
  refetch: () => Promise.all(reads.filter(({ error }) => error).map((read) => read.refetch())),
});

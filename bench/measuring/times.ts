export const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

export async function milliseconds(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** Two times of the same work, ours and one without us. */
export interface Comparison {
  readonly ours: number;
  readonly bare: number;
}

/**
 * Times both alternately, so that a busy moment of the machine falls on either. `settle` runs
 * before each turn and isn't timed.
 */
export async function compare(
  rounds: number,
  ours: (round: number) => unknown,
  byHand: (round: number) => unknown,
  settle: () => unknown = () => undefined,
): Promise<Comparison> {
  const times = { ours: [] as number[], bare: [] as number[] };
  const turns = [
    [times.ours, ours],
    [times.bare, byHand],
  ] as const;
  for (let round = 0; round < rounds; round += 1) {
    for (const [taken, work] of round % 2 === 0 ? turns : turns.toReversed()) {
      await settle();
      taken.push(await milliseconds(() => work(round)));
    }
  }
  const warmUp = Math.floor(rounds / 4);
  return { ours: median(times.ours.slice(warmUp)), bare: median(times.bare.slice(warmUp)) };
}

/** The longest time, in milliseconds, for which the work kept the event loop from turning. */
export async function longestStall(work: () => Promise<unknown>): Promise<number> {
  let longest = 0;
  let last = performance.now();
  const record = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
  };
  let next = setImmediate(function turn() {
    record();
    next = setImmediate(turn);
  });
  try {
    await work();
    record();
    return longest;
  } finally {
    clearImmediate(next);
  }
}

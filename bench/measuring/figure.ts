import type { Comparison } from './times';

/** One line of `npm run bench`. */
export interface Figure {
  readonly name: string;
  /** How many times as long as without us: nearly the same on any machine. */
  readonly ratio: number;
  readonly limit?: number;
  readonly note?: string;
}

const inMs = (time: number) => `${time.toFixed(time < 10 ? 2 : 0)} ms`;

/** `bare` names the baseline. */
export const figure = (
  name: string,
  { ours, bare: bareTime }: Comparison,
  { limit, bare = 'by hand' }: { readonly limit: number; readonly bare?: string },
): Figure => ({
  name,
  ratio: ours / bareTime,
  limit,
  note: `${inMs(ours)}, ${bare} ${inMs(bareTime)}`,
});

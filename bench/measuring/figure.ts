import type { Comparison } from './times';

/** One line of `npm run bench`. */
export interface Figure {
  readonly name: string;
  /** How many times as long as without us: nearly the same on any machine. */
  readonly ratio: number;
  readonly limit?: number;
  readonly note?: string;
}

/** The application's limits: for a keystroke, for the main loop, and for a screen from the mirror. */
export const FRAME_MS = 16;
export const STALL_MS = 50;
export const SCREEN_MS = 100;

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

/** A time beside the longest that it may take. */
export const withinAllowed = (
  name: string,
  ours: number,
  allowedMs: number,
  bare = 'allowed',
): Figure => figure(name, { ours, bare: allowedMs }, { limit: 1, bare });

export const withinFrame = (name: string, ours: number) =>
  withinAllowed(name, ours, FRAME_MS, 'a frame');
export const withinStall = (name: string, ours: number) =>
  withinAllowed(name, ours, STALL_MS, 'a stall');
export const withinScreen = (name: string, ours: number) =>
  withinAllowed(name, ours, SCREEN_MS, 'a screen');

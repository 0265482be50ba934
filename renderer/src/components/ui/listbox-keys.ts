export interface ListEntry {
  readonly value: string;
  readonly label: string;
  readonly disabled?: boolean | undefined;
}

type Entries = readonly ListEntry[];

export const STEP_KEYS = ['ArrowDown', 'ArrowUp', 'Home', 'End'] as const;
export type StepKey = (typeof STEP_KEYS)[number];

/** Where a key leads, past entries that cannot be picked; at the ends it stays. */
export function stepFrom(entries: Entries, from: number, key: StepKey): number {
  const direction = key === 'ArrowDown' || key === 'Home' ? 1 : -1;
  let index = key === 'Home' ? 0 : key === 'End' ? entries.length - 1 : from + direction;
  while (entries[index]?.disabled) index += direction;
  return entries[index] ? index : from;
}

/**
 * The entry whose label begins with what was typed, or else a word of it, such as a surname; or -1.
 * One letter, also repeated, leads from match to match; more letters keep the present entry while
 * it still fits.
 */
export function findTyped(entries: Entries, from: number, typed: string): number {
  const first = typed.charAt(0);
  const repeated = [...typed].every((letter) => letter === first);
  const prefix = (repeated ? first : typed).toLocaleLowerCase();
  const start = repeated ? from + 1 : Math.max(from, 0);
  const find = (fits: (label: string) => boolean) =>
    [...entries.slice(start), ...entries.slice(0, start)].find(
      ({ label, disabled }) => !disabled && fits(label.toLocaleLowerCase()),
    );
  const match =
    find((label) => label.startsWith(prefix)) ?? find((label) => label.includes(` ${prefix}`));
  return match ? entries.indexOf(match) : -1;
}

import { addDays } from '@shared/days/civil-day';
import type { ReactNode } from 'react';
import { Specimen } from '../../specimen';

export const TODAY = '2026-09-13';

const FILLS = ['filled', 'with gaps', 'empty'] as const;
export type Fill = (typeof FILLS)[number];

/** Between -1 and 1, irregular, and the same on every visit. */
export const wobble = (n: number): number => (Math.sin(n * 2.3) + Math.sin(n * 0.7 + 1)) / 2;

export const isMissing = (fill: Fill, n: number): boolean =>
  fill === 'empty' || (fill === 'with gaps' && [1, 3].includes(n % 7));

/** The days up to today, the oldest first. */
export const lastDays = (length: number): string[] =>
  Array.from({ length }, (_, n) => addDays(TODAY, n + 1 - length));

/** A row of the sheet: one chart in each state of its data. */
export function EveryFill({
  name,
  children,
}: {
  name: string;
  children: (fill: Fill) => ReactNode;
}) {
  return FILLS.map((fill) => (
    <Specimen
      key={fill}
      name={`${name}, ${fill}`}
      className={fill === 'filled' ? 'col-span-2' : ''}
    >
      {children(fill)}
    </Specimen>
  ));
}

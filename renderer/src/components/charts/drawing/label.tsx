import type { SVGProps } from 'react';
import { INK } from './ink';

/** Moves a baseline so that the text's middle is at the given height. */
export const TEXT_MIDDLE = 4;

/** For a label within the plot: lines that pass behind it leave it readable. */
export const HALO = {
  stroke: INK.ground,
  strokeWidth: 3,
  strokeLinejoin: 'round',
  paintOrder: 'stroke',
} as const;

/** Text within a drawing: smallest size, muted and centred unless told otherwise. */
export function Label(props: SVGProps<SVGTextElement>) {
  return <text className="text-4xs" fill={INK.muted} textAnchor="middle" {...props} />;
}

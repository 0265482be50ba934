/*
 * Draws one list item with a label and its value on top, the caller's picture in the middle and
 * the explanation below. It formats nothing and returns an `li`, so the caller supplies finished
 * texts and the surrounding list.
 */
import type { ReactNode } from 'react';

interface SleepRowProps {
  label: string;
  value: string;
  basis: string;
  /**
   * Null, undefined and an empty string all leave the basis standing alone.
   */
  state?: string | null;
  /** The picture between the value and its basis. */
  children: ReactNode;
}

export function SleepRow({ label, value, basis, state, children }: SleepRowProps) {
  return (
    <li className="flex flex-col gap-1">
      <p className="flex justify-between gap-3 font-medium">
        <span title={label} className="truncate">
          {label}
        </span>
        <span className="figures shrink-0">{value}</span>
      </p>
      {children}
      <p className="flex justify-between gap-3 text-2xs text-foreground-subtle">
        {basis}
        {state && <span className="shrink-0 text-foreground-muted">{state}</span>}
      </p>
    </li>
  );
}

import type { ReactNode } from 'react';
import { TrackBar } from '@/components/charts';

interface ShareRowProps {
  name: string;
  value: string;
  delta: string;
  /** Null draws the bare track. */
  fraction: number | null;
  barLabel: string;
  /** What the value is read against. */
  reference: string;
  note?: ReactNode;
}

/** One part of a pillar's figure. Its numbers are above the bar, never behind it. */
export function ShareRow({
  name,
  value,
  delta,
  fraction,
  barLabel,
  reference,
  note,
}: ShareRowProps) {
  return (
    <li className="flex flex-col gap-1">
      <div className="flex items-baseline gap-3">
        <span title={name} className="min-w-0 grow truncate">
          {name}
        </span>
        <span className="figures whitespace-nowrap font-medium">{value}</span>
        <span className="figures min-w-10 whitespace-nowrap text-right text-2xs text-foreground-muted">
          {delta}
        </span>
      </div>
      <TrackBar fraction={fraction} height={4} ariaLabel={barLabel} />
      <div className="flex justify-between gap-3 text-2xs text-foreground-subtle">
        <span>{reference}</span>
        <span className="shrink-0">{note}</span>
      </div>
    </li>
  );
}

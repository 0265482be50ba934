/*
 * Draws a list of labelled rows, each with a proportional bar, its count and its percentage.
 */
import { asFigure } from '@/lib/format/numbers';

/**
 * `percent` is used directly as the bar's width and printed unrounded, so callers supply it ready
 * for display, from 0 to 100. `label` doubles as the React key and must be unique in the list.
 */
interface BreakdownItem {
  readonly label: string;
  readonly count: number;
  readonly percent: number;
  readonly color: string;
}

export const BreakdownBar = ({ items }: { items: readonly BreakdownItem[] }) => (
  <ul>
    {items.map(({ label, count, percent, color }) => (
      <li key={label} className="figures flex h-7 items-center gap-3">
        <span className="w-24 truncate" title={label}>
          {label}
        </span>
        <span className="h-1.5 flex-1 overflow-hidden rounded-full bg-hairline">
          <span
            className="block h-full rounded-full"
            style={{ width: `${percent}%`, background: color }}
          />
        </span>
        <span className="w-10 text-right">{asFigure(count)}</span>
        <span className="w-12 text-right text-foreground-muted">{percent}%</span>
      </li>
    ))}
  </ul>
);

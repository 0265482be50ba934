/*
 * Draws labelled numbers as horizontal bars or upright columns. BarChart cuts the list, gives keys
 * to what remains and takes its scale from those items alone. Its inner barOf turns an item into a
 * Bar, a share in percent plus finished text, which Row or Column lays out without further
 * arithmetic beyond the minimum height of a column. Nothing is kept between renders.
 */
import { clamp } from '@shared/core/numbers';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { formatNumber, formatUpTo } from '@/lib/format';
import { keyedBy } from '@/lib/keyed-by';
import { ChartNotice } from '../drawing/chart-notice';
import { INK } from '../drawing/ink';

/** Percent of the track that a column of zero still shows. */
const STUB = 4;

export interface BarChartItem {
  readonly label: string;
  /**
   * A negative value is drawn like 0, but its text still shows the negative figure.
   */
  readonly value: number;
  readonly color?: string;
}

export interface BarChartProps {
  items: readonly BarChartItem[];
  direction?: 'horizontal' | 'vertical';
  /** For items without their own. */
  color?: string;
  showValues?: boolean;
  /** Draws only the first so many; 0 draws all. */
  maxItems?: number;
  /** The thickness of a horizontal bar in pixels. */
  barSize?: number;
  /** Written directly after each value. */
  unit?: string | ((value: number) => string);
  className?: string;
}

/**
 * What Row and Column have in common. A null text means that values are switched off, so no
 * element is rendered for it.
 */
interface Bar {
  label: string;
  /** Percent of the track. */
  share: number;
  color: string;
  text: string | null;
}

/** Labelled values as shares of the largest, in the order given. */
export function BarChart({
  items,
  direction = 'horizontal',
  color = INK.accent,
  showValues = true,
  maxItems,
  barSize = 20,
  unit = '',
  className,
}: BarChartProps) {
  const { t } = useTranslation();
  // Cutting comes before scaling, so a large item beyond maxItems cannot shrink the bars that are
  // shown. Both undefined and 0 are falsy and keep the full list.
  const drawn = keyedBy(maxItems ? items.slice(0, maxItems) : items, ({ label }) => label);
  if (drawn.length === 0) {
    return <ChartNotice className={className}>{t('common.noData')}</ChartNotice>;
  }

  // The floor of 1 prevents a division by zero when the values are all 0. It also means that a
  // lone 0.5 fills half of the track, not the whole.
  const top = Math.max(1, ...drawn.map(({ value }) => value));
  // The caller passes the figure already formatted, because rows show up to one decimal and
  // columns none. A unit function receives the unrounded value.
  const barOf = (item: BarChartItem, figure: string): Bar => ({
    label: item.label,
    share: (Math.max(0, item.value) / top) * 100,
    color: item.color ?? color,
    text: showValues ? `${figure}${typeof unit === 'string' ? unit : unit(item.value)}` : null,
  });

  if (direction === 'horizontal') {
    return (
      <div className={cn('grid grid-cols-[fit-content(12rem)_1fr_auto] gap-[0.5rem]', className)}>
        {drawn.map((item) => (
          <Row key={item.key} {...barOf(item, formatUpTo(item.value, 1))} size={barSize} />
        ))}
      </div>
    );
  }
  // Few columns stay slim and many stay legible: 5 items give 48 + 12 = 60 pixels, 10 give 30 + 12
  // = 42, and 30 give 16 + 12 = 28.
  const maxWidth = clamp(300 / drawn.length, 16, 48) + 12;
  return (
    <div className={cn('flex h-30 items-end gap-[0.25rem]', className)}>
      {drawn.map((item) => (
        <Column key={item.key} {...barOf(item, formatNumber(item.value, 0))} maxWidth={maxWidth} />
      ))}
    </div>
  );
}

/**
 * Takes its three columns from the grid in BarChart through subgrid, so labels and tracks line up
 * across rows. It must stay a direct child of that grid.
 */
function Row({ label, share, color, text, size }: Bar & { size: number }) {
  return (
    <div data-mark="bar" className="col-span-full grid grid-cols-subgrid items-center">
      <span title={label} className="truncate text-foreground-muted">
        {label}
      </span>
      <div className="overflow-hidden rounded-full bg-chart-track" style={{ height: size }}>
        <div
          data-mark="bar-fill"
          className="h-full rounded-full transition-[width] duration-300"
          style={{ width: `${share}%`, background: color }}
        />
      </div>
      {text !== null && (
        <span className="figures flex min-w-[4.25rem] justify-end whitespace-nowrap font-medium">
          {text}
        </span>
      )}
    </div>
  );
}

/**
 * The track takes the height left over by text and label, and the fill is a percentage of that
 * track, raised to STUB where the share is smaller.
 */
function Column({ label, share, color, text, maxWidth }: Bar & { maxWidth: number }) {
  return (
    <div
      data-mark="bar"
      className="flex h-full min-w-0 flex-1 flex-col items-center gap-1 text-4xs"
      style={{ maxWidth }}
    >
      {text !== null && <span className="figures whitespace-nowrap">{text}</span>}
      <div className="relative min-h-1 w-full flex-1 rounded-t-inner bg-surface-2">
        <div
          data-mark="bar-fill"
          className="absolute inset-x-0 bottom-0 rounded-t-inner transition-[height] duration-300"
          style={{ height: `${Math.max(STUB, share)}%`, background: color }}
        />
      </div>
      <span title={label} className="max-w-full truncate text-foreground-muted">
        {label}
      </span>
    </div>
  );
}

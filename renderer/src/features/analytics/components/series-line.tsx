import { Sparkline, type SparklineProps } from '@/components/ui/sparkline';
import { NO_VALUE } from '@/lib/format';

interface SeriesLineProps extends Omit<SparklineProps, 'values' | 'min' | 'max'> {
  values: readonly number[];
  /** Replaces a series that is too short for a line. */
  emptyText?: string;
}

/** A sparkline from its lowest to its highest value; a flat series is at the bottom. */
export function SeriesLine({ values, emptyText = NO_VALUE, ...look }: SeriesLineProps) {
  if (values.length < 2) return <span className="text-2xs text-foreground-muted">{emptyText}</span>;
  const [min, max] = [Math.min(...values), Math.max(...values)];
  return (
    <Sparkline
      className="shrink-0 text-accent-ink"
      {...look}
      values={values}
      min={min}
      max={max > min ? max : min + 1}
    />
  );
}

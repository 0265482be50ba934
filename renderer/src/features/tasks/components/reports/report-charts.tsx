/*
 * Draws the burndown and trend reports as SVG line charts with one point per day. Each exported
 * chart turns its data points into parallel lists of values and passes them to `DayChart`, which
 * does all the scaling and drawing. The x position comes from a point's index, not from its date,
 * so points are spaced evenly even if days are missing.
 */
import { useTranslation } from 'react-i18next';
import { EmptyNote } from '@/components/ui/empty-note';
import { useMeasuredWidth } from '@/hooks/use-measured-width';
import { formatDayShortMonth } from '@/lib/format';
import type { BurndownDataPoint, TrendDataPoint } from '../../lib/task-report';

const PLOT_HEIGHT = 160;
const MARGIN = { left: 40, right: 10, top: 10, bottom: 30 };
/**
 * Heights of the grid lines as fractions of the highest value. Only the top and the bottom line
 * get a number.
 */
const GRID = [0, 0.25, 0.5, 0.75, 1];
/**
 * Dots have a radius of 3, so at a smaller gap neighbours would overlap; the line is then drawn
 * without them.
 */
const MIN_DOT_GAP = 6;
const MIN_LABEL_GAP = 56;

/**
 * `values` must run parallel to the chart's points, because the index alone ties a value to its
 * day. `label` also serves as the key and has to differ between the lines of a chart.
 */
interface Line {
  readonly label: string;
  readonly values: readonly number[];
  readonly color: string;
  /** A thin dashed line without dots. */
  readonly isReference?: boolean;
}

/**
 * The ideal line is a reference, drawn thin and dashed beneath no dots. Dates are labelled at
 * every seventh point at the closest.
 */
export function SimpleBurndownChart({ points }: { points: readonly BurndownDataPoint[] }) {
  const { t } = useTranslation();
  const lines = [
    {
      label: t('tasks.reports.remaining'),
      values: points.map(({ remaining }) => remaining),
      color: 'var(--color-accent)',
    },
    {
      label: t('tasks.reports.ideal'),
      values: points.map(({ ideal }) => ideal),
      color: 'var(--color-foreground-muted)',
      isReference: true,
    },
  ];
  return (
    <DayChart title={t('tasks.reports.burndown')} points={points} lines={lines} minLabelStep={7} />
  );
}

export function TrendChart({ points }: { points: readonly TrendDataPoint[] }) {
  const { t } = useTranslation();
  const lines = [
    {
      label: t('tasks.reports.created'),
      values: points.map(({ created }) => created),
      color: 'var(--color-info)',
    },
    {
      label: t('tasks.reports.completed'),
      values: points.map(({ completed }) => completed),
      color: 'var(--color-success)',
    },
  ];
  return <DayChart title={t('tasks.reports.trend')} points={points} lines={lines} />;
}

interface DayChartProps {
  title: string;
  points: readonly { date: string }[];
  lines: readonly Line[];
  minLabelStep?: number;
}

const strokeOf = ({ color, isReference }: Line) => ({
  stroke: color,
  strokeWidth: isReference ? 1 : 2,
  strokeDasharray: isReference ? '4 4' : undefined,
});

/** Drawn at its measured width, so that texts and strokes never scale. */
function DayChart({ title, points, lines, minLabelStep = 1 }: DayChartProps) {
  const { t } = useTranslation();
  const [ref, width] = useMeasuredWidth({ minWidth: 280 });
  if (points.length === 0)
    return (
      <EmptyNote className="grid h-40 place-content-center">{t('tasks.reports.noData')}</EmptyNote>
    );

  // At least 1, so that a chart of nothing but zeros doesn't divide by zero in `y`.
  const top = Math.max(1, ...lines.flatMap(({ values }) => values));
  // A single point has no gap to its neighbour; the inner `Math.max` avoids dividing by zero and
  // the point sits at the left edge. At a width of 350 with 31 points, the gap is 300 / 30 = 10.
  const gap = (width - MARGIN.left - MARGIN.right) / Math.max(1, points.length - 1);
  // Labels as many points apart as their texts need. With a gap of 10 that is 56 / 10 rounded up,
  // so every sixth point; a minimum step of 7 would win over it.
  const labelStep = Math.max(minLabelStep, Math.ceil(MIN_LABEL_GAP / gap));
  const x = (index: number) => MARGIN.left + index * gap;
  // SVG counts downwards, hence the inversion: with a top of 8, the value 8 lies at 10, 2 at 130
  // and 0 at 170.
  const y = (value: number) => MARGIN.top + PLOT_HEIGHT * (1 - value / top);
  return (
    <figure ref={ref} className="contain-inline-size">
      <svg
        role="img"
        aria-label={title}
        width={width}
        height={MARGIN.top + PLOT_HEIGHT + MARGIN.bottom}
        className="overflow-visible fill-foreground-subtle text-4xs"
      >
        {GRID.map((part) => (
          <path
            key={part}
            d={`M${x(0)} ${y(top * part)}H${width - MARGIN.right}`}
            strokeDasharray="4 4"
            className="stroke-hairline"
          />
        ))}
        {[top, 0].map((value) => (
          <text key={value} x={MARGIN.left - 8} y={y(value) + 4} textAnchor="end">
            {value}
          </text>
        ))}
        {points.map(
          ({ date }, index) =>
            index % labelStep === 0 && (
              <text key={date} x={x(index)} y={y(0) + 20} textAnchor="middle">
                {formatDayShortMonth(date)}
              </text>
            ),
        )}
        {lines.map((line) => (
          <g key={line.label} fill={line.color}>
            <polyline
              fill="none"
              strokeLinejoin="round"
              points={line.values.map((value, index) => `${x(index)},${y(value)}`).join(' ')}
              {...strokeOf(line)}
            />
            {!line.isReference &&
              gap >= MIN_DOT_GAP &&
              line.values.map((value, index) => (
                <circle key={points[index]?.date} cx={x(index)} cy={y(value)} r={3} />
              ))}
          </g>
        ))}
      </svg>
      <figcaption className="flex gap-4 text-2xs text-foreground-muted">
        {lines.map((line) => (
          <span key={line.label} className="flex items-center gap-2">
            <svg aria-hidden="true" width={20} height={2}>
              <path d="M0 1H20" {...strokeOf(line)} />
            </svg>
            {line.label}
          </span>
        ))}
      </figcaption>
    </figure>
  );
}

/*
 * Draws the curves of a substance over a window of days, with a movable time line and a readout of
 * each curve at that time. Pointer and arrow keys both set one instant, pointed, which is clamped
 * to the window before use. The geometry is memoized apart from it, so moving the line recomputes
 * no curve. The readout asks valueAt for the exact instant instead of reading the thinned points
 * that are drawn.
 */
import { clamp } from '@shared/core/numbers';
import { addDays, dayCount, HOUR_MS } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { firstInstantOfDay, localClock } from '@shared/days/zoned-clock';
import { type KeyboardEvent, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { gutterFor, X_LABELS_HEIGHT, XLabels, YGrid } from '@/components/charts/drawing/axes';
import { linearScale, pointList } from '@/components/charts/drawing/coordinates';
import { Drawing, MEASURED_BOX } from '@/components/charts/drawing/drawing';
import { STROKE } from '@/components/charts/drawing/ink';
import { valueAxis } from '@/components/charts/drawing/value-axis';
import { useMeasuredWidth } from '@/hooks/use-measured-width';
import { seriesColor, useChartColors } from '@/lib/chart-colors';
import { formatDate, formatDayMonth, formatUpTo } from '@/lib/format';
import type { MedicationChartSeries, MedicationWindow } from '../lib/substance-curve';
import { thinPoints } from '../lib/thin-points';

const HEIGHT = 240;
const TOP = 8;
/**
 * Lower edge of the plot; the day labels take the space beneath it.
 */
const BOTTOM = HEIGHT - X_LABELS_HEIGHT;
/**
 * Upper limit for the number of day labels, whatever the length of the window.
 */
const DAY_LABELS = 14;
/**
 * In milliseconds. A key that isn't listed gives undefined, which onKeyDown ignores.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -HOUR_MS, ArrowRight: HOUR_MS };

/** Three significant digits: the model is no more exact, and micrograms must not read 0. */
const formatValue = (value: number) => formatUpTo(Number(value.toPrecision(3)), 6);

/**
 * Dashes mark a series that rests on an assumption. Legend and plot both use this, so the two
 * match.
 */
const dashOf = ({ assumption }: MedicationChartSeries) => (assumption ? '5,3' : undefined);

function dayMarks({ fromDay, toDay, timezone }: MedicationWindow) {
  const days = dayCount(fromDay, toDay);
  // Rounded up to keep within the limit: 28 days give a stride of 2 and 14 labels, 30 days a
  // stride of 3 and 10 labels.
  const stride = Math.ceil(days / DAY_LABELS);
  return Array.from({ length: Math.ceil(days / stride) }, (_, index) => {
    const day = addDays(fromDay, index * stride);
    // Each mark is looked up in the zone instead of adding 24 hours to the last, since a day on
    // which the clocks change is shorter or longer.
    return { time: firstInstantOfDay(day, timezone).getTime(), text: formatDayMonth(day) };
  });
}

interface MedicationChartProps {
  series: readonly MedicationChartSeries[];
  /**
   * Hides the browser's global window inside the component.
   */
  window: MedicationWindow;
  unit: string;
}

export function MedicationChart({ series, window, unit }: MedicationChartProps) {
  const { t } = useTranslation();
  const colors = useChartColors();
  const [ref, width] = useMeasuredWidth();
  // Date.now is passed uncalled, so React runs it once, for the first render: the line starts at
  // the present.
  const [pointed, setPointed] = useState(Date.now);
  const { from, to, timezone } = window;
  // Clamped on reading, not in the state. When the present lies outside the window the line rests
  // on the nearer edge, and it follows if the window changes.
  const time = clamp(pointed, from, to);
  const marks = useMemo(() => dayMarks(window), [window]);

  // Kept while the pointer moves.
  const { x, y, left, ticks, lines } = useMemo(() => {
    // The second argument is the time that one pixel covers: 28 days across 800 pixels make about
    // 50 minutes.
    const thinned = series.map(({ points }) => thinPoints(points, (to - from) / width));
    const peaks = thinned.map((points) => Math.max(...points.map(({ value }) => value)));
    const { domain, ticks } = valueAxis(peaks, {
      length: BOTTOM - TOP,
      floor: 0,
      format: formatValue,
    });
    // The order matters: the tick labels decide how wide the gutter is, and the x scale can only
    // start where the gutter ends.
    const left = gutterFor(ticks.map(({ label }) => label));
    const x = linearScale({ min: from, max: to }, left, width);
    // The range runs from BOTTOM to TOP because SVG counts y downwards.
    const y = linearScale(domain, BOTTOM, TOP);
    const lines = thinned.map((points) =>
      pointList(points.map((point) => [x(point.time), y(point.value)])),
    );
    return { x, y, left, ticks, lines };
  }, [series, from, to, width]);

  // Steps start from the clamped time, so a key press moves the line at once even if the pointer
  // last left pointed outside the window. With Shift a step is 24 hours instead of one.
  function onKeyDown(event: KeyboardEvent): void {
    const step = KEY_STEPS[event.key];
    if (step) setPointed(time + step * (event.shiftKey ? 24 : 1));
  }

  return (
    <div ref={ref} className={MEASURED_BOX}>
      <div className="figures mb-2 flex flex-wrap items-center gap-x-4 gap-y-1">
        <span className="text-foreground-muted">
          {formatDate(todayInZone(timezone, time))}, {localClock(time, timezone)}
        </span>
        {series.map((line, index) => (
          <span key={line.id} className="flex items-center gap-1.5">
            <Drawing width={20} height={2}>
              <line
                x2={20}
                y1={1}
                y2={1}
                {...STROKE.series}
                stroke={seriesColor(colors, index)}
                strokeDasharray={dashOf(line)}
              />
            </Drawing>
            {line.label}
            <strong className="font-semibold">
              {formatValue(line.valueAt(time))} {unit}
            </strong>
          </span>
        ))}
      </div>
      <Drawing
        width={width}
        height={HEIGHT}
        label={t('medication.chartLabel', { unit })}
        tabIndex={0}
        onKeyDown={onKeyDown}
        onPointerMove={({ clientX, currentTarget }) => {
          // The inverse of the x scale, from pixels to time. clientX counts from the viewport, so
          // the left edge of the drawing is taken off first. A pointer over the gutter lies before
          // from, and the clamp above brings it back.
          const toTime = linearScale({ min: left, max: width }, from, to);
          setPointed(toTime(clientX - currentTarget.getBoundingClientRect().left));
        }}
      >
        <YGrid ticks={ticks} left={left} right={width} y={y} />
        <XLabels
          labels={marks.map((mark) => ({ x: x(mark.time), text: mark.text }))}
          width={width}
          bottom={BOTTOM}
        />
        {series.map((line, index) => (
          <polyline
            key={line.id}
            data-series={line.id}
            points={lines[index]}
            {...STROKE.series}
            stroke={seriesColor(colors, index)}
            strokeDasharray={dashOf(line)}
          />
        ))}
        <line x1={x(time)} x2={x(time)} y1={TOP} y2={BOTTOM} {...STROKE.thin} />
      </Drawing>
    </div>
  );
}

/*
 * Draws a column for each night, either stacked by stage or as one plain bar, with the time in bed
 * as a frame around it. Nights first get their layers and total from stackStages, and those with
 * nothing to show are dropped. ChartFrame then supplies the geometry with which NightBar places
 * the rest. With a selection callback each drawn night also acts as a button. PhaseRows follows
 * below if there are phases.
 */
import { isFiniteNumber } from '@shared/core/guards';
import type { KeyboardEvent } from 'react';
import { cn } from '@/lib/cn';
import { formatCalendarDate } from '@/lib/format';
import { barSpan } from '../drawing/coordinates';
import { INK } from '../drawing/ink';
import { ChartFrame, METRIC_CHART_HEIGHT } from '../frame/chart-frame';
import { barColumn, type PlotGeometry } from '../frame/plot-geometry';
import type { MetricChartBaseProps } from '../metric/metric-chart-props';
import { PhaseRows, type SleepPhaseRow } from './phase-rows';
import {
  SLEEP_STAGE_COLOR,
  type SleepStage,
  type StageMinutes,
  type StageStack,
  stackStages,
} from './sleep-stages';

/**
 * All values of the chart are in minutes, so 60 is an hour.
 */
const WHOLE_HOURS = { unit: 60 };
const DIMMED = 0.35;

export interface SleepNight {
  /** The day of waking. */
  readonly x: string;
  readonly minutes: StageMinutes;
  /** Minutes; drawn as a frame around the stages. */
  readonly inBed: number | null;
  /** The total from a watch that detects no stages: one neutral bar in either mode. */
  readonly unstagedMinutes?: number | null;
}

export interface StackedNightChartProps
  extends Omit<MetricChartBaseProps, 'series' | 'valueLabels'> {
  nights: readonly SleepNight[];
  /** `plain` is for half a year and more, where four colours would be mere texture. */
  mode?: 'stacked' | 'plain';
  phases?: readonly SleepPhaseRow[];
  highlightStage?: SleepStage | null;
  onSelectNight?: (index: number) => void;
}

/**
 * `i` is the place in the full list of nights, which sets the column and is what the callback
 * gets.
 */
type DrawnNight = SleepNight & StageStack & { readonly i: number };

/** A bar for each night, and under them each phase against its usual range. */
export function StackedNightChart(props: StackedNightChartProps) {
  const { nights, phases = [], highlightStage, formatValue, onSelectNight } = props;
  // The index is taken before the filter. Taken after it, the nights behind a gap would move to
  // the left and be selected under the wrong number.
  const drawn = nights
    .map((night, i): DrawnNight => {
      const { layers, total } = stackStages(night.minutes);
      // The unstaged total steps in only when the stages add up to 0.
      return { ...night, layers, total: total || (night.unstagedMinutes ?? 0), i };
    })
    .filter(({ total, inBed }) => total > 0 || isFiniteNumber(inBed));

  // The frame counts all the nights, so a dropped one leaves its column empty. Totals and times in
  // bed both enter the domain, since either may be the higher one.
  return (
    <div className={cn('w-full min-w-0', props.className)}>
      <ChartFrame
        height={props.height ?? METRIC_CHART_HEIGHT}
        count={nights.length}
        domainValues={drawn.flatMap(({ total, inBed }) => [total, inBed]).filter(isFiniteNumber)}
        includeZero
        scale={WHOLE_HOURS}
        todayIndex={props.todayIndex ?? null}
        xLabelAt={props.labelAt}
        formatY={formatValue}
        activeIndex={props.activeIndex ?? null}
        onScrub={props.onScrub}
        hasControls={onSelectNight !== undefined}
        ariaLabel={props.ariaLabel}
      >
        {(plot) =>
          drawn.map((night) => (
            <g
              key={night.i}
              data-mark="night"
              {...(onSelectNight && asButton(night, () => onSelectNight(night.i)))}
            >
              <NightBar plot={plot} night={night} chart={props} />
            </g>
          ))
        }
      </ChartFrame>
      {phases.length > 0 && (
        <PhaseRows phases={phases} highlightStage={highlightStage} formatValue={formatValue} />
      )}
    </div>
  );
}

/**
 * An SVG group has no button behaviour of its own, so role, focus and keys are all added here.
 */
const asButton = (night: SleepNight, select: () => void) => ({
  role: 'button',
  tabIndex: 0,
  'aria-label': formatCalendarDate(night.x),
  // Also within the unfilled frame.
  pointerEvents: 'all',
  onClick: select,
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    // Otherwise the space bar would scroll the page as well.
    event.preventDefault();
    select();
  },
});

interface NightBarProps {
  plot: PlotGeometry;
  night: DrawnNight;
  chart: Pick<StackedNightChartProps, 'mode' | 'highlightStage' | 'todayIndex' | 'activeIndex'>;
}

/**
 * Later shapes are painted over earlier ones, so the frame comes first. A night has either layers
 * or the neutral bar: the bar appears in plain mode, or in stacked mode when there are no layers.
 */
function NightBar({ plot, night: { i, inBed, layers, total }, chart }: NightBarProps) {
  // The default mode is set here because the chart hands its props on as they came. The index of
  // today and the active one change the fill in plain mode only, and the highlight only dims
  // layers.
  const { mode = 'stacked', highlightStage, todayIndex, activeIndex } = chart;
  const column = barColumn(plot, i);
  return (
    <>
      {isFiniteNumber(inBed) && inBed > 0 && (
        <rect
          data-mark="in-bed-frame"
          x={column.x - 2}
          width={column.width + 4}
          {...barSpan(plot.y(0), plot.y(inBed))}
          fill="none"
          stroke={INK.hairline}
          strokeWidth={1}
        />
      )}
      {mode === 'stacked' &&
        layers.map(({ stage, from, to }) => (
          <rect
            key={stage}
            data-mark={`stage-${stage}`}
            {...column}
            {...barSpan(plot.y(from), plot.y(to), 0.5)}
            fill={SLEEP_STAGE_COLOR[stage]}
            opacity={highlightStage && highlightStage !== stage ? DIMMED : undefined}
          />
        ))}
      {(mode === 'plain' || layers.length === 0) && total > 0 && (
        <rect
          data-mark="night-bar"
          {...column}
          {...barSpan(plot.y(0), plot.y(total))}
          rx={1.5}
          fill={mode === 'plain' && (i === todayIndex || i === activeIndex) ? INK.accent : INK.past}
        />
      )}
    </>
  );
}

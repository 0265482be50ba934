/*
 * Draws the timeline: grid lines, transitions, exercise groups with their lanes, the pulse and the
 * axis labels. Horizontal positions are shares of totalSec, worked out by markOffsetPct and
 * spanGeometry, so all layers line up. TimelinePlot hands its remaining props down as one bundle
 * through groups and lanes to Segment, the one place that calls onInspect. The chosen element
 * comes back through the inspected prop and marks the matching segment as active.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { type Inspected, useTimelineTexts } from '../../hooks/use-timeline-texts';
import { formatRest } from '../../lib/session-detail-format';
import {
  axisTicks,
  markOffsetPct,
  plotMinWidthPx,
  spanGeometry,
  TIMELINE_ROW_PX,
  type TimelineDensityPlan,
} from '../../lib/timeline-layout';
import {
  groupLabel,
  type SessionTimelineModel,
  type Span,
  type TimelineGroup,
  type TimelineTrack,
} from '../../lib/timeline-model';

export const HATCH =
  'bg-[repeating-linear-gradient(135deg,var(--color-purple)_0_1px,transparent_1px_5px)]';
export const REST_FILL = 'border border-hairline bg-highlight';

/** The share of the axis from which a box has room for its duration. */
const LABEL_FROM_PCT = { rest: 12, transition: 14 };

interface PlotProps {
  model: SessionTimelineModel;
  plan: TimelineDensityPlan;
  inspected: Inspected | null;
  onInspect: (inspected: Inspected | null) => void;
}

function spanStyle(span: Span, totalSec: number) {
  const { leftPct, widthPct } = spanGeometry(span, totalSec);
  return { left: `${leftPct}%`, width: `${widthPct}%` };
}

/**
 * Whole minutes are written out, so 120 becomes "2 min". Other values, such as 90, go to
 * formatRest, with an empty text if it returns nothing.
 */
const tickLabel = (seconds: number): string =>
  seconds % 60 === 0 ? `${seconds / 60} min` : (formatRest(seconds) ?? '');

/** Everything is placed in percent of one box, which begins after the label gutter. */
export function TimelinePlot({ pulse, ...plot }: PlotProps & { pulse: ReactNode }) {
  const { model, plan } = plot;
  const { totalSec, transitions } = model;
  // Computed once for both the grid line and its label. A label at 50% is moved left by half its
  // own width, one at 100% by its full width.
  const ticks = axisTicks(totalSec).map((at) => ({ at, left: `${markOffsetPct(at, totalSec)}%` }));
  // The negative margin and the equal padding cancel out, leaving a strip on both sides where
  // marks at the very ends can overhang without being clipped. Transitions are drawn twice: as a
  // faint backdrop behind the groups, which reacts to nothing, and as inspectable segments in a
  // row of their own if the plan allows it. The axis labels lie outside the inner box, so the grid
  // lines end above them.
  return (
    <div className="-mx-2 overflow-x-auto overflow-y-hidden px-2">
      <div
        className="relative"
        style={{ marginLeft: plan.gutterPx, minWidth: plotMinWidthPx(totalSec) }}
      >
        <div className="relative">
          {ticks.map(({ at, left }) => (
            <div key={at} className="absolute inset-y-0 w-px bg-hairline/60" style={{ left }} />
          ))}
          {transitions.map((span) => (
            <div
              key={span.startSec}
              className={cn('absolute inset-y-0 opacity-30', HATCH)}
              style={spanStyle(span, totalSec)}
            />
          ))}
          {model.groups.slice(0, plan.visibleGroupCount).map((group) => (
            <GroupBlock key={group.id} group={group} {...plot} />
          ))}
          {plan.showTransitionRow && (
            <div className="relative" style={{ height: TIMELINE_ROW_PX.transitionRow }}>
              {transitions.map((target) => (
                <SpanSegment
                  key={target.startSec}
                  subject={{ kind: 'transition', target }}
                  plot={plot}
                  className={cn('inset-y-0', HATCH)}
                />
              ))}
            </div>
          )}
          {pulse}
        </div>
        {plan.showAxisLabels && (
          <div className="figures relative h-4.5 border-hairline border-t text-foreground-subtle">
            {ticks.map(({ at, left }) => (
              // Shifted by its own share of the axis, so that the outer labels stay inside.
              <span
                key={at}
                className="absolute whitespace-nowrap"
                style={{ left, translate: `-${left}` }}
              >
                {at === 0 ? 0 : tickLabel(at)}
              </span>
            ))}
          </div>
        )}
      </div>
    </div>
  );
}

/**
 * The label goes either on its own row, pushed right to where the group starts, or into the
 * gutter. In the gutter, right-full puts it left of the box, inside the margin that TimelinePlot
 * sets to the same gutterPx.
 */
function GroupBlock({ group, ...plot }: PlotProps & { group: TimelineGroup }) {
  const { model, plan } = plot;
  const label = useTimelineTexts().named(groupLabel(group));
  return (
    <div className="relative" style={{ paddingBottom: TIMELINE_ROW_PX.groupGap }}>
      {plan.labelsOnOwnRow ? (
        <div className="flex items-center" style={{ height: TIMELINE_ROW_PX.groupLabel }}>
          {/* Gives way when the label would run past the right edge. */}
          <span style={{ width: `${markOffsetPct(group.startSec, model.totalSec)}%` }} />
          <span className="max-w-full shrink-0 truncate">{label}</span>
        </div>
      ) : (
        <span
          title={label}
          className="absolute -top-0.5 right-full truncate pr-2 leading-3.5"
          style={{ width: plan.gutterPx }}
        >
          {label}
        </span>
      )}
      {group.tracks.map((track) => (
        <Lane key={track.id} track={track} {...plot} />
      ))}
    </div>
  );
}

/**
 * Rests come before marks in the markup, so a mark is painted over a rest it touches. The marks
 * are very thin, and the after pseudo-element widens the area that reacts to the pointer: at the
 * default spacing, 3 px plus 4 px on each side makes 11 px.
 */
function Lane({ track, ...plot }: PlotProps & { track: TimelineTrack }) {
  const { totalSec } = plot.model;
  return (
    <div className="relative" style={{ height: plot.plan.lanePx }}>
      <div className="absolute top-1/2 h-px bg-hairline" style={spanStyle(track, totalSec)} />
      {track.rests.map((target) => (
        <SpanSegment
          key={target.set.id}
          subject={{ kind: 'rest', target }}
          plot={plot}
          className={cn('inset-y-0.75', REST_FILL)}
        />
      ))}
      {track.marks.map((target) => (
        <Segment
          key={target.key}
          subject={{ kind: 'set', target }}
          plot={plot}
          style={{ left: `${markOffsetPct(target.atSec, totalSec)}%` }}
          className={cn(
            'inset-y-px w-0.75 -translate-x-1/2 rounded-full ring-1 ring-surface-1 after:absolute after:-inset-x-1 after:inset-y-0 data-active:inset-y-0 data-active:w-1.25',
            target.set.status === 'skipped' ? 'bg-foreground-subtle' : 'bg-accent',
          )}
        />
      ))}
    </div>
  );
}

/**
 * The type parameter lets SpanSegment accept a narrower subject, while Segment takes any kind.
 */
interface SegmentProps<Subject = Inspected> extends ComponentProps<'button'> {
  subject: Subject;
  plot: PlotProps;
}

/**
 * Excluding sets guarantees that the target is a span and that LABEL_FROM_PCT has an entry for its
 * kind.
 */
function SpanSegment({ className, ...segment }: SegmentProps<Exclude<Inspected, { kind: 'set' }>>) {
  const { kind, target } = segment.subject;
  const { model, plan } = segment.plot;
  // The comparison is strict: a rest at exactly 12 percent gets no duration, one at 12.5 does.
  // Labels also need the plan that puts group names on their own row.
  const hasLabel =
    plan.labelsOnOwnRow && spanGeometry(target, model.totalSec).widthPct > LABEL_FROM_PCT[kind];
  // The minimum width keeps a very short span visible and within reach of the pointer.
  return (
    <Segment
      {...segment}
      style={spanStyle(target, model.totalSec)}
      className={cn(
        'figures flex min-w-0.5 items-center justify-center leading-none data-active:ring-1 data-active:ring-edge',
        className,
      )}
    >
      {hasLabel && formatRest(target.seconds)}
    </Segment>
  );
}

/**
 * Taking subject and plot out of the props keeps them from being spread onto the DOM button. The
 * fixed attributes follow the spread, so a caller cannot replace them.
 */
function Segment({ subject, plot: { inspected, onInspect }, className, ...button }: SegmentProps) {
  const title = useTimelineTexts().titleOf(subject);
  const enter = () => onInspect(subject);
  const leave = () => onInspect(null);
  // Active is decided by object identity, so the inspected target must come from the same model
  // that is being drawn. Turning false into undefined removes the attribute altogether; the
  // data-active styles match on its presence, and "false" would trigger them too.
  return (
    <button
      {...button}
      type="button"
      title={title}
      aria-label={title}
      data-active={inspected?.target === subject.target || undefined}
      onPointerEnter={enter}
      onPointerLeave={leave}
      onFocus={enter}
      onBlur={leave}
      className={cn('absolute cursor-default', className)}
    />
  );
}

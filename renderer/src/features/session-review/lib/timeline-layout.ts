/** How densely a timeline is drawn in the room it has, and where things are on its axis. */
import { clamp, sum } from '@shared/core/numbers';
import type { SessionTimelineModel, Span } from './timeline-model';

export const TIMELINE_ROW_PX = {
  groupLabel: 15,
  groupGap: 4,
  transitionRow: 12,
  hrLane: 20,
  hrNote: 13,
} as const;
export const TIMELINE_LANE_PX = { full: 16, compact: 10, minimal: 10 } as const;
/** Header, axis and inspector, as far as a tier has them. */
const CHROME_PX = { full: 58, compact: 33, minimal: 30 } as const;
const TIMELINE_GUTTER_PX = 72;
/** The tables below keep the other half. */
const TIMELINE_MAX_SURFACE_SHARE = 0.5;
/** Keeps sets that are a minute apart separable; a long session scrolls sideways. */
const MIN_PX_PER_MINUTE = 4;
const TICK_STEPS_SEC = [15, 30, 60, 120, 300, 600, 900, 1800, 3600];
const LONGEST_TICK_STEP_SEC = 7200;

type Tier = keyof typeof CHROME_PX;

export interface TimelineShape {
  readonly groupLaneCounts: readonly number[];
  readonly hasTransitions: boolean;
  readonly hasHrNote?: boolean;
}

export const timelineShape = ({ groups, transitions }: SessionTimelineModel): TimelineShape => ({
  groupLaneCounts: groups.map(({ tracks }) => tracks.length),
  hasTransitions: transitions.length > 0,
});

/** 0 means unmeasured, and so unbounded. */
export const timelineBudgetPx = (surfacePx: number): number =>
  Number.isFinite(surfacePx) && surfacePx > 0 ? surfacePx * TIMELINE_MAX_SURFACE_SHARE : 0;

function planOf(shape: TimelineShape, tier: Tier, visibleGroupCount: number) {
  const { groupLaneCounts, hasTransitions, hasHrNote = false } = shape;
  const isFull = tier === 'full';
  const lanePx = TIMELINE_LANE_PX[tier];
  const showTransitionRow = isFull && hasTransitions;
  const showHrCurve = hasHrNote && tier !== 'minimal';
  const blockPx = (lanes: number) =>
    (isFull ? TIMELINE_ROW_PX.groupLabel : 0) + lanes * lanePx + TIMELINE_ROW_PX.groupGap;
  return {
    tier: visibleGroupCount > 0 ? tier : ('none' as const),
    visibleGroupCount,
    hiddenGroupCount: groupLaneCounts.length - visibleGroupCount,
    hiddenLaneCount: sum(groupLaneCounts.slice(visibleGroupCount)),
    gutterPx: isFull ? 0 : TIMELINE_GUTTER_PX,
    lanePx,
    labelsOnOwnRow: isFull,
    showLegend: isFull,
    showInspector: isFull,
    showAxisLabels: tier !== 'minimal',
    showTransitionRow,
    showHrCurve,
    estimatedHeightPx: sum([
      CHROME_PX[tier],
      showTransitionRow ? TIMELINE_ROW_PX.transitionRow : 0,
      showHrCurve ? TIMELINE_ROW_PX.hrLane : 0,
      hasHrNote ? TIMELINE_ROW_PX.hrNote : 0,
      ...groupLaneCounts.slice(0, visibleGroupCount).map(blockPx),
    ]),
  };
}

export type TimelineDensityPlan = ReturnType<typeof planOf>;

/** The richest plan that fits. Only `minimal` leaves groups out, always whole and from the end. */
export function planTimelineDensity(shape: TimelineShape, budgetPx: number): TimelineDensityPlan {
  const count = shape.groupLaneCounts.length;
  const candidates = [
    planOf(shape, 'full', count),
    planOf(shape, 'compact', count),
    ...shape.groupLaneCounts.map((_, hidden) => planOf(shape, 'minimal', count - hidden)),
  ];
  const room = budgetPx > 0 ? budgetPx : Number.POSITIVE_INFINITY;
  return candidates.find((plan) => plan.estimatedHeightPx <= room) ?? planOf(shape, 'minimal', 0);
}

export const plotMinWidthPx = (totalSec: number): number => (totalSec / 60) * MIN_PX_PER_MINUTE;

/** Marks, spans, ticks and the pulse all go through this, so none can drift from the others. */
export const markOffsetPct = (atSec: number, totalSec: number): number =>
  totalSec > 0 ? (clamp(atSec, 0, totalSec) / totalSec) * 100 : 0;

export function spanGeometry({ startSec, endSec }: Span, totalSec: number) {
  const leftPct = markOffsetPct(startSec, totalSec);
  return { leftPct, widthPct: Math.max(0, markOffsetPct(endSec, totalSec) - leftPct) };
}

export function axisTicks(totalSec: number, target = 6): number[] {
  if (!(totalSec > 0)) return [];
  const ideal = totalSec / Math.max(1, target);
  const step = TICK_STEPS_SEC.find((each) => each >= ideal) ?? LONGEST_TICK_STEP_SEC;
  return Array.from({ length: Math.floor(totalSec / step) + 1 }, (_, index) => index * step);
}

/** A session's sets, rests and changeovers on one time axis, in seconds from its origin. */
import type {
  SessionDetailExercise,
  SessionDetailSet,
  SessionDetailSummary,
} from '@shared/activity/activity-detail';
import { groupBy } from '@shared/core/group-by';
import { instantMs } from '@shared/days/client-day';

/**
 * Both ends count from the model's t0Ms, not from the epoch.
 */
export interface Span {
  readonly startSec: number;
  readonly endSec: number;
}

export interface TimelineSetMark {
  readonly key: string;
  readonly atSec: number;
  readonly set: SessionDetailSet;
}

export interface TimelineRestSpan extends Span {
  readonly seconds: number;
  /** The set that follows the rest. */
  readonly set: SessionDetailSet;
}

export interface TimelineTrack extends Span {
  readonly id: string;
  readonly name: string;
  /**
   * In the order of the exercise's sets, which need not be the order of time.
   */
  readonly marks: readonly TimelineSetMark[];
  readonly rests: readonly TimelineRestSpan[];
}

/** One exercise, or the members of a superset. */
export interface TimelineGroup extends Span {
  /**
   * Prefixed with `ss:` or `ex:`, so a superset and an exercise with equal ids stay apart.
   */
  readonly id: string;
  readonly tracks: readonly TimelineTrack[];
}

export interface TimelineTransitionSpan extends Span {
  readonly seconds: number;
  readonly fromLabel: string;
  readonly toLabel: string;
}

export interface SessionTimelineModel {
  /**
   * The start of the session window if that encloses the timed sets, otherwise the first timed
   * set.
   */
  readonly t0Ms: number;
  readonly totalSec: number;
  /** Null without a session window. */
  readonly leadInSec: number | null;
  readonly trailOutSec: number | null;
  readonly groups: readonly TimelineGroup[];
  /**
   * Can be fewer than the groups less one, as groups that overlap have no changeover between them.
   */
  readonly transitions: readonly TimelineTransitionSpan[];
  readonly placedSetCount: number;
  readonly unplacedSetCount: number;
}

export interface TimelineUnavailable {
  readonly unavailable: 'no-sets' | 'no-timestamps' | 'no-span';
  readonly unplacedSetCount: number;
}

/**
 * An empty name becomes an empty array, which flatMap drops, so no stray ' / ' is left.
 */
export const groupLabel = ({ tracks }: TimelineGroup): string =>
  tracks.flatMap(({ name }) => name || []).join(' / ');

/**
 * Pairs each item with the next one: [a, b, c] gives [a, b] and [b, c], and fewer than two items
 * give nothing.
 */
const neighbours = <T>(items: readonly T[]): [T, T][] =>
  items.flatMap((item, index): [T, T][] => {
    const next = items[index + 1];
    return next === undefined ? [] : [[item, next]];
  });

/** Nothing for times out of order or overlapping: a clamped 0 would invent a pause. */
const gap = (startSec: number, endSec: number) =>
  endSec < startSec ? [] : [{ startSec, endSec, seconds: endSec - startSec }];

/**
 * Needs at least one mark, since Math.min of nothing is Infinity; both callers check first. It
 * takes the extremes because the first and last marks need not be the earliest and latest.
 */
function spanOf(marks: readonly TimelineSetMark[]): Span {
  const times = marks.map(({ atSec }) => atSec);
  return { startSec: Math.min(...times), endSec: Math.max(...times) };
}

/**
 * Returns an array of one track, or an empty one without timed sets, so that callers can flatMap
 * the absent ones away.
 */
function trackOf({ id, name, sets }: SessionDetailExercise, t0Ms: number): TimelineTrack[] {
  const marks = sets.flatMap((set) => {
    const atMs = instantMs(set.completed_at);
    return atMs === null ? [] : { key: `${id}:${set.id}`, atSec: (atMs - t0Ms) / 1000, set };
  });
  // Works on the marks, so untimed sets are already gone: sets at 0, null and 200 give one rest of
  // 200 s, held by the last set.
  const rests = neighbours(marks).flatMap(([before, { atSec, set }]) =>
    gap(before.atSec, atSec).map((rest) => ({ ...rest, set })),
  );
  return marks.length === 0 ? [] : [{ id, name, marks, rests, ...spanOf(marks) }];
}

function groupsOf(exercises: readonly SessionDetailExercise[], t0Ms: number): TimelineGroup[] {
  const blocks = groupBy(exercises, ({ id, superset_id }) =>
    superset_id ? `ss:${superset_id}` : `ex:${id}`,
  );
  // Groups without a timed set are dropped here, before transitions are formed, so a changeover
  // joins the groups on either side of them.
  return [...blocks].flatMap(([id, members]) => {
    const tracks = members.flatMap((exercise) => trackOf(exercise, t0Ms));
    return tracks.length === 0
      ? []
      : { id, tracks, ...spanOf(tracks.flatMap(({ marks }) => marks)) };
  });
}

/**
 * Without a usable axis the result is a reason, not an empty model, and callers must tell the two
 * apart. The checks run in order: no sets, no times, then no length.
 */
export function buildSessionTimeline(
  exercises: readonly SessionDetailExercise[],
  summary?: Pick<SessionDetailSummary, 'started_at' | 'completed_at'> | null,
): SessionTimelineModel | TimelineUnavailable {
  const sets = exercises.flatMap((exercise) => exercise.sets);
  const instants = sets.flatMap((set) => instantMs(set.completed_at) ?? []);
  const unplacedSetCount = sets.length - instants.length;
  if (sets.length === 0) return { unavailable: 'no-sets', unplacedSetCount };
  if (instants.length === 0) return { unavailable: 'no-timestamps', unplacedSetCount };

  const [first, last] = [Math.min(...instants), Math.max(...instants)];
  const [start, end] = [instantMs(summary?.started_at), instantMs(summary?.completed_at)];
  // The window counts whole or not at all. If one end is missing or cuts off a set, both are
  // ignored; sets from 300 to 700 with a window of 350 to 600 give an axis of 400 s.
  const hasWindow = start !== null && end !== null && start <= first && last <= end;
  const [t0Ms, t1Ms] = hasWindow ? [start, end] : [first, last];
  // A single timed set has no length of its own, but passes inside a longer window. Past this line
  // totalSec is above 0, so positions can be divided by it.
  if (t1Ms <= t0Ms) return { unavailable: 'no-span', unplacedSetCount };

  const groups = groupsOf(exercises, t0Ms);
  return {
    t0Ms,
    totalSec: (t1Ms - t0Ms) / 1000,
    leadInSec: hasWindow ? (first - t0Ms) / 1000 : null,
    trailOutSec: hasWindow ? (t1Ms - last) / 1000 : null,
    groups,
    transitions: neighbours(groups).flatMap(([from, to]) =>
      gap(from.endSec, to.startSec).map((span) => ({
        ...span,
        fromLabel: groupLabel(from),
        toLabel: groupLabel(to),
      })),
    ),
    placedSetCount: instants.length,
    unplacedSetCount,
  };
}

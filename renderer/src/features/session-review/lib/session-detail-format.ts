/** How a performed set is written. What isn't stored is a dash, and a stored 0 is 0. */

import type { SessionDetailExercise, SessionDetailSet } from '@shared/activity/activity-detail';
import { groupBy } from '@shared/core/group-by';
import { isOneOf } from '@shared/core/guards';
import { MINUTE_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import { formatHoursMinutes, formatMinutesSeconds } from '@shared/text/clock-text';
import { joinFacts } from '@shared/text/join-facts';
import { formatPace } from '@shared/training/activity-units';
import { DIAL_UNITS } from '@shared/training/load-units';
import { metricFieldDef } from '@shared/training/metric-fields';
import { describePlannedMetrics } from '@shared/training/planned-metrics';
import { formatTime, formatUpTo, formatWeight, NO_VALUE, type UnitSystem } from '@/lib/format';

type Figure = number | null;

/** The reader's units, and words for the loads that aren't weights and the figures without a unit. */
export interface SetWords {
  readonly units?: UnitSystem;
  readonly plate: string;
  readonly level: string;
  metric(key: string): string;
}

export const trimNum = (value: Figure): string | null =>
  value === null ? null : formatUpTo(value, 2);

/** A machine's own scale has its own word; every other load is stored in kilograms. */
const loadText = (load: number, unit: string | null, words?: SetWords): string =>
  isOneOf(DIAL_UNITS, unit)
    ? `${trimNum(load)} ${words?.[unit]}`
    : formatWeight(load, 2, NO_VALUE, words?.units);

/** "8 × 60 kg" */
export function formatSetSide(reps: Figure, weight: Figure, unit: string | null, words: SetWords) {
  if (reps === null && weight === null) return NO_VALUE;
  const load = weight === null ? NO_VALUE : loadText(weight, unit, words);
  return `${trimNum(reps) ?? NO_VALUE} × ${load}`;
}

/** "45s", "400 m": a unit says what is measured, so only a figure without one is named. */
const metricTexts = (metrics: SessionDetailSet['actual_metrics'], words: SetWords): string[] =>
  describePlannedMetrics(
    metrics,
    (key) => (metricFieldDef(key)?.unit ? '' : words.metric(key)),
    (key, value, unit) => {
      if (key === 'duration') return { value: formatRest(value) ?? NO_VALUE };
      if (key === 'pace') return { value: formatPace(value), unit: '/km' };
      return { value: trimNum(value) ?? NO_VALUE, unit };
    },
  ).map((text) => text.trim());

/** A hold has no load and is done once, so its duration alone says it all. */
const isHold = (set: SessionDetailSet, side: 'planned' | 'actual'): boolean =>
  Boolean(set[`${side}_metrics`]) &&
  set[`${side}_weight_kg`] === null &&
  (set[`${side}_reps`] ?? 0) <= 1;

const formatSide = (set: SessionDetailSet, side: 'planned' | 'actual', words: SetWords): string =>
  joinFacts(
    !isHold(set, side) &&
      formatSetSide(set[`${side}_reps`], set[`${side}_weight_kg`], set.load_display_unit, words),
    ...metricTexts(set[`${side}_metrics`], words),
  );

export const plannedSide = (set: SessionDetailSet, words: SetWords): string =>
  formatSide(set, 'planned', words);

export const actualSide = (set: SessionDetailSet, words: SetWords): string =>
  formatSide(set, 'actual', words);

export const formatRpe = (rpe: Figure): string | null =>
  rpe === null ? null : `RPE ${trimNum(rpe)}`;

/** "45s", "2:30" */
export function formatRest(seconds: Figure): string | null {
  if (seconds === null || seconds < 0) return null;
  const whole = Math.round(seconds);
  return whole < 60 ? `${whole}s` : formatMinutesSeconds(whole);
}

export const formatClock = (instant: string | null, timezone?: string): string | null =>
  instantMs(instant) === null ? null : formatTime(instant, '', timezone);

/** "47m", "1h 02m" */
export function formatSpan(start: string | null, end: string | null): string | null {
  const [from, to] = [instantMs(start), instantMs(end)];
  if (from === null || to === null || to < from) return null;
  return formatHoursMinutes((to - from) / MINUTE_MS);
}

export type DeltaSide = 'over' | 'under' | 'exact';

/** By the stored variances, never recomputed. Where they disagree, the weight decides. */
export function deltaSide(set: SessionDetailSet) {
  const { reps_variance: reps, weight_variance_kg: weight } = set;
  // One repetition of one is not yet a hold as long as prescribed.
  if ((reps === null && weight === null) || isHold(set, 'actual')) return null;
  const decisive = weight || reps || 0;
  if (decisive === 0) return 'exact';
  return decisive > 0 ? 'over' : 'under';
}

/** "+2 / +2,5 kg"; a part that is 0 is left out. */
export function formatDelta(set: SessionDetailSet, words: SetWords): string | null {
  if (deltaSide(set) === null) return null;
  const { reps_variance: reps, weight_variance_kg: weight, load_display_unit: unit } = set;
  const sign = (value: number) => (value > 0 ? '+' : '-');
  const parts = [
    reps && `${sign(reps)}${trimNum(Math.abs(reps))}`,
    weight && `${sign(weight)}${loadText(Math.abs(weight), unit, words)}`,
  ];
  return parts.filter(Boolean).join(' / ') || '=';
}

const DELTA_TONES = {
  over: 'text-info-ink',
  under: 'text-purple-ink',
  exact: 'text-foreground-muted',
} as const;

/** A direction, never a judgement. */
export const deltaTone = (side: DeltaSide | null): string =>
  side ? DELTA_TONES[side] : 'text-foreground-subtle';

const SET_FLAGS = ['warmup', 'dropset', 'rest_pause', 'failure'] as const;

export const setFlags = (set: SessionDetailSet) => SET_FLAGS.filter((flag) => set[`is_${flag}`]);

const letterAt = (index: number): string =>
  (index >= 26 ? letterAt(Math.floor(index / 26) - 1) : '') +
  String.fromCharCode(65 + (index % 26));

/** A letter by superset id, in order of appearance. One exercise alone is not a superset. */
export const supersetLabels = (exercises: readonly SessionDetailExercise[]) =>
  new Map(
    [...groupBy(exercises, ({ superset_id }) => superset_id)]
      .filter(([id, members]) => id !== null && members.length > 1)
      .map(([id], index) => [id, letterAt(index)]),
  );

/** For the whole session, so that all of its tables have the same columns. */
export function usedSetColumns(exercises: readonly SessionDetailExercise[]) {
  const sets = exercises.flatMap((exercise) => exercise.sets);
  const anyHas = (...fields: (keyof SessionDetailSet)[]) =>
    sets.some((set) => fields.some((field) => set[field] !== null && set[field] !== ''));
  return {
    planned: anyHas('planned_reps', 'planned_weight_kg', 'planned_metrics'),
    delta: anyHas('reps_variance', 'weight_variance_kg'),
    rpe: anyHas('planned_rpe', 'actual_rpe'),
    tempo: anyHas('planned_tempo'),
    rest: anyHas('derived_rest_seconds', 'planned_rest_seconds'),
    clock: anyHas('completed_at'),
  };
}

export type SetColumns = ReturnType<typeof usedSetColumns>;

export const hasSecondaryRow = (set: SessionDetailSet): boolean =>
  Boolean(set.notes || set.video_media_id);

/** What was really moved, such as body weight plus a belt: "63 kg", "≥ 63 kg". */
export function formatDerivedLoad(
  { effective_load_kg: load, load_basis: basis }: SessionDetailSet,
  words?: SetWords,
) {
  if (load === null || (basis !== 'known' && basis !== 'lower_bound')) return null;
  return `${basis === 'lower_bound' ? '≥ ' : ''}${loadText(load, null, words)}`;
}

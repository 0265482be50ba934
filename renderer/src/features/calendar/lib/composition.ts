/** What the composers of the calendar's events share. */

import { type ClientCalendar, isCoached, isJudged } from '@shared/contracts/client-calendar';
import { asRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { clock } from '@shared/days/time-of-day';
import type { TFunction } from 'i18next';
import type { MetricCaptions } from '@/features/cockpit/hooks/use-metric-captions';
import { formatTime } from '@/lib/format';
import type { DayOutcome, DetailLine } from './calendar-event';
import type { CalendarRows, DayRange } from './calendar-reads';

export interface Composition extends CalendarRows, DayRange, ClientCalendar {
  readonly clientId: string;
  /** On whose clock the client's sessions and answers are shown; the viewer's when absent. */
  readonly clockZone?: string | undefined;
  /** In which notes and measurements are shown; this machine's when absent. */
  readonly viewerZone?: string | undefined;
  readonly t: TFunction;
  readonly locale: string;
  readonly metricOf: MetricCaptions;
}

type Override = CalendarRows['overrides'][number];

export function planStatus(override: Override | undefined) {
  if (override?.mode === 'skip') return 'skipped';
  return override?.mode === 'replace' ? 'replaced' : 'planned';
}

/** The outcome of something that was due. What is done on a skipped day was asked of nobody. */
export function outcomeOf(
  input: Composition,
  day: string,
  isDone: boolean,
  override?: Override,
): DayOutcome {
  if (override?.mode === 'skip') return 'excused';
  if (day < input.today && !isCoached(input, day)) return 'unasked';
  if (isDone) return 'hit';
  return day < input.today && isJudged(input, day) ? 'miss' : 'pending';
}

export const overrideText = ({ t }: Composition, override: Override | undefined) =>
  override &&
  (override.note ||
    (override.mode !== 'note' && t(`enums.calendarEventStatus.${planStatus(override)}`)));

/** The sets of what the plan has exchanged since are asked of nobody. */
export function adjustsSets(
  { plannedExercises }: Composition,
  override: Override | undefined,
  workoutId?: string,
): boolean {
  const sets = asRecord(jsonRecord(override?.payload).workout_prescriptions);
  const ofWorkouts = workoutId === undefined ? Object.values(sets) : [sets[workoutId]];
  return plannedExercises.some(({ id }) => ofWorkouts.some((ofDay) => id in asRecord(ofDay)));
}

/** Of a stored time of day, or of an instant in a zone. */
export const hhmm = (value: string | null | undefined, zone?: string): string | undefined =>
  (value?.includes('T') ? formatTime(value, '', zone) : clock(value)) || undefined;

type LineName =
  | 'workout'
  | 'doneOn'
  | 'insteadOf'
  | 'plan'
  | 'exercises'
  | 'targets'
  | 'time'
  | 'note'
  | 'override'
  | 'calories'
  | 'protein'
  | 'carbs'
  | 'fat'
  | 'value';

/** Leaves out what has no value. */
export const detailLines = (
  { t }: Composition,
  values: readonly (readonly [LineName, string | number | false | null | undefined])[],
): DetailLine[] =>
  values.flatMap(([name, value]) =>
    value ? { label: t(`clients.calendar.detail.${name}`), value: `${value}` } : [],
  );

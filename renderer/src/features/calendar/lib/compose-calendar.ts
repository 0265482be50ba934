import { workoutExceptions } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { formOnDay } from '@shared/days/past-rows';
import {
  type CalendarDayTone,
  type CalendarEvent,
  dayToneFrom,
  LEGEND_CATEGORIES,
} from './calendar-event';
import { habitEvents, plainEvents, surveyEvents } from './care-events';
import type { Composition } from './composition';
import { nutritionEvents, supplementEvents } from './intake-events';
import { workoutEvents } from './workout-events';

export interface CalendarDay {
  readonly events: readonly CalendarEvent[];
  readonly tone: CalendarDayTone | null;
}

const COMPOSERS = [
  workoutEvents,
  nutritionEvents,
  supplementEvents,
  surveyEvents,
  habitEvents,
  plainEvents,
];

/** A day on which all else is excused isn't missed because of a habit, which nobody can skip. */
function toneOf(events: readonly CalendarEvent[]): CalendarDayTone | null {
  const outcomesOf = (some: readonly CalendarEvent[]) =>
    some.flatMap(({ outcomes }) => outcomes ?? []);
  const others = outcomesOf(events.filter(({ category }) => category !== 'habit'));
  const isExcused = others.length > 0 && others.every((outcome) => outcome === 'excused');
  return dayToneFrom(isExcused ? others : outcomesOf(events));
}

const rank = ({ category }: CalendarEvent) => LEGEND_CATEGORIES.indexOf(category);

/** An exception that names a deleted workout changes nothing, here and on the client's phone. */
const withoutVoid = ({ overrides, workouts }: Composition) =>
  overrides.filter((row) =>
    [...workoutExceptions([row]).replacements].every(([day, id]) => formOnDay(workouts, id, day)),
  );

/** Plans and facts by day key; a day without any is absent. */
export function composeCalendar(given: Composition): ReadonlyMap<string, CalendarDay> {
  const input = { ...given, overrides: withoutVoid(given) };
  const events = COMPOSERS.flatMap((compose) => compose(input))
    .filter(({ dayKey }) => input.from <= dayKey && dayKey <= input.to)
    .sort((a, b) => rank(a) - rank(b) || (a.time ?? '').localeCompare(b.time ?? ''));
  return new Map(
    [...groupBy(events, ({ dayKey }) => dayKey)].map(([day, own]) => [
      day,
      { events: own, tone: toneOf(own) },
    ]),
  );
}

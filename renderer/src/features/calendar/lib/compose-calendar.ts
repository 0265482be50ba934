import {
  DAY_OVERRIDE_FEATURES,
  type DayOverrideFeature,
  exceptionsByDay,
  replacementId,
} from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { formOnDay } from '@shared/days/past-rows';
import type { SupplementPlanFields } from '@shared/supplements/dose-slots';
import { runsOn } from '@/features/day-overrides/lib/replace-payload';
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

/** By title at last: the mirror's order is another on each computer. */
const inOrder = (a: CalendarEvent, b: CalendarEvent) =>
  rank(a) - rank(b) || (a.time ?? '').localeCompare(b.time ?? '') || a.title.localeCompare(b.title);

/**
 * Of two exceptions for one day the later one holds. Where the replacement is missing, the client's phone
 * shows the plan again, but no doses. The day's exception says why.
 */
function inEffect(input: Composition): Composition['overrides'] {
  const replacements: Readonly<Record<DayOverrideFeature, readonly SupplementPlanFields[]>> = {
    workout: input.workouts,
    nutrition: input.nutritionPlans,
    supplement: input.supplementPlans,
    survey: input.surveys,
  };
  const latest = DAY_OVERRIDE_FEATURES.flatMap((feature) =>
    [...exceptionsByDay(input.overrides, feature)].map(([day, row]) => {
      const id = row.feature && replacementId(row, feature);
      const form = id && formOnDay(replacements[feature], id, day);
      if (!id || (form && runsOn(feature, form, day, input.timeZone))) return row;
      const note = row.note || input.t('workouts.overrides.state.gone');
      return { ...row, note, ...(feature !== 'supplement' && { mode: 'note' }) };
    }),
  );
  return [...new Set(latest)];
}

/** Plans and facts by day key; a day without any is absent. */
export function composeCalendar(given: Composition): ReadonlyMap<string, CalendarDay> {
  const input = { ...given, overrides: inEffect(given) };
  const events = COMPOSERS.flatMap((compose) => compose(input))
    .filter(({ dayKey }) => input.from <= dayKey && dayKey <= input.to)
    .sort(inOrder);
  return new Map(
    [...groupBy(events, ({ dayKey }) => dayKey)].map(([day, own]) => [
      day,
      { events: own, tone: toneOf(own) },
    ]),
  );
}

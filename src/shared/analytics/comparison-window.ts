/** The days of a chosen period, and of the period that it is compared with. */
import { addDays, dateOnly, dayCount, earlierDay, isoMonday } from '../days/civil-day';
import type { ComparisonPeriod } from '../days/timeframe';
import type { RowFields } from '../sdk/table-row';

export type PhaseFields = RowFields<
  'phases',
  'id' | 'start_date' | 'end_date' | 'is_template' | 'deleted_at'
>;

export interface ComparisonWindow {
  readonly period: ComparisonPeriod;
  readonly start: string;
  readonly end: string;
  readonly today: string;
  /**
   * Null together with `prevEnd`, and `prevLength` is then 0.
   */
  readonly prevStart: string | null;
  readonly prevEnd: string | null;
  /**
   * Set only for a phase that has an earlier one; the other periods are compared with plain days.
   */
  readonly previousPhaseId: string | null;
  /** 0 or less for an empty window, which has no previous one. */
  readonly length: number;
  /**
   * Equals `length` except for phases, where the previous one keeps its own duration, so totals of
   * the two may need scaling.
   */
  readonly prevLength: number;
}

interface DayRange {
  readonly start: string;
  readonly end: string;
}

interface Ranges extends DayRange {
  readonly previous: (DayRange & { readonly phaseId?: string }) | null;
}

/**
 * The empty text stands for a missing start, and `takesPart` shuts such phases out before their
 * ranges are built.
 */
const startOf = (phase: PhaseFields): string => dateOnly(phase.start_date) ?? '';

const takesPart = (phase: PhaseFields): boolean =>
  !phase.is_template && !phase.deleted_at && startOf(phase) !== '';

/** An open phase ends today. */
export const resolvedPhaseEnd = (phase: Pick<PhaseFields, 'end_date'>, today: string): string =>
  dateOnly(phase.end_date) ?? today;

/**
 * Days still to come don't count: a phase planned beyond today is cut at today, and one that
 * hasn't begun ends before its start, which makes the window empty.
 */
export const phaseWindowEnd = (phase: Pick<PhaseFields, 'end_date'>, today: string): string =>
  earlierDay(resolvedPhaseEnd(phase, today), today);

/** The phase that ended last before this one began. */
export function previousPhaseOf<Phase extends PhaseFields>(
  current: PhaseFields,
  phases: readonly Phase[],
  today: string,
): Phase | null {
  const endOf = (phase: Phase) => resolvedPhaseEnd(phase, today);
  // Day keys sort as text in order of time. The end must lie strictly before the start, so a phase
  // that ends on the day this one begins doesn't qualify. Ties on the end go to the later start,
  // then to the smaller id, so the input order doesn't matter.
  const [previous] = phases
    .filter(
      (phase) => phase.id !== current.id && takesPart(phase) && endOf(phase) < startOf(current),
    )
    .sort(
      (a, b) =>
        endOf(b).localeCompare(endOf(a)) ||
        startOf(b).localeCompare(startOf(a)) ||
        (a.id < b.id ? -1 : 1),
    );
  return previous ?? null;
}

/** A range beside the equally long one that is so many days earlier. */
const besideEarlier = (start: string, end: string, days = dayCount(start, end)): Ranges => ({
  start,
  end,
  previous: { start: addDays(start, -days), end: addDays(end, -days) },
});

function phaseRanges(phaseId: string, today: string, phases: readonly PhaseFields[]): Ranges {
  const rangeOf = (phase: PhaseFields) => ({
    start: startOf(phase),
    end: phaseWindowEnd(phase, today),
  });
  const current = phases.find((phase) => phase.id === phaseId && takesPart(phase));
  // Ending the day before it starts gives a length of 0, the mark of an empty window.
  if (!current) return { start: today, end: addDays(today, -1), previous: null };
  const previous = previousPhaseOf(current, phases, today);
  return {
    ...rangeOf(current),
    previous: previous && { ...rangeOf(previous), phaseId: previous.id },
  };
}

function rangesOf(period: ComparisonPeriod, today: string, phases: readonly PhaseFields[]): Ranges {
  switch (period.type) {
    case 'rolling':
      // Today is included: 7 days reach from six days ago to today, and 7.9 is floored to the
      // same. Anything below 1 leaves today alone.
      return besideEarlier(
        addDays(today, period.days >= 1 ? 1 - Math.floor(period.days) : 0),
        today,
      );
    case 'iso_week': {
      // A week in progress is compared with the same weekdays of the week before.
      const monday = isoMonday(addDays(today, -7 * (period.offset ?? 0)));
      // The 7 is needed because the default shift is the window's length: on a Wednesday, Monday
      // to Wednesday would move by 3 days, onto Friday to Sunday.
      return besideEarlier(monday, earlierDay(addDays(monday, 6), today), 7);
    }
    case 'phase':
      return phaseRanges(period.phaseId, today, phases);
    case 'custom':
      // Cut at today before the shift is measured: 11 to 20 June, seen on 15 June, is 5 days and
      // is compared with 6 to 10 June.
      return besideEarlier(period.from, earlierDay(period.to, today));
  }
}

export function resolveComparisonWindow(
  period: ComparisonPeriod,
  today: string,
  phases: readonly PhaseFields[] = [],
): ComparisonWindow {
  const { start, end, ...ranges } = rangesOf(period, today, phases);
  const length = dayCount(start, end);
  // `besideEarlier` builds a previous range even for an empty window, so it is dropped here for
  // all periods alike.
  const previous = length > 0 ? ranges.previous : null;
  return {
    period,
    start,
    end,
    today,
    prevStart: previous?.start ?? null,
    prevEnd: previous?.end ?? null,
    previousPhaseId: previous?.phaseId ?? null,
    length,
    prevLength: previous ? dayCount(previous.start, previous.end) : 0,
  };
}

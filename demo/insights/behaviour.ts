/*
 * Relates what a client did on one day to how the following day turned out. Each behaviour becomes
 * a map from day to whether it happened, and each target a map from day to value. Every behaviour
 * is then paired with every target that no missing consent withholds, by averaging the target over
 * the days after doing it and the days after not doing it. A withheld target yields no pairs but
 * stays in the list of targets.
 */
import { roundTo } from '@shared/core/numbers';
import { addDays, dateOnly } from '@shared/days/civil-day';
import type { BehaviourPair, InsightsBehaviourPayload } from '@shared/insights/behaviour';
import { scheduledDoses } from './doses';
import { dailyMeans, known, meanOf, minus, NO_NOTE } from './figures';
import { missingForRecovery, recoverySeries } from './recovery';
import type { Subject } from './subject';
import { completedSessions, workingSets } from './training-log';

const WINDOW_DAYS = 90;
/**
 * Applies to each side separately: 30 days with the behaviour and 4 without it are still not
 * enough.
 */
const MIN_DAYS = 5;
/** A finding is new until it would also have been there so many days ago. */
const NEW_DAYS = 7;

interface Behaviour {
  readonly names: Pick<BehaviourPair, 'variable_key' | 'variable_family' | 'variable_label'>;
  /** Only the days on which it could have happened. */
  readonly happened: ReadonlyMap<string, boolean>;
}

interface Target {
  readonly key: string;
  readonly unit: string;
  readonly decimals: number;
  readonly lag: string;
  readonly missing: readonly string[];
  readonly values: ReadonlyMap<string, number | null>;
}

function behaviours(subject: Subject): Behaviour[] {
  const days = subject.lastDays(WINDOW_DAYS).slice(0, -1);
  const trained = new Set(completedSessions(subject).map(({ day }) => day));
  const doses = scheduledDoses(subject, days);
  const dosed = new Set(doses.filter(({ isTaken }) => isTaken).map(({ day }) => day));
  // A row without a usable date becomes '' here, which matches no day, so it drops out.
  const completions = subject
    .rows('habit_completions')
    .filter((row) => days.includes(dateOnly(row.scheduled_date) ?? ''));
  const builtIn = (key: string) => ({
    variable_key: key,
    variable_family: key,
    variable_label: '',
  });
  // The maps differ in which days they hold: every day for workouts, only days with a scheduled
  // dose for supplements, and only days with a completion row for a habit. A day that is absent
  // counts on neither side. One taken dose is enough to make a supplement day true.
  const all: Behaviour[] = [
    { names: builtIn('workout'), happened: new Map(days.map((day) => [day, trained.has(day)])) },
    {
      names: builtIn('supplement_any'),
      happened: new Map(doses.map(({ day }) => [day, dosed.has(day)])),
    },
    ...subject.rows('habits').map(({ id, name }) => ({
      names: { variable_key: `habit:${id}`, variable_family: 'habit', variable_label: name ?? '' },
      happened: new Map(
        completions
          .filter((row) => row.habit_id === id)
          .map((row) => [dateOnly(row.scheduled_date) ?? '', row.status === 'completed']),
      ),
    })),
  ];
  // A behaviour that never happened is dropped. One that happened on all its days stays, but its
  // empty other side keeps the pair insufficient.
  return all.filter(({ happened }) => [...happened.values()].includes(true));
}

/**
 * Looks up the target one day after the behaviour, so a workout on Monday is judged by Tuesday's
 * value. A day whose next day has no value leaves the counts as well as the mean.
 */
function pairOf({ names, happened }: Behaviour, target: Target, today: string): BehaviourPair {
  const side = (did: boolean, until = today) =>
    known(
      [...happened].map(([day, was]) =>
        was === did && day < until ? target.values.get(addDays(day, 1)) : null,
      ),
    );
  // Counts both sides again up to an earlier day to tell whether a finding is new. With 6 days on
  // one side, 2 of them from the last week, only 4 remain at the earlier cut-off, so the finding
  // is new.
  const isEnough = (until: string) =>
    Math.min(side(true, until).length, side(false, until).length) >= MIN_DAYS;
  const [withIt, without, sufficient] = [side(true), side(false), isEnough(today)];
  // Both means are null unless both sides suffice. The difference is later taken from the rounded
  // means, so with no decimals 61.4 and 58.6 give 61 - 59 = 2, not 2.8.
  const [mean_with = null, mean_without = null] = [withIt, without].map((values) =>
    sufficient ? roundTo(meanOf(values) ?? 0, target.decimals) : null,
  );
  return {
    ...names,
    target_key: target.key,
    target_unit: target.unit,
    lag: target.lag,
    sufficient,
    mean_with,
    mean_without,
    difference: minus(mean_with, mean_without),
    n_with: withIt.length,
    n_without: without.length,
    missing_with: Math.max(0, MIN_DAYS - withIt.length),
    missing_without: Math.max(0, MIN_DAYS - without.length),
    is_new: sufficient && !isEnough(addDays(today, -NEW_DAYS)),
    pairing_note: NO_NOTE,
  };
}

export function behaviourInsights(subject: Subject): InsightsBehaviourPayload {
  const missing = missingForRecovery(subject);
  const targets: Target[] = [
    {
      key: 'recovery_score',
      unit: 'points',
      decimals: 0,
      lag: 'next_morning',
      missing,
      values: new Map(recoverySeries(subject, WINDOW_DAYS).map(({ day, score }) => [day, score])),
    },
    {
      key: 'rpe_gap',
      unit: 'rpe',
      decimals: 1,
      lag: 'next_day_session',
      missing: [],
      values: new Map(
        dailyMeans(workingSets(subject), (set) => set.rpeGap).map(({ day, value }) => [day, value]),
      ),
    },
  ];
  const kept = behaviours(subject);
  // Ranks by the size of the effect whatever its sign, so -6 comes before 4. The -1 puts pairs
  // without a difference behind those whose difference is 0.
  const size = ({ difference }: BehaviourPair) => (difference === null ? -1 : Math.abs(difference));
  const pairs = targets
    .filter((target) => target.missing.length === 0)
    .flatMap((target) => kept.map((behaviour) => pairOf(behaviour, target, subject.today)))
    .sort((a, b) => size(b) - size(a));
  return {
    pairs,
    targets: targets.map(({ key, unit, lag, missing }) => ({
      key,
      unit,
      lag,
      withheld: missing.length > 0,
      missing_consent: missing,
    })),
    missing_consent: missing,
    sufficient_count: pairs.filter(({ sufficient }) => sufficient).length,
  };
}

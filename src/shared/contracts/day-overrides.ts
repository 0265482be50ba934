import { groupBy } from '../core/group-by';
import { textOrNull } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { dateOnly } from '../days/civil-day';
import { latestUpdated } from '../days/latest-updated';
import type { RowFields } from '../sdk/table-row';
import { type ClientCalendar, unjudgedDays } from './client-calendar';

export const DAY_OVERRIDE_FEATURES = ['workout', 'nutrition', 'supplement', 'survey'] as const;
export type DayOverrideFeature = (typeof DAY_OVERRIDE_FEATURES)[number];

export const DAY_OVERRIDE_MODES = ['skip', 'replace', 'note'] as const;
export type DayOverrideMode = (typeof DAY_OVERRIDE_MODES)[number];

export const MAX_VACATION_DAYS = 366;

type Exception = RowFields<
  'day_overrides',
  'feature' | 'override_date' | 'mode' | 'updated_at' | 'deleted_at'
>;

export type ReplacingException = Exception & RowFields<'day_overrides', 'payload'>;

/** One for each day: of the client's own and the trainer's, whichever was changed last. */
export function exceptionsByDay<Row extends Exception>(
  overrides: readonly Row[],
  feature: DayOverrideFeature,
): ReadonlyMap<string, Row> {
  const own = overrides.filter((row) => (row.feature || feature) === feature && !row.deleted_at);
  return new Map(
    [...groupBy(own, (row) => dateOnly(row.override_date))].flatMap(([day, rows]) => {
      const latest = latestUpdated(rows);
      return day && latest ? [[day, latest] as const] : [];
    }),
  );
}

/** Later than any change. */
const UNJUDGED_SINCE = '9999-12-31T00:00:00.000Z';

const unjudgedDay = (feature: DayOverrideFeature, override_date: string) => ({
  id: `unjudged-${feature}-${override_date}`,
  feature,
  override_date,
  mode: 'skip' as const,
  payload: null,
  updated_at: UNJUDGED_SINCE,
  deleted_at: null,
});

/**
 * For whoever judges a client: days on which nobody may, which count like days off. These rows are
 * never stored, and say nothing of a plan or its targets.
 */
export const withUnjudgedDays = <Row extends Exception>(
  overrides: readonly Row[],
  calendar: ClientCalendar,
  from: string,
  to: string,
): readonly (Row | ReturnType<typeof unjudgedDay>)[] => [
  ...overrides,
  ...unjudgedDays(calendar, from, to).flatMap((day) =>
    DAY_OVERRIDE_FEATURES.map((feature) => unjudgedDay(feature, day)),
  ),
];

/** The days on which nothing is due of what the feature plans. */
export const excusedDays = (
  overrides: readonly Exception[],
  feature: DayOverrideFeature,
): ReadonlySet<string> =>
  new Set(
    [...exceptionsByDay(overrides, feature)].flatMap(([day, { mode }]) =>
      mode === 'skip' ? day : [],
    ),
  );

/**
 * The days on which a client is excused from everything, and so from habits as well, for which there
 * is no skip of their own.
 */
export function daysOffFrom(overrides: readonly Exception[]): Set<string> {
  const [first, ...others] = DAY_OVERRIDE_FEATURES.map((each) => excusedDays(overrides, each));
  return new Set([...(first ?? [])].filter((day) => others.every((days) => days.has(day))));
}

const REPLACEMENT_KEYS: Readonly<Record<DayOverrideFeature, string>> = {
  workout: 'workout_id',
  nutrition: 'nutrition_plan_id',
  supplement: 'supplement_plan_id',
  survey: 'survey_id',
};

/** The row that alone takes the place of what is planned. Without it an exception replaces nothing. */
export function replacementId(
  { mode, payload }: RowFields<'day_overrides', 'mode' | 'payload'>,
  feature: DayOverrideFeature,
): string | null {
  const { day_template, adjust, ...named } = jsonRecord(payload);
  if (mode !== 'replace' || day_template || adjust) return null;
  const id = textOrNull(named[REPLACEMENT_KEYS[feature]]);
  return id?.trim() ? id : null;
}

/** The same by day, also where nobody may judge by it. */
export function replacementsOf(
  overrides: readonly ReplacingException[],
  feature: DayOverrideFeature,
): ReadonlyMap<string, string> {
  const stored = overrides.filter((row) => row.updated_at !== UNJUDGED_SINCE);
  return new Map(
    [...exceptionsByDay(stored, feature)].flatMap(([day, exception]) => {
      const id = replacementId(exception, feature);
      return id ? [[day, id] as const] : [];
    }),
  );
}

/** Whether an exception puts one of these rows in the place of what is planned, or changes its sets. */
export function namesOneOf(
  { mode, payload }: RowFields<'day_overrides', 'mode' | 'payload'>,
  ids: readonly string[],
): boolean {
  const { workout_prescriptions, ...replacement } = jsonRecord(payload);
  const named = JSON.stringify([workout_prescriptions, mode === 'replace' && replacement]);
  return ids.some((id) => named.includes(`"${id}"`));
}

/** What single days change of the workout plans. */
export const workoutExceptions = (overrides: readonly ReplacingException[]) => ({
  skipDates: [...excusedDays(overrides, 'workout')],
  replacements: replacementsOf(overrides, 'workout'),
});

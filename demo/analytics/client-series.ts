/*
 * Builds the daily values of a client for a list of metric keys, leaving out what the client does
 * not share with the caller. Withheld keys go first, before any value is read. The rest take one
 * of two paths: measured metrics are folded from shared readings fetched in one go, while
 * activities are added up or averaged from their own tables. Both paths end in a map from day to
 * number, which is then cut to the range, rounded and labelled.
 */
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull, mean, roundTo, sum } from '@shared/core/numbers';
import { addDays, dateOnly } from '@shared/days/civil-day';
import { todayInZone, workoutDayKey } from '@shared/days/client-day';
import { metricDefinition } from '@shared/metrics/catalogue';
import { aggregateDailyHealth } from '@shared/metrics/daily-fold';
import type { ValuesByDay } from '@shared/metrics/day-values';
import { allKeysFor, bareMetricKey } from '@shared/metrics/keys';
import type { TableName } from '@shared/sdk/schema/tables';
import { sampleOf, sharedReadings, withheldFrom } from '../metrics/shared-readings';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';

export interface ClientSeries {
  readonly metricKey: string;
  readonly label: string;
  readonly unit: string;
  readonly days: ValuesByDay;
}

/**
 * A null day marks a value that belongs to no day; byDay drops it.
 */
type DayValue = readonly [day: string | null, value: unknown];

const FLOW = ['unspecified', 'light', 'medium', 'heavy'];
const MOODS = ['bad', 'low', 'neutral', 'good', 'great'];

/**
 * Ranks count from 1: "light" gives 2. An unknown word has index -1, which becomes 0 and then
 * null, so it is left out rather than counted as lowest.
 */
const stepOf = (ladder: readonly string[], word: unknown) =>
  ladder.indexOf(String(word).toLowerCase()) + 1 || null;
const isCompleted = ({ status }: Row) => String(status).toLowerCase() === 'completed';
/**
 * The one-rep maximum is the exception among workout keys: it is read from the shared readings,
 * not from the sessions.
 */
const isMeasured = (metricKey: string) =>
  /^(health|progress)\./.test(metricKey) || metricKey === 'workout.one_rep_max';

/**
 * Values that are not finite numbers are skipped, and a day left with none is absent, not zero. A
 * real 0 does count, which matters for the means.
 */
function byDay(values: readonly DayValue[], fold: (ofDay: number[]) => number | null): ValuesByDay {
  return new Map(
    [...groupBy(values, ([day]) => day)].flatMap(([day, ofDay]) => {
      const numbers = ofDay.flatMap(([, value]) => finiteOrNull(value) ?? []);
      return day && numbers.length > 0 ? [[day, fold(numbers) ?? 0] as const] : [];
    }),
  );
}

const sumByDay = (values: readonly DayValue[]) => byDay(values, sum);
const meanByDay = (values: readonly DayValue[]) => byDay(values, mean);

/** What a client did, as opposed to what was measured. Empty for a key that nothing feeds. */
function recordedDays({ database }: ServerParts, clientId: string, zone: string, key: string) {
  const own = (table: TableName) => database.find(table, (row) => row.user_id === clientId);
  // Sessions fall on a day in the client's zone. Exercises and sets take over the day of their
  // session.
  const dayOf = (session: Row) =>
    workoutDayKey(textOrNull(session.scheduled_date), textOrNull(session.started_at), zone);
  const done = () => own('workout_sessions').filter(isCompleted);
  // Completed sessions are the default; adherence passes in all of them.
  const ofSessions = (value: (session: Row) => unknown, sessions = done()) =>
    sessions.map((session): DayValue => [dayOf(session), value(session)]);
  const dated = (rows: Row[], column: string, value: (row: Row) => unknown) =>
    rows.map((row): DayValue => [dateOnly(row[column]), value(row)]);
  // Looks up exercises through the completed sessions of this client, which limits them to the
  // right person as well.
  const exercises = () => {
    const days = new Map(done().map((session) => [session.id, dayOf(session)]));
    return database
      .find('workout_session_exercises', (row) => days.has(row.workout_session_id))
      .map((row) => ({ row, day: days.get(row.workout_session_id) ?? null }));
  };
  const percentDone = (row: Row) => (isCompleted(row) ? 100 : 0);
  const [domain, name = ''] = key.split('.');

  switch (key) {
    case 'workout.sessions':
      return sumByDay(ofSessions(() => 1));
    case 'workout.volume':
      return sumByDay(ofSessions((row) => row.total_volume_kg));
    case 'workout.rpe':
      return meanByDay(ofSessions((row) => row.overall_rpe));
    case 'workout.adherence':
      // Unfinished sessions count as 0 here, so a day with one done and one missed gives 50.
      return meanByDay(ofSessions(percentDone, own('workout_sessions')));
    case 'workout.sets': {
      // A set knows only its exercise, and the exercise its session, so the day is passed down in
      // two steps. Sets of other clients or of unfinished sessions find no day and drop out.
      const days = new Map(exercises().map(({ row, day }) => [row.id, day]));
      const sets = database.find('workout_session_sets', isCompleted);
      return sumByDay(sets.map((set) => [days.get(set.workout_session_exercise_id) ?? null, 1]));
    }
    case 'supplement.adherence':
      return meanByDay(dated(own('supplement_completions'), 'scheduled_date', percentDone));
    case 'cycle.flow_intensity':
      return meanByDay(
        dated(own('cycle_logs'), 'log_date', (row) => stepOf(FLOW, row.flow_intensity)),
      );
    case 'cycle.mood_score':
      return meanByDay(dated(own('cycle_logs'), 'log_date', (row) => stepOf(MOODS, row.mood)));
  }
  // The second part of the key is the name of the column: nutrition.calories adds up calories.
  if (domain === 'nutrition') {
    return sumByDay(dated(own('nutrition_entries'), 'entry_date', (row) => row[name]));
  }
  // The adherence key was handled in the switch, so the name here is the id of a plan item. A
  // missed dose adds 0, which keeps its day in the series.
  if (domain === 'supplement') {
    const doses = own('supplement_completions').filter((row) => row.plan_item_id === name);
    return sumByDay(dated(doses, 'scheduled_date', (row) => Number(isCompleted(row))));
  }
  // Any domain not handled so far ends up with no entries and so an empty map.
  const entries =
    domain === 'exercise' ? exercises().filter(({ row }) => row.exercise_id === name) : [];
  return sumByDay(entries.map(({ row, day }) => [day, row.total_volume_kg]));
}

/**
 * The catalogue comes first. Exercises and supplement items have no entry of their own there, so
 * their names are looked up by id, and the key itself is the last resort.
 */
function describe({ database }: ServerParts, metricKey: string) {
  const [domain, name] = metricKey.split('.');
  const definition = metricDefinition(metricKey);
  if (definition) return { label: definition.nameEn, unit: definition.unit };
  if (domain === 'exercise') {
    return { label: String(database.get('exercises', name)?.name ?? metricKey), unit: 'kg' };
  }
  const item = database.get('supplement_plan_items', name);
  return item ? { label: String(item.name), unit: 'doses' } : { label: metricKey, unit: '' };
}

/** The keys among these that the client does not share with the caller. */
export function withheldMetrics(
  parts: ServerParts,
  caller: Caller,
  clientId: string,
  keys: readonly string[],
) {
  // Measured keys are checked by their bare name. Others are checked under the consent category of
  // their definition, and without one they are not withheld.
  const isWithheld = withheldFrom(parts, caller, clientId);
  return keys.filter((key) => {
    if (isMeasured(key)) return isWithheld(bareMetricKey(key));
    const category = metricDefinition(key)?.consent;
    return category && isWithheld(key, category);
  });
}

/** A client's last days, one series for each key that has values and is shared with the caller. */
export function clientSeries(
  parts: ServerParts,
  caller: Caller,
  clientId: string,
  { metricKeys, rangeDays }: { metricKeys: readonly string[]; rangeDays: number },
): ClientSeries[] {
  const withheld = withheldMetrics(parts, caller, clientId, metricKeys);
  // A key that is asked for twice would otherwise give two equal series, which would then be
  // correlated with each other.
  const keys = [...new Set(metricKeys)].filter((key) => !withheld.includes(key));
  // Readings of one metric may be stored under several spellings of its key, so all of them are
  // fetched and later merged.
  const spellingsOf = (key: string) => allKeysFor(key).map(bareMetricKey);
  const measured = keys.filter(isMeasured).flatMap(spellingsOf);
  const { zone, rows } = sharedReadings(parts, caller, clientId, measured);
  const today = todayInZone(zone, parts.database.clock.now());
  // The start day itself is excluded further down, so a range of 7 covers today and the six days
  // before it.
  const start = addDays(today, -rangeDays);

  function measuredDays(key: string): ValuesByDay {
    const spellings = spellingsOf(key);
    // The rows hold the readings of all requested metrics, so each series first picks out its own.
    const samples = rows.filter((row) => spellings.includes(String(row.metric_key))).map(sampleOf);
    const points = aggregateDailyHealth(samples, bareMetricKey(key), zone);
    return new Map(points.map(({ day, value }) => [day, value]));
  }

  return keys.flatMap((metricKey) => {
    const all = isMeasured(metricKey)
      ? measuredDays(metricKey)
      : recordedDays(parts, clientId, zone, metricKey);
    // Day keys are compared as text, which holds as long as year, month and day have fixed widths
    // in that order. Days after today are cut off, such as sessions with a later date.
    const days = [...all]
      .filter(([day]) => day > start && day <= today)
      .map(([day, value]) => [day, roundTo(value, 2)] as const);
    // A metric without values in the range gives no series at all, so callers may get fewer series
    // than keys.
    return days.length > 0
      ? [{ metricKey, ...describe(parts, metricKey), days: new Map(days) }]
      : [];
  });
}

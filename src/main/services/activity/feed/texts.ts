/** The titles and subtitles of feed rows. */
import type { ActivityPayloads } from '@shared/activity/activity-feed';
import { parseSymptoms } from '@shared/cycle/tokens';
import { metricDefinition } from '@shared/metrics/catalogue';
import { bareMetricKey } from '@shared/metrics/keys';
import { formatHoursMinutesSeconds } from '@shared/text/clock-text';
import { formatAs } from '@shared/text/format-date';
import { formatUpTo } from '@shared/text/format-number';
import { joinFacts } from '@shared/text/join-facts';
import type { Language } from '@shared/text/language';
import { titleCaseKey } from '@shared/text/title-case-key';
import { activityTypeHasDistance, resolveActivityType } from '@shared/training/activity-catalogue';
import { SPEED_FAMILIES } from '@shared/training/activity-types';
import { formatPace } from '@shared/training/activity-units';
import type { MetricEntry } from '../../metrics/window-reader';
import { counted, label, type Word } from './words';

/**
 * False is allowed so that callers can write a condition and its text inline with &&.
 */
type Part = string | null | undefined | false;

/**
 * Gives null instead of an empty string when no part is left, so a row has either a subtitle or
 * none.
 */
export const joinParts = (...parts: readonly Part[]): string | null => joinFacts(...parts) || null;

export const formatNumber = (value: number, language: Language): string =>
  formatUpTo(value, 2, language);

export const formatDay = formatAs('date');

/** Cuts between characters, never through an emoji's two code units. */
export const excerpt = (text: string, length: number): string =>
  [...text].slice(0, length).join('');

/**
 * Exercises and sets are shown even at zero, the rest only with a value. With 5 exercises, 12 of
 * 15 sets, 62.4 minutes, 850.4 kg and no RPE the parts are "5 exercises", "12/15 sets", "62m" and
 * "850 kg".
 */
export function workoutSubtitle(session: ActivityPayloads['workout_session'], language: Language) {
  const { sets_done, sets_total, overall_rpe } = session;
  // Null becomes 0 here, and the checks below drop a 0. RPE is compared with null instead, so a
  // stored 0 would show.
  const [minutes, volume] = [session.duration_minutes ?? 0, session.total_volume_kg ?? 0];
  return joinParts(
    counted(session.exercises_total, 'exercises', language),
    `${sets_done}/${counted(sets_total, 'sets', language)}`,
    minutes > 0 && `${Math.round(minutes)}m`,
    volume > 0 && `${formatNumber(Math.round(volume), language)} kg`,
    overall_rpe !== null && `RPE ${formatNumber(overall_rpe, language)}`,
  );
}

export function supplementSubtitle(day: ActivityPayloads['supplement_day'], language: Language) {
  const some = (count: number, word: Word) => count > 0 && counted(count, word, language);
  // Without a plan for the day there is no total to count against, so only the recorded doses are
  // named.
  if (day.scheduled === 0) {
    return joinParts(
      counted(day.recorded_taken, 'taken', language),
      some(day.recorded_skipped, 'skipped'),
    );
  }
  // Recorded doses include those that fill a scheduled slot, so the difference is what came on
  // top. With 3 scheduled, 2 taken, 3 recorded as taken and 1 skipped in both counts, the parts
  // are "2/3 taken", "1 taken additionally" and "1 skipped". A difference of zero or less is left
  // out.
  return joinParts(
    `${day.taken}/${counted(day.scheduled, 'taken', language)}`,
    some(day.recorded_taken - day.taken, 'additionalTaken'),
    some(day.skipped, 'skipped'),
    some(day.recorded_skipped - day.skipped, 'additionalSkipped'),
    some(day.missed, 'missed'),
  );
}

/**
 * A key that the catalogue doesn't know is made readable from its own spelling, which is the same
 * in both languages.
 */
export const humanizeMetricKey = (key: string, language: Language): string =>
  metricDefinition(key)?.[language === 'de' ? 'nameDe' : 'nameEn'] ??
  titleCaseKey(bareMetricKey(key));

/**
 * The first filled column wins, in the order number, text, boolean, date. Numbers and booleans are
 * tested by type so that 0 and false still show, while an empty text falls through to the next
 * column.
 */
export function metricValueText(
  entry: Pick<MetricEntry, 'value_number' | 'value_text' | 'value_boolean' | 'value_date'>,
  language: Language,
): string | null {
  if (typeof entry.value_number === 'number') return formatNumber(entry.value_number, language);
  if (entry.value_text) return entry.value_text;
  if (typeof entry.value_boolean === 'boolean')
    return label(entry.value_boolean ? 'yes' : 'no', language);
  return entry.value_date ? formatDay(entry.value_date.slice(0, 10), entry.value_date) : null;
}

/** Older rows hold the position of a meal instead of its name. */
const MEAL_SLOTS = ['breakfast', 'lunch', 'dinner', 'snack'] as const;

export function mealSlotLabel(mealType: string, language: Language): string {
  const stored = mealType.trim().toLowerCase();
  if (stored === '') return label('meal', language);
  if (stored === 'other') return label('otherMeal', language);
  // The order of MEAL_SLOTS matters, as the stored position counts from zero: "1" gives lunch, and
  // so does " Lunch ". Anything else, such as "4" or "Brunch", is returned as it was stored.
  const word = MEAL_SLOTS.find((slot, index) => stored === slot || stored === String(index));
  return word ? label(word, language) : mealType;
}

/**
 * The keys are lower case because habitTitle lowers the status before it looks here.
 */
const HABIT_STATUSES = new Map<string, Word>([
  ['completed', 'habitCompleted'],
  ['skipped', 'habitSkipped'],
  ['missed', 'habitMissed'],
  ['frozen', 'habitFrozen'],
]);

export function habitTitle(name: string | null, status: string, language: Language): string {
  const word = HABIT_STATUSES.get(status.toLowerCase());
  // An unknown status is shown as stored. The trim removes the space that an empty name or status
  // would leave.
  return `${name ?? label('habit', language)} ${word ? label(word, language) : status}`.trim();
}

/** A column that holds one token or several. */
export const tolerantList = (raw: string | null | undefined, map: (token: string) => string) =>
  parseSymptoms(raw)
    .flatMap((token) => (token.trim() ? map(token.trim()) : []))
    .join(', ') || null;

/**
 * For a type outside the catalogue, separators become single spaces and each word gets a capital:
 * "sand_yoga-flow" becomes "Sand Yoga Flow". The other letters keep their case.
 */
export const activityTypeDisplayName = (type: string, language: Language): string =>
  resolveActivityType(type)?.[language] ??
  type
    .replace(/[\s_-]+/g, ' ')
    .trim()
    .replace(/(?<=^| )\S/g, (first) => first.toUpperCase());

/**
 * The catalogue decides first; the spelling of the type is searched only when it has no entry.
 */
function activityPaceStyle(type: string): 'pace_per_km' | 'speed_kmh' | 'none' {
  const known = resolveActivityType(type);
  if (known && !activityTypeHasDistance(known.key)) return 'none';
  if (known) return SPEED_FAMILIES.has(known.family) ? 'speed_kmh' : 'pace_per_km';
  if (/RUN|WALK|HIK/i.test(type)) return 'pace_per_km';
  return /BIK|CYCL|^GPX$/i.test(type) ? 'speed_kmh' : 'none';
}

/**
 * 5000 m in 1500 s is 300 seconds per kilometre and is shown. Under 100 m, or outside 1 to 60
 * minutes per kilometre, the result is null and the part is dropped.
 */
function formatPacePerKm(metres: number, seconds: number): string | null {
  const pace = seconds / (metres / 1000);
  return metres >= 100 && pace >= 60 && pace <= 3600 ? `${formatPace(pace)} /km` : null;
}

export function activitySubtitle(
  recording: ActivityPayloads['external_activity'],
  language: Language,
) {
  const { duration_s: seconds } = recording;
  const [metres, bpm, kcal] = [
    recording.distance_m ?? 0,
    recording.avg_hr ?? 0,
    recording.active_energy_kcal ?? 0,
  ];
  // Both must be positive, since pace and speed each divide by one of them.
  const style = metres > 0 && seconds > 0 ? activityPaceStyle(recording.activity_type) : 'none';
  const distance =
    metres < 1000 ? `${Math.round(metres)} m` : `${formatNumber(metres / 1000, language)} km`;
  // Multiplying by 36 and dividing the rounded result by 10 gives km/h to one decimal: 10000 m in
  // 1700 s is 211.8, rounded to 212, so 21.2 km/h.
  return joinParts(
    formatHoursMinutesSeconds(Math.max(0, seconds)),
    metres > 0 && distance,
    style === 'pace_per_km' && formatPacePerKm(metres, seconds),
    style === 'speed_kmh' &&
      `${formatNumber(Math.round((metres / seconds) * 36) / 10, language)} km/h`,
    bpm > 0 && `Ø ${bpm} bpm`,
    kcal > 0 && `${kcal} kcal`,
  );
}

/*
 * Expresses a client's latest VO2max reading as the age at which it would be typical, with a range
 * for measuring error and a second reference for comparison. Consent, birth date, age, sex and a
 * recent reading are checked in that order, and the first that fails decides the empty payload
 * returned. Later steps rely on these checks, as the tables exist only for the two accepted sexes.
 */
import { isOneOf } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { addDays, dateOnly, dayParts } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import type { FitnessAgePayload } from '@shared/insights/fitness-age';
import type { Subject } from './subject';

const [YOUNGEST, OLDEST] = [20, 80];
const LOOKBACK_DAYS = 180;

/** VO2max in mL/kg/min at 25, 35 and so on to 75, from the two references that the card names. */
const PRIMARY = {
  male: [54.4, 49.1, 47.2, 42.6, 39.2, 35.3],
  female: [43, 40, 38.4, 34.4, 31.1, 28.3],
};
const COMPARISON = {
  male: [48, 42.4, 37.8, 32.6, 28.2, 24.4],
  female: [37.6, 30.2, 26.7, 23.4, 20, 18.3],
};

/** How far a reading may be off, in mL/kg/min. */
const TOLERANCE = { manual: 1.5, watch: 3 };

/** Reads a table backwards, along straight lines that go on beyond its ends. */
function ageAt(table: readonly number[], vo2: number): number {
  // For a man at 45 the last value not below it is 47.2 at index 2, followed by 42.6, so the age
  // is 25 + 10 * (2 + 2.2 / 4.6), rounded to 50. The clamp keeps a pair of neighbours available at
  // both ends, and readings beyond the table extend its first or last segment.
  const step = clamp(
    table.findLastIndex((value) => value >= vo2),
    0,
    table.length - 2,
  );
  const [younger = 0, older = 0] = table.slice(step);
  return Math.round(
    clamp(25 + 10 * (step + (younger - vo2) / (younger - older)), YOUNGEST, OLDEST),
  );
}

const NO_FIGURE: FitnessAgePayload = {
  available: false,
  reason: '',
  fitness_age: 0,
  age_lo: 0,
  age_hi: 0,
  chronological_age: 0,
  source: '',
  measured_on: '',
  edge: '',
  edge_low_label_age: YOUNGEST,
  edge_high_label_age: OLDEST,
  comparison_age: 0,
  trend_years: null,
  min_age_years: YOUNGEST,
  withheld: false,
  missing_consent: [],
};

export function fitnessAge(subject: Subject): FitnessAgePayload {
  const { profile, today, zone } = subject;
  const missing_consent = subject.missing('vitals');
  if (missing_consent.length > 0) return { ...NO_FIGURE, withheld: true, missing_consent };

  const [born, sex] = [dateOnly(profile.date_of_birth), profile.gender];
  if (!born) return { ...NO_FIGURE, reason: 'no_birth_date' };
  // Takes off a year while this year's birthday is still ahead, comparing month and day as text.
  // On the birthday itself nothing is taken off.
  const age = dayParts(today).year - dayParts(born).year - Number(today.slice(5) < born.slice(5));
  if (age < YOUNGEST) return { ...NO_FIGURE, reason: 'too_young' };
  if (!isOneOf(['male', 'female'], sex)) return { ...NO_FIGURE, reason: 'unsupported_sex' };

  const readings = subject.readings('vo2_max').map((row) => ({
    vo2: Number(row.value_number),
    day: localDay(String(row.measured_at), zone) ?? '',
    source: row.source_id ? ('watch' as const) : ('manual' as const),
  }));
  const latest = readings.at(-1);
  // A reading exactly 180 days old still counts. One without a usable day has '' here, which sorts
  // before every date and is refused.
  if (!latest || latest.day < addDays(today, -LOOKBACK_DAYS))
    return { ...NO_FIGURE, reason: 'no_source' };

  const { vo2, source, day } = latest;
  // The trend starts from the first reading of the same source, so a manual value is never set
  // against one from a watch.
  const first = readings.find((reading) => reading.source === source) ?? latest;
  const figure = ageAt(PRIMARY[sex], vo2);
  // A higher uptake means a lower age, so the tolerance is added for the lower bound and
  // subtracted for the upper. The trend is negative when the client got younger: 48 now after 51
  // gives -3. It is null if the source has a single reading.
  return {
    ...NO_FIGURE,
    available: true,
    fitness_age: figure,
    age_lo: ageAt(PRIMARY[sex], vo2 + TOLERANCE[source]),
    age_hi: ageAt(PRIMARY[sex], vo2 - TOLERANCE[source]),
    chronological_age: age,
    source,
    measured_on: day,
    edge: figure === YOUNGEST ? 'low' : figure === OLDEST ? 'high' : '',
    comparison_age: ageAt(COMPARISON[sex], vo2),
    trend_years: first === latest ? null : figure - ageAt(PRIMARY[sex], first.vo2),
  };
}

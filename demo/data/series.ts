import type { Client } from './demo-data';
import { between, type Dice, diceOf } from './seed';

/** A measured value that wanders around a line, once every so many days. */
export interface Series {
  readonly key: string;
  readonly unit: string;
  readonly every: number;
  readonly source: 'manual' | 'health_connect';
  /** The key whose readings these are taken together with. */
  readonly takenWith?: string;
  readonly value: (dice: Dice, day: number, client: Client) => number;
}

/** Rises or falls by so much a day to its value of today. */
const line =
  (today: (client: Client) => number, perDay: number, spread: number): Series['value'] =>
  (dice, day, client) =>
    Math.round((today(client) + day * perDay + (dice() * 2 - 1) * spread) * 10) / 10;

const weight = ({ weightKg }: Client) => weightKg;
const fat = ({ gender }: Client) => (gender === 'female' ? 27 : 19);
const waist = ({ weightKg, heightCm }: Client) => weightKg / 2 + heightCm / 4;

const range =
  (low: number, high: number, step = 1) =>
  (dice: Dice): number =>
    between(dice, low / step, high / step) * step;

/** Half chance, half the length of the night so many days before: something for analyses to find. */
const afterSleep =
  (low: number, high: number, lagDays: number): Series['value'] =>
  (dice, day, client) => {
    const rested = (minutesAsleep(client, day - lagDays) - 360) / 140;
    return Math.round(low + ((rested + dice()) / 2) * (high - low));
  };

const series = (
  key: string,
  unit: string,
  every: number,
  source: Series['source'],
  value: Series['value'],
): Series => ({ key, unit, every, source, value });

/** What people enter by hand. */
export const TYPED: readonly Series[] = [
  series('body_weight', 'kg', 2, 'manual', line(weight, -0.04, 0.5)),
  series('body_fat_pct', '%', 14, 'manual', line(fat, -0.02, 0.4)),
  series('waist_circumference', 'cm', 14, 'manual', line(waist, -0.03, 0.6)),
  series(
    'sleep_hours',
    'h',
    1,
    'manual',
    (_, day, client) => Math.round(minutesAsleep(client, day) / 6) / 10,
  ),
  series('daily_water_ml', 'mL', 1, 'manual', range(1400, 2800, 100)),
  series('mood', '', 1, 'manual', afterSleep(5, 9, 1)),
  series('energy_level', '', 1, 'manual', afterSleep(4, 9, 0)),
  series('stress_level', '', 1, 'manual', range(2, 7)),
  series('soreness_level', '', 2, 'manual', range(1, 7)),
];

export const WATCH = { source_id: 'com.example.pulsband', source_name: 'Pulsband' };

export const minutesAsleep = ({ heightCm }: Client, day: number): number =>
  range(360, 500, 20)(diceOf(heightCm * 1000 + day));

/** What devices deliver. */
export const SENSED: readonly Series[] = [
  series('steps', '', 1, 'health_connect', range(3800, 13_500)),
  series('active_energy_kcal', 'kcal', 1, 'health_connect', range(280, 760)),
  series('resting_hr_bpm', 'bpm', 1, 'health_connect', range(52, 61)),
  // Higher after a long night, so that the insights have a connection to find.
  series(
    'hrv_rmssd_ms',
    'ms',
    1,
    'health_connect',
    (dice, day, client) => between(dice, 38, 58) + (minutesAsleep(client, day) - 360) / 10,
  ),
];

/** What only the client with the longest history measures. */
export const THOROUGH: readonly Series[] = [
  series('blood_pressure_systolic', 'mmHg', 3, 'manual', range(116, 132)),
  {
    ...series('blood_pressure_diastolic', 'mmHg', 3, 'manual', range(72, 85)),
    takenWith: 'blood_pressure_systolic',
  },
  series(
    'one_rep_max',
    'kg',
    7,
    'manual',
    (dice, day) => 2.5 * (40 + Math.round(day / 20) + between(dice, -1, 1)),
  ),
  series(
    'vo2_max',
    'mL/kg/min',
    30,
    'manual',
    line(() => 43, 0.01, 0.4),
  ),
  ...Object.entries({
    neck: 34,
    shoulder: 104,
    chest: 92,
    hip: 99,
    bicep: 29,
    forearm: 24,
    thigh: 56,
    calf: 36,
  }).map(([part, cm]) =>
    series(
      `${part}_cm`,
      'cm',
      14,
      'manual',
      line(() => cm, -cm / 5000, 0.3),
    ),
  ),
];

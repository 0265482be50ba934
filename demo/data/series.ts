import type { Client } from './demo-data';
import { between, type Dice, diceOf } from './seed';

/** A measured value that wanders around a line, once every so many days. */
export interface Series {
  readonly key: string;
  readonly unit: string;
  readonly every: number;
  readonly source: 'manual' | 'health_connect';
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
    line(() => 7.2, 0, 1.1),
  ),
  series('daily_water_ml', 'mL', 1, 'manual', range(1400, 2800, 100)),
  series('mood', '', 1, 'manual', range(5, 9)),
  series('energy_level', '', 1, 'manual', range(4, 9)),
  series('stress_level', '', 1, 'manual', range(2, 7)),
  series('soreness_level', '', 2, 'manual', range(1, 7)),
];

/** The stages of a night add up to its time asleep, so all of them throw the same dice. */
const minutesAsleep = ({ heightCm }: Client, day: number): number =>
  range(360, 500, 20)(diceOf(heightCm * 1000 + day));

const SLEEP_SHARES = [
  ['sleep_asleep_min', 1],
  ['sleep_deep_min', 0.2],
  ['sleep_light_min', 0.55],
  ['sleep_rem_min', 0.25],
  ['sleep_awake_min', 0.05],
] as const;

/** What devices deliver. */
export const SENSED: readonly Series[] = [
  series('steps', '', 1, 'health_connect', range(3800, 13_500)),
  series('active_energy_kcal', 'kcal', 1, 'health_connect', range(280, 760)),
  series('resting_hr_bpm', 'bpm', 1, 'health_connect', range(52, 61)),
  series('hrv_rmssd_ms', 'ms', 1, 'health_connect', range(38, 72)),
  ...SLEEP_SHARES.map(([key, share]) =>
    series(key, 'min', 1, 'health_connect', (_, day, client) =>
      Math.round(minutesAsleep(client, day) * share),
    ),
  ),
];

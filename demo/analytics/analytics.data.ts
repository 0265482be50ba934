/*
 * Fills in personal records on machines and 61 days of watch readings for one client. Both tables
 * of constants above are walked in order, and a shared dice adds the variation. Ids are derived
 * from what a row stands for, not from its position.
 */
import type { DataContext } from '../data/demo-data';
import { exerciseId } from '../data/exercises.data';
import { between } from '../data/seed';
import { WATCH } from '../data/series';

const MACHINE_RECORDS = [
  ['legPress', 'LP-45', 160],
  ['legPress', 'Linear 300', 140],
  ['legPress', 'migrated-0417', 120],
  ['pulldown', 'Duo Tower', 52.5],
  ['legCurl', 'LC-2', 42.5],
  ['pushdown', 'Duo Tower', 27.5],
  ['facePull', 'Duo Tower', 22.5],
] as const;

/** Key, unit, the value of today, its change per day and its spread. */
const WATCH_VALUES = [
  ['exercise_minutes', 'min', 46, 0.2, 18],
  ['spo2_pct', '%', 97, 0, 1.2],
  ['respiratory_rate', '/min', 14.2, -0.01, 0.8],
  ['body_temperature', '°C', 36.6, 0, 0.2],
  ['vo2_max', 'mL/kg/min', 43, 0.03, 0.4],
] as const;

/** For the first client: records on machines, and what else the longevity tiles show. */
export function fill({ seed, add, people: { clients } }: DataContext): void {
  const [client] = clients;
  // With no clients there is nobody to give the records to, and nothing is added.
  if (!client) return;
  const user_id = client.id;
  // Both loops draw from this one dice, so an extra draw shifts the values of all that follow.
  const dice = seed.dice('analytics');
  for (const [exercise, machine, max_weight_kg] of MACHINE_RECORDS) {
    // The records lie 35 to 80 days back.
    const achieved_at = seed.instant(-between(dice, 35, 80), 17);
    const record = {
      id: seed.id('machine-record', exercise, machine),
      exercise_id: exerciseId(seed, exercise),
      equipment_variant_id: seed.id('machine', machine),
      reps_at_max: between(dice, 6, 12),
    };
    add('client_personal_records', { ...record, user_id, max_weight_kg, achieved_at }, achieved_at);
  }
  for (const [metric_key, unit, today, perDay, spread] of WATCH_VALUES) {
    // Day 0 is today, so the trend runs up to the value in the table and each metric gets 61
    // entries.
    for (let day = -60; day <= 0; day += 1) {
      const measured_at = seed.instant(day, 6, between(dice, 0, 59));
      // The spread goes both ways. Sixty days ago exercise_minutes centres on 46 - 60 × 0.2 = 34
      // and falls between 16 and 52, rounded to one decimal.
      const entry = {
        id: seed.id('watch-value', metric_key, day),
        value_number: Math.round((today + day * perDay + (dice() * 2 - 1) * spread) * 10) / 10,
        source_type: 'health_connect',
        created_by: user_id,
      };
      add(
        'metric_entries',
        { ...entry, ...WATCH, user_id, metric_key, unit, measured_at },
        measured_at,
      );
    }
  }
}

import { daysBetween } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import type { Client, DataContext } from './demo-data';
import { between } from './seed';
import { minutesAsleep, WATCH } from './series';

/** Each cycle's share of the time asleep, in percent: deep sleep comes early, REM late. */
const CYCLES = [
  { light: 12, deep: 9, rem: 3, awake: 1 },
  { light: 14, deep: 6, rem: 5, awake: 1 },
  { light: 14, deep: 4, rem: 7, awake: 1 },
  { light: 15, deep: 1, rem: 10, awake: 2 },
] as const;

/** Older nights have one row a stage, which keeps the demo small. */
const DETAILED_NIGHTS = 35;
const WHOLE_NIGHT = [{ light: 55, deep: 20, rem: 25, awake: 5 }] as const;

/** A watch's nights up to last night. Every row is stamped with the start of what it measures. */
export function addNights(context: DataContext, client: Client, nights: number, staged = true) {
  const { seed, add } = context;
  const last = daysBetween(seed.day(0), todayInZone('Europe/Berlin', seed.now));
  for (let day = last; day > last - nights; day -= 1) {
    const dice = seed.dice('night', client.name, day);
    const put = (metric_key: string, minute: number, value_number: number) => {
      const measured_at = seed.instant(day - 1, 21 + client.hoursBehind, minute);
      const id = seed.id('night', client.id, day, metric_key, minute);
      add(
        'metric_entries',
        {
          id,
          user_id: client.id,
          metric_key,
          value_number,
          unit: 'min',
          measured_at,
          source_type: 'health_connect',
          ...WATCH,
          created_by: client.id,
        },
        measured_at,
      );
    };
    const asleep = minutesAsleep(client, day);
    const [onset, lead] = [between(dice, 0, 70), between(dice, 8, 35)];
    put('sleep_asleep_min', onset, asleep);
    if (!staged) continue;

    let minute = onset;
    const cycles = last - day < DETAILED_NIGHTS ? CYCLES : WHOLE_NIGHT;
    for (const cycle of cycles) {
      const shift = between(dice, 0, 3);
      for (const [stage, share] of Object.entries(cycle)) {
        const minutes = (asleep * share) / 100;
        const length = minutes + (stage === 'deep' ? shift : stage === 'light' ? -shift : 0);
        put(`sleep_${stage}_min`, minute, length);
        minute += length;
      }
    }
    put('sleep_in_bed_min', onset - lead, Math.round(minute - onset) + lead);
  }
}

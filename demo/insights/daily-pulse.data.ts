/*
 * Gives the first client one heart rate reading for each of the last 192 hours, with values drawn
 * from dice tied to that client's name. Without any client it adds nothing.
 */
import { HOUR_MS } from '@shared/days/civil-day';
import { instantOf } from '../clock';
import type { DataContext } from '../data/demo-data';
import { between } from '../data/seed';
import { WATCH } from '../data/series';

const HOURS = 8 * 24;

/**
 * The featured client wears the watch all day, so only their load is reported as a daily strain.
 */
export function fill({ seed, add, people }: DataContext): void {
  const [client] = people.clients;
  if (!client) return;
  const dice = seed.dice('daily-pulse', client.name);
  // Counts back from 1, so the newest reading lies a full hour before the seed's present.
  for (let hour = 1; hour <= HOURS; hour += 1) {
    const measured_at = instantOf(seed.now.getTime() - hour * HOUR_MS);
    const reading = {
      metric_key: 'heart_rate',
      value_number: between(dice, 56, 92),
      unit: 'bpm',
      measured_at,
    };
    add(
      'metric_entries',
      {
        id: seed.id('daily-pulse', hour),
        user_id: client.id,
        ...reading,
        source_type: 'health_connect',
        ...WATCH,
      },
      measured_at,
    );
  }
}

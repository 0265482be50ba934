import type { Client, DataContext } from './demo-data';
import { between } from './seed';
import { SENSED, TYPED } from './series';

const METRICS = [
  ['body_weight', 'Body weight', 'kg', 'body', true],
  ['body_fat_pct', 'Body fat', '%', 'body', true],
  ['waist_circumference', 'Waist', 'cm', 'body', true],
  ['steps', 'Steps', '', 'activity', true],
  ['mood', 'Mood', '', 'wellness', true],
  ['sleep_hours', 'Sleep duration', 'h', 'sleep', true],
  [null, 'Sprunghöhe', 'cm', 'performance', false],
] as const;

export const WATCH = { source_id: 'com.example.pulsband', source_name: 'Pulsband' };

/** Which metrics there are, which the clients see, and what was measured. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  for (const [display_order, [metric_key, name, unit, category, is_system]] of METRICS.entries()) {
    const row = { metric_key, name, unit, category, is_system, display_order };
    add('progress_metrics', { id: seed.id('metric', name), ...row }, seed.instant(-400));
  }
  for (const [index, client] of people.clients.slice(0, 30).entries())
    addSettings(context, client, index);
  for (const client of people.clients.slice(0, 2)) addHistory(context, client, 90);
  for (const client of people.clients.slice(0, 2)) {
    const pair = { metric_a_key: 'sleep_hours', metric_b_key: 'energy_level' };
    const found = { coefficient: 0.62, sample_size: 88, last_computed_at: seed.instant(0, 3) };
    const id = seed.id('correlation', client.id);
    add(
      'client_correlation_insights',
      { id, user_id: client.id, ...pair, ...found },
      seed.instant(0, 3),
    );
  }
  // The third client has measured nothing yet; the others now and then.
  for (const client of people.clients.slice(3, 20))
    if (client.active) addHistory(context, client, 12);
}

function addSettings({ seed, add }: DataContext, client: Client, index: number): void {
  const dice = seed.dice('metric-settings', index);
  for (const [place, [, name]] of METRICS.slice(0, 5).entries()) {
    const seen = { is_enabled: true, client_can_view: true, client_can_log: dice() < 0.7 };
    const row = { client_id: client.id, metric_id: seed.id('metric', name), ...seen };
    const focus_rank = place < 2 ? place + 1 : null;
    add(
      'client_metric_settings',
      { id: seed.id('metric-setting', index, name), ...row, focus_rank },
      seed.instant(-80),
    );
  }
}

function addHistory({ seed, add }: DataContext, client: Client, days: number): void {
  const metricIds = new Map<string | null, string>(
    METRICS.map(([key, name]) => [key, seed.id('metric', name)]),
  );
  for (const { key, unit, every, source, value } of [...TYPED, ...SENSED]) {
    const dice = seed.dice('series', client.name, key);
    for (let day = 1 - days; day <= 0; day += every) {
      const measured_at = seed.instant(day, between(dice, 5, 8), between(dice, 0, 59));
      add(
        'metric_entries',
        {
          id: seed.id('entry', client.id, key, day),
          user_id: client.id,
          metric_id: metricIds.get(key) ?? null,
          metric_key: key,
          value_number: value(dice, day, client),
          unit,
          source_type: source,
          ...(source !== 'manual' && WATCH),
          measured_at,
          created_by: client.id,
        },
        measured_at,
      );
    }
  }
}

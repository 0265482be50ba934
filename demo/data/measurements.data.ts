/*
 * Fills the catalogue of metrics with its German names, the settings of the first clients, and the
 * measured values. A client's position in the company decides how much history it gets: a long one
 * for the first, a watch's 90 days for the second, none for the third and short ones for later
 * active clients. Rows refer to metrics through ids derived from the English or display name, so
 * both sides must spell it alike.
 */
import { metricDefinition } from '@shared/metrics/catalogue';
import type { Client, DataContext } from './demo-data';
import { addNights } from './nights';
import { between } from './seed';
import { SENSED, type Series, THOROUGH, TYPED, WATCH } from './series';

/**
 * Shared by the catalogue and the grip series, so that addHistory() finds the metric's id by this
 * key.
 */
const GRIP_KEY = 'metric_grip_strength';

/**
 * The order counts: a position becomes display_order, the first five metrics get client settings,
 * and the first two of those get focus ranks 1 and 2.
 */
const METRICS = [
  ['body_weight', 'Body weight', 'kg', 'body', true],
  ['body_fat_pct', 'Body fat', '%', 'body', true],
  ['waist_circumference', 'Waist', 'cm', 'body', true],
  ['steps', 'Steps', '', 'activity', true],
  ['mood', 'Mood', '', 'wellness', true],
  ['sleep_hours', 'Sleep duration', 'h', 'sleep', true],
  ['nutrition_logged', 'Nutrition logged', '', 'nutrition', true],
  [GRIP_KEY, 'Griffkraft', 'kg', 'performance', false],
  [null, 'Sprunghöhe', 'cm', 'performance', false],
  ['blood_pressure_systolic', 'Blood pressure (systolic)', 'mmHg', 'vitals', true],
  ['blood_pressure_diastolic', 'Blood pressure (diastolic)', 'mmHg', 'vitals', true],
  ['one_rep_max', 'One-rep max', 'kg', 'performance', true],
] as const;

/**
 * The keys must equal the names in METRICS, because the metric's id is derived from them; a
 * misspelt key would yield a translation that points to no metric.
 */
const GERMAN_NAMES = {
  'Body weight': 'Körpergewicht',
  'Body fat': 'Körperfett',
  Waist: 'Taille',
  Steps: 'Schritte',
  Mood: 'Stimmung',
  'Sleep duration': 'Schlafdauer',
  'Nutrition logged': 'Ernährung erfasst',
  'Blood pressure (systolic)': 'Blutdruck (systolisch)',
  'Blood pressure (diastolic)': 'Blutdruck (diastolisch)',
  'One-rep max': 'Maximalkraft (1RM)',
};

/** What the featured client's watch and diary reach back. */
const LONG_HISTORY_DAYS = 400;
const LONG_KEYS = ['body_weight', 'steps'];

/** Which metrics there are, which the clients see, and what was measured. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  for (const [display_order, [metric_key, name, unit, category, is_system]] of METRICS.entries()) {
    add(
      'progress_metrics',
      { id: seed.id('metric', name), metric_key, name, unit, category, is_system, display_order },
      seed.instant(-400),
    );
    // For a metric that isn't a system one this is false, so the catalogue isn't asked and no row
    // follows from here.
    const german = is_system && metricDefinition(metric_key)?.nameDe;
    if (!german) continue;
    add(
      'progress_metric_translations',
      {
        id: seed.id('metric-de', name),
        metric_id: seed.id('metric', name),
        language_code: 'de',
        name: german,
      },
      seed.instant(-400),
    );
  }
  for (const [english, name] of Object.entries(GERMAN_NAMES)) {
    const id = seed.id('metric-translation', english);
    add(
      'progress_metric_translations',
      { id, metric_id: seed.id('metric', english), language_code: 'de', name },
      seed.instant(-400),
    );
  }
  for (const [index, client] of people.clients.slice(0, 30).entries())
    addSettings(context, client, index);
  const [featured, second] = people.clients;
  if (featured) addThoroughHistory(context, featured);
  if (second) addWatchHistory(context, second, 90);
  // The third client has measured nothing yet; the others now and then.
  const others = people.clients.slice(3, 20).filter(({ active }) => active);
  // The featured client's trainer also gets the thin cases.
  const [unstaged, newWatch, noWatch] = others
    .filter(({ trainerId }) => trainerId === featured?.trainerId)
    .reverse();
  for (const client of others) {
    // The list was reversed, so the trainer's last client here has nights without stages, the one
    // before has a watch for 3 days, and the one before that has typed values and no nights. With
    // fewer clients the missing ones are undefined and match nobody.
    if (client === noWatch) addHistory(context, client, TYPED, 12);
    else addWatchHistory(context, client, client === newWatch ? 3 : 12, client !== unstaged);
  }
}

/**
 * Without staged, addNights() writes just the total time asleep for a night.
 */
function addWatchHistory(context: DataContext, client: Client, days: number, staged = true): void {
  addHistory(context, client, [...TYPED, ...SENSED], days);
  addNights(context, client, days, staged);
}

function addThoroughHistory(context: DataContext, client: Client): void {
  const { seed, add } = context;
  const grip: Series = {
    key: GRIP_KEY,
    unit: 'kg',
    every: 14,
    source: 'manual',
    // The rounded base climbs with the days: -89 gives 34 - 2.97, so 31, and -5 gives 33.83, so
    // 34. The throw adds a little scatter on top.
    value: (dice, day) => Math.round(34 + day / 30) + between(dice, 0, 1),
  };
  const all = [...TYPED, ...SENSED, ...THOROUGH, grip];
  const isLong = ({ key }: Series) => LONG_KEYS.includes(key);
  // The two calls split the series by key. If one were in both, the days they share would get the
  // same entry ids twice.
  addHistory(context, client, all.filter(isLong), LONG_HISTORY_DAYS);
  addHistory(
    context,
    client,
    all.filter((each) => !isLong(each)),
    90,
  );
  addNights(context, client, 90);

  // Seven days up to yesterday; -6 and -3 are divisible by three and become false, the other five
  // true. The id has the same parts as in addHistory(), so no series may use this key as well.
  for (let day = -7; day < 0; day += 1) {
    const measured_at = seed.instant(day, 19);
    const id = seed.id('entry', client.id, 'nutrition_logged', day);
    add(
      'metric_entries',
      {
        id,
        user_id: client.id,
        metric_id: seed.id('metric', 'Nutrition logged'),
        metric_key: 'nutrition_logged',
        value_boolean: day % 3 !== 0,
        source_type: 'manual',
        measured_at,
      },
      measured_at,
    );
  }
  // Of the 4 kg between start and target, 2.5 are already done, which puts the goal at 62.5
  // percent.
  add(
    'client_goals',
    {
      id: seed.id('weight-goal', client.id),
      user_id: client.id,
      contract_id: client.contractId,
      title: 'Wettkampfgewicht',
      category: 'progress',
      status: 'active',
      goal_kind: 'standard',
      is_primary_race: false,
      unit: 'kg',
      start_value: client.weightKg + 2.5,
      current_value: client.weightKg,
      target_value: client.weightKg - 1.5,
      entry_date: seed.day(-60),
      deadline: seed.day(70),
      linked_metric_keys: JSON.stringify(['body_weight']),
      reducer: 'latest',
      created_by: client.trainerId,
    },
    seed.instant(-60),
  );
}

function addSettings({ seed, add }: DataContext, client: Client, index: number): void {
  // Seeded by the position in the list and not by the client, as are the ids of the settings
  // below. Reordering the clients therefore hands these settings to someone else.
  const dice = seed.dice('metric-settings', index);
  for (const [place, [, name]] of METRICS.slice(0, 5).entries()) {
    const seen = { is_enabled: true, client_can_view: true, client_can_log: dice() < 0.7 };
    const focus_rank = place < 2 ? place + 1 : null;
    add(
      'client_metric_settings',
      {
        id: seed.id('metric-setting', index, name),
        client_id: client.id,
        metric_id: seed.id('metric', name),
        ...seen,
        focus_rank,
      },
      seed.instant(-80),
    );
  }
}

export function addHistory(
  { seed, add }: DataContext,
  client: Client,
  series: readonly Series[],
  days: number,
): void {
  const metricIds = new Map<string | null, string>(
    METRICS.map(([key, name]) => [key, seed.id('metric', name)]),
  );
  for (const { key, unit, every, source, value, takenWith } of series) {
    // Series with the same takenWith, or one naming another's key, start from the same dice and so
    // share their first time of day. Later times agree as long as both value functions use equally
    // many throws.
    const dice = seed.dice('series', client.name, takenWith ?? key);
    // Today counts as one of the days: 12 runs from -11 to 0. The dice run on from the oldest day,
    // so another number of days also changes the values of days that both have.
    for (let day = 1 - days; day <= 0; day += every) {
      const hour = between(dice, 5, 8) + client.hoursBehind;
      const measured_at = seed.instant(day, hour, between(dice, 0, 59));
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

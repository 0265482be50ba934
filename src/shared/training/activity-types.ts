/** Decides which targets an entry may prescribe: with a route, a distance, or time alone. */
export type ActivityTier = 'route' | 'distance' | 'time_hr';

/**
 * The columns are read by position, so a new one has to be added here, in the rows and in the
 * destructuring below together. Whatever follows the tier is an additional import name; the
 * upper-cased key is added later and needn't be listed.
 */
type Row = [key: string, en: string, de: string, tier: ActivityTier, ...healthEnums: string[]];

/** Shared with the other apps and the server. It only ever grows. */
const FAMILIES = {
  run: [
    ['running', 'Running', 'Laufen', 'route'],
    ['running_treadmill', 'Treadmill running', 'Laufband', 'distance'],
    ['running_trail', 'Trail running', 'Traillauf', 'route', 'TRAIL_RUNNING'],
    ['track_and_field', 'Track and field', 'Leichtathletik', 'distance'],
  ],
  walk: [
    ['walking', 'Walking', 'Gehen', 'route'],
    ['walking_treadmill', 'Treadmill walking', 'Gehen auf dem Band', 'distance'],
    ['nordic_walking', 'Nordic walking', 'Nordic Walking', 'route'],
    ['hiking', 'Hiking', 'Wandern', 'route'],
  ],
  cycle: [
    ['cycling', 'Cycling', 'Radfahren', 'route', 'BIKING'],
    ['cycling_indoor', 'Indoor cycling', 'Ergometer', 'distance', 'BIKING_STATIONARY'],
    ['mountain_biking', 'Mountain biking', 'Mountainbiken', 'route'],
    ['hand_cycling', 'Hand cycling', 'Handbike', 'route'],
  ],
  swim: [
    ['swimming', 'Swimming', 'Schwimmen', 'distance'],
    ['swimming_pool', 'Pool swimming', 'Schwimmen im Becken', 'distance'],
    ['swimming_open_water', 'Open water swimming', 'Freiwasser', 'route'],
  ],
  row: [
    ['rowing', 'Rowing', 'Rudern', 'route'],
    ['rowing_machine', 'Rowing machine', 'Rudergerät', 'distance'],
  ],
  cardio: [
    ['elliptical', 'Elliptical', 'Crosstrainer', 'distance'],
    [
      'stair_climbing',
      'Stair climbing',
      'Treppensteigen',
      'time_hr',
      'STAIRS',
      'STAIR_CLIMBING_MACHINE',
    ],
    ['jump_rope', 'Jump rope', 'Seilspringen', 'time_hr'],
    ['high_intensity_interval_training', 'HIIT', 'HIIT', 'time_hr'],
    ['aerobics', 'Aerobics', 'Aerobic', 'time_hr', 'MIXED_CARDIO', 'STEP_TRAINING'],
    ['dancing', 'Dancing', 'Tanzen', 'time_hr', 'CARDIO_DANCE', 'SOCIAL_DANCE'],
  ],
  strength: [
    [
      'strength_training',
      'Strength training',
      'Krafttraining',
      'time_hr',
      'TRADITIONAL_STRENGTH_TRAINING',
      'WEIGHTLIFTING',
    ],
    [
      'functional_training',
      'Functional training',
      'Funktionelles Training',
      'time_hr',
      'FUNCTIONAL_STRENGTH_TRAINING',
      'CROSS_TRAINING',
    ],
    ['calisthenics', 'Calisthenics', 'Calisthenics', 'time_hr'],
    ['core_training', 'Core training', 'Rumpftraining', 'time_hr'],
    ['gymnastics', 'Gymnastics', 'Turnen', 'time_hr'],
  ],
  mind_body: [
    ['yoga', 'Yoga', 'Yoga', 'time_hr'],
    ['pilates', 'Pilates', 'Pilates', 'time_hr'],
    ['stretching', 'Stretching', 'Dehnen', 'time_hr', 'FLEXIBILITY'],
    ['tai_chi', 'Tai chi', 'Tai-Chi', 'time_hr'],
  ],
  team: [
    ['soccer', 'Soccer', 'Fußball', 'time_hr'],
    ['handball', 'Handball', 'Handball', 'time_hr'],
    ['basketball', 'Basketball', 'Basketball', 'time_hr'],
    ['volleyball', 'Volleyball', 'Volleyball', 'time_hr'],
    ['hockey', 'Hockey', 'Hockey', 'time_hr'],
    ['rugby', 'Rugby', 'Rugby', 'time_hr'],
    ['american_football', 'American football', 'American Football', 'time_hr'],
  ],
  racket: [
    ['tennis', 'Tennis', 'Tennis', 'time_hr'],
    ['padel', 'Padel', 'Padel', 'time_hr'],
    ['badminton', 'Badminton', 'Badminton', 'time_hr'],
    ['squash', 'Squash', 'Squash', 'time_hr'],
    ['table_tennis', 'Table tennis', 'Tischtennis', 'time_hr'],
  ],
  combat: [
    ['boxing', 'Boxing', 'Boxen', 'time_hr'],
    ['kickboxing', 'Kickboxing', 'Kickboxen', 'time_hr'],
    ['martial_arts', 'Martial arts', 'Kampfsport', 'time_hr'],
  ],
  climb: [
    ['climbing', 'Climbing', 'Klettern', 'time_hr', 'ROCK_CLIMBING'],
    ['bouldering', 'Bouldering', 'Bouldern', 'time_hr'],
  ],
  winter: [
    ['cross_country_skiing', 'Cross-country skiing', 'Skilanglauf', 'route'],
    ['downhill_skiing', 'Downhill skiing', 'Ski alpin', 'route', 'SKIING'],
    ['snowboarding', 'Snowboarding', 'Snowboarden', 'route'],
    ['ice_skating', 'Ice skating', 'Eislaufen', 'time_hr'],
    ['curling', 'Curling', 'Curling', 'time_hr'],
  ],
  water: [
    ['paddling', 'Paddling', 'Paddeln', 'route', 'PADDLE_SPORTS'],
    ['surfing', 'Surfing', 'Surfen', 'time_hr'],
    ['sailing', 'Sailing', 'Segeln', 'route'],
    ['water_fitness', 'Water fitness', 'Aquafitness', 'time_hr'],
  ],
  other: [
    ['inline_skating', 'Inline skating', 'Inlineskaten', 'route', 'SKATING'],
    ['equestrian', 'Horse riding', 'Reiten', 'time_hr', 'EQUESTRIAN_SPORTS'],
    ['golf', 'Golf', 'Golf', 'time_hr'],
    ['other', 'Other', 'Sonstiges', 'time_hr'],
  ],
} satisfies Record<string, Row[]>;

/**
 * Follows the table: `satisfies` checks the rows but keeps the literal family names, whereas a
 * `Record<string, Row[]>` annotation would widen this type to `string`.
 */
export type ActivityFamily = keyof typeof FAMILIES;

/**
 * One table row with its family written into it, so that lookups by key or import name need no
 * second search for the family.
 */
export interface ActivityTypeDef {
  /**
   * The identifier that entries store. `movementOf` takes the part before the first underscore as
   * the movement, so `running_trail` counts as `running`; a new key's prefix therefore decides
   * what it is grouped with.
   */
  readonly key: string;
  /**
   * Also the name written into an entry's snapshot, whatever language the reader uses.
   */
  readonly en: string;
  readonly de: string;
  readonly family: ActivityFamily;
  /**
   * Selects the metric list in `ACTIVITY_TIER_METRICS`, and through it the inputs of a new
   * interval.
   */
  readonly tier: ActivityTier;
  /** How health-data imports spell this type. */
  readonly healthEnums: readonly string[];
}

/**
 * `Object.keys` is typed as `string[]`, hence the cast. Its order is that of the table, and
 * `activityFamilyGroups` returns the groups in this order, so moving a family in the table moves
 * it when browsing.
 */
export const ACTIVITY_FAMILIES = Object.keys(FAMILIES) as readonly ActivityFamily[];

/**
 * Flattens the families into one list, in table order. The `Row` annotation gives rows of
 * different lengths one shape, so that `others` collects what follows the tier and is empty for a
 * row that ends there.
 */
export const ACTIVITY_TYPES: readonly ActivityTypeDef[] = ACTIVITY_FAMILIES.flatMap((family) =>
  FAMILIES[family].map(([key, en, de, tier, ...others]: Row) => {
    // For `cycling` this gives `['CYCLING', 'BIKING']`, so both spellings resolve to the key
    // `cycling`. Matching is by exact case. A name must belong to one type only: the lookup is a
    // `Map`, in which a later row would silently replace an earlier one.
    return { key, en, de, family, tier, healthEnums: [key.toUpperCase(), ...others] };
  }),
);

/** The catch-all type. */
export const ACTIVITY_TYPE_JOKER = 'other';

/** Families that show a speed in km/h instead of a pace. */
export const SPEED_FAMILIES: ReadonlySet<ActivityFamily> = new Set(['cycle']);

/**
 * The one place that says which metrics a tier offers; the order here is the order of the fields
 * in `activityMetricsSchema`. `activityTypeHasDistance` looks for `distance` in these lists, and
 * unknown types fall back to `time_hr`, so adding it there would give them a distance as well.
 * `rest` is listed, but `activityIntervalPlannedMetrics` filters it out: a `time_hr` interval
 * starts with `duration` and `hr_zone`, both null.
 */
export const ACTIVITY_TIER_METRICS: Readonly<Record<ActivityTier, readonly string[]>> = {
  route: ['duration', 'distance', 'pace', 'hr_zone', 'rest'],
  distance: ['duration', 'distance', 'pace', 'hr_zone', 'rest'],
  time_hr: ['duration', 'hr_zone', 'rest'],
};

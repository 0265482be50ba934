/*
 * Holds the catalogue of metrics as plain data. Each `family` call takes a domain, settings shared
 * by its metrics and a table from bare key to German name, English name and unit; an optional
 * fourth element holds what differs for one metric. The results are spread into one list, from
 * which the catalogue module builds its lookups for names, classes and consent. Key and domain
 * belong together: protein_g stands under both health and nutrition, and only the domain keeps the
 * two apart. In a lookup by key, the later of two equal keys would win.
 */
import { family, type MetricDefinition, type MetricScale } from './metric-definition';

/**
 * For answers on ten steps that carry no words in either language. The wellness family sets it for
 * its metrics and recovery_score opts out with `scale: null`, so a metric added there gets this
 * scale unless it says otherwise. The bounds describe a single answer; the day's value is a mean,
 * because the family sets `daily` to 'avg'. Two answers of 7 and 8 with equal weight fold to 15 /
 * 2 = 7.5, which lies within the bounds but on none of the steps, so code that reads daily values
 * can't count on whole numbers.
 */
const ONE_TO_TEN: MetricScale = { min: 1, max: 10, wordsDe: null, wordsEn: null };

/**
 * The words stand in step order, one for each whole number from `min` to `max`. A value's word is
 * at index value - 1, so 3 belongs to 'Mittel' and 'Medium' at index 2. The lowest step says that
 * no strength was given, so 1 isn't simply a weaker 2. A new step needs a word at the same place
 * in both lists and a higher `max`; put in the middle, it would give numbers that are already
 * stored another word. In this list only menstruation_flow uses the scale; flow_intensity in the
 * cycle family sets none.
 */
const FLOW: MetricScale = {
  min: 1,
  max: 4,
  wordsDe: ['Ohne Angabe', 'Leicht', 'Mittel', 'Stark'],
  wordsEn: ['Unspecified', 'Light', 'Medium', 'Heavy'],
};

/**
 * Not the same as having no scale: cervical_mucus_quality carries a scale object that names
 * neither bounds nor words, where recovery_score has null instead of an object. Code that reads a
 * scale must therefore check `min` and `max` themselves and not conclude from the object that
 * there are bounds. Arithmetic on them wouldn't fail loudly at run time: null - null is 0 in
 * JavaScript, so a position computed from the span would divide by zero. The profile doesn't tell
 * the cases apart either, since P6 is also set for metrics whose scale has bounds.
 */
const OPEN_SCALE: MetricScale = { min: null, max: null, wordsDe: null, wordsEn: null };

/** Every metric that the system names, one line each. All other tables are derived from this one. */
export const METRICS: readonly MetricDefinition[] = [
  ...family(
    'health',
    { metricClass: 'A', daily: 'sum', profile: 'P3', consent: 'activity' },
    {
      steps: ['Schritte', 'Steps', '', { aliases: 'steps_daily daily_steps' }],
      active_energy_kcal: [
        'Aktive Energie',
        'Active energy',
        'kcal',
        { aliases: 'active_calories active_energy_burned' },
      ],
      basal_energy_kcal: [
        'Ruheenergie',
        'Resting energy',
        'kcal',
        { aliases: 'basal_energy_burned' },
      ],
      flights_climbed: ['Stockwerke', 'Flights climbed', ''],
    },
  ),
  ...family(
    'health',
    { metricClass: 'B', daily: 'sum', profile: 'P3', consent: 'activity' },
    {
      total_calories_burned: ['Gesamtenergie', 'Total energy', 'kcal'],
      distance_meters: ['Strecke', 'Distance', 'm'],
      distance_walking_running: ['Geh- und Laufstrecke', 'Walking and running distance', 'm'],
      distance_cycling: ['Radstrecke', 'Cycling distance', 'm'],
      distance_swimming: ['Schwimmstrecke', 'Swimming distance', 'm'],
    },
  ),
  ...family(
    'health',
    { metricClass: 'C', daily: 'sum', profile: 'P3', consent: 'activity' },
    {
      distance_km: ['Distanz', 'Distance', 'km'],
      exercise_minutes: ['Trainingszeit', 'Exercise time', 'min'],
      move_minutes: ['Bewegungsminuten', 'Move minutes', 'min'],
    },
  ),
  ...family(
    'health',
    { metricClass: 'C', daily: 'avg', profile: 'P2', consent: 'vitals' },
    {
      heart_rate: ['Herzfrequenz', 'Heart rate', 'bpm', { metricClass: 'A', profile: 'none' }],
      heart_rate_bpm: ['Puls', 'Pulse', 'bpm', { metricClass: 'D', profile: 'P0' }],
      resting_hr_bpm: [
        'Ruheherzfrequenz',
        'Resting heart rate',
        'bpm',
        { aliases: 'resting_heart_rate' },
      ],
      hrv_rmssd_ms: ['HRV (RMSSD)', 'HRV (RMSSD)', 'ms'],
      hrv_sdnn_ms: ['HRV (SDNN)', 'HRV (SDNN)', 'ms'],
      spo2_pct: [
        'Blutsauerstoff',
        'Blood oxygen',
        '%',
        { aliases: 'blood_oxygen oxygen_saturation' },
      ],
      vo2_max: ['VO₂max', 'VO₂ max', 'mL/kg/min', { daily: 'latest', profile: 'P1' }],
      respiratory_rate: ['Atemfrequenz', 'Respiratory rate', '/min'],
      body_temperature: [
        'Körpertemperatur',
        'Body temperature',
        '°C',
        { profile: 'P0', aliases: 'body_temp_c', listsEntries: true },
      ],
      fev_l: [
        'Einsekundenkapazität',
        'Forced expiratory volume',
        'L',
        { profile: 'P0', listsEntries: true },
      ],
      blood_pressure_systolic: [
        'Blutdruck (systolisch)',
        'Blood pressure (systolic)',
        'mmHg',
        { metricClass: 'D', profile: 'P5', aliases: 'bp_systolic' },
      ],
      blood_pressure_diastolic: [
        'Blutdruck (diastolisch)',
        'Blood pressure (diastolic)',
        'mmHg',
        { metricClass: 'D', profile: 'P5', aliases: 'bp_diastolic' },
      ],
      cardiovascular_day_input: [
        'Berechnungsgrundlage Puls',
        'Pulse calculation input',
        '',
        { metricClass: 'E', daily: 'latest', profile: 'none' },
      ],
    },
  ),
  ...family(
    'health',
    { metricClass: 'C', daily: 'avg', consent: 'blood_markers', listsEntries: true },
    {
      blood_glucose: ['Blutzucker (mmol/L)', 'Blood glucose (mmol/L)', 'mmol/L'],
      blood_glucose_mgdl: ['Blutzucker (mg/dL)', 'Blood glucose (mg/dL)', 'mg/dL'],
      insulin_delivery_iu: ['Insulin', 'Insulin', 'IU', { daily: 'sum' }],
    },
  ),
  ...family(
    'health',
    { profile: 'P1', consent: 'body' },
    {
      body_weight: [
        'Körpergewicht',
        'Body weight',
        'kg',
        { aliases: 'body_weight_kg', axisMinSpan: 2 },
      ],
      height_cm: ['Körpergröße', 'Height', 'cm'],
      body_fat_pct: ['Körperfett', 'Body fat', '%', { axisMinSpan: 2 }],
      bmi: ['BMI', 'BMI', '', { axisMinSpan: 1 }],
      lean_body_mass_kg: ['Fettfreie Masse', 'Lean body mass', 'kg', { axisMinSpan: 2 }],
      muscle_mass_kg: ['Muskelmasse', 'Muscle mass', 'kg', { axisMinSpan: 2 }],
      neck_cm: ['Halsumfang', 'Neck', 'cm'],
      shoulder_cm: ['Schulterumfang', 'Shoulders', 'cm'],
      chest_cm: ['Brustumfang', 'Chest', 'cm'],
      waist_circumference: ['Taillenumfang', 'Waist', 'cm', { aliases: 'waist_cm' }],
      hip_cm: ['Hüftumfang', 'Hips', 'cm'],
      bicep_cm: ['Oberarmumfang', 'Upper arm', 'cm'],
      forearm_cm: ['Unterarmumfang', 'Forearm', 'cm'],
      thigh_cm: ['Oberschenkelumfang', 'Thigh', 'cm'],
      calf_cm: ['Wadenumfang', 'Calf', 'cm'],
    },
  ),
  ...family(
    'health',
    { metricClass: 'C', daily: 'sum', profile: 'P4', consent: 'sleep' },
    {
      sleep_asleep_min: ['Schlafzeit', 'Time asleep', 'min'],
      sleep_awake_min: ['Wachzeit', 'Time awake', 'min'],
      sleep_in_bed_min: ['Zeit im Bett', 'Time in bed', 'min'],
      sleep_deep_min: ['Tiefschlaf', 'Deep sleep', 'min'],
      sleep_light_min: ['Leichtschlaf', 'Light sleep', 'min'],
      sleep_rem_min: ['REM-Schlaf', 'REM sleep', 'min'],
      // Reported for the whole night, so a second report corrects the first.
      sleep_hours: [
        'Schlafdauer',
        'Sleep duration',
        'h',
        { metricClass: 'D', daily: 'latest', profile: 'P0', axisMinSpan: 2 },
      ],
      sleep_efficiency_pct: [
        'Schlafeffizienz',
        'Sleep efficiency',
        '%',
        { daily: 'avg', profile: 'P2' },
      ],
      sleep_score: ['Schlafwert', 'Sleep score', '', { daily: 'latest', profile: 'P2' }],
    },
  ),
  ...family(
    'health',
    { daily: 'sum', profile: 'P3', consent: 'nutrition' },
    {
      calories_kcal: ['Kalorien', 'Calories', 'kcal'],
      protein_g: ['Protein', 'Protein', 'g'],
      carbs_g: ['Kohlenhydrate', 'Carbohydrates', 'g'],
      fat_g: ['Fett', 'Fat', 'g'],
      fiber_g: ['Ballaststoffe', 'Fibre', 'g'],
      daily_water_ml: ['Wasser', 'Water', 'mL'],
    },
  ),
  // Answered with yes or no, so there is no trend to draw.
  ...family(
    'health',
    { profile: 'none', consent: 'nutrition' },
    {
      nutrition_logged: ['Ernährung erfasst', 'Nutrition logged', ''],
      calorie_goal_hit: ['Kalorienziel erreicht', 'Calorie goal met', ''],
      protein_goal_hit: ['Proteinziel erreicht', 'Protein goal met', ''],
    },
  ),
  ...family(
    'health',
    { daily: 'avg', profile: 'P6', consent: 'wellness', scale: ONE_TO_TEN },
    {
      mood: ['Stimmung', 'Mood', ''],
      energy_level: ['Energielevel', 'Energy level', ''],
      motivation: ['Motivation', 'Motivation', ''],
      stress_level: ['Stress', 'Stress', '', { aliases: 'stress' }],
      soreness_level: ['Muskelkater', 'Muscle soreness', '', { aliases: 'soreness' }],
      recovery_score: [
        'Erholungswert',
        'Recovery score',
        '',
        { metricClass: 'E', daily: 'latest', profile: 'P2', scale: null },
      ],
    },
  ),
  ...family(
    'health',
    { profile: 'P6', consent: 'reproductive' },
    {
      menstruation_flow: ['Stärke der Blutung', 'Menstrual flow', '', { scale: FLOW }],
      cervical_mucus_quality: ['Zervixschleim', 'Cervical mucus', '', { scale: OPEN_SCALE }],
    },
  ),
  ...family(
    'workout',
    { metricClass: 'E', daily: 'sum', profile: 'none' },
    {
      sessions: ['Trainingseinheiten', 'Workout sessions', ''],
      volume: ['Trainingsvolumen', 'Workout volume', 'kg', { aliases: 'workout-volume' }],
      sets: ['Sätze', 'Sets', ''],
      one_rep_max: [
        'Maximalkraft (1RM)',
        'One-rep max',
        'kg',
        { metricClass: 'D', daily: 'latest', profile: 'P7' },
      ],
      adherence: [
        'Trainingstreue',
        'Training adherence',
        '%',
        { shortDe: 'Treue', daily: 'avg', aliases: 'workout-adherence' },
      ],
    },
  ),
  ...family(
    'nutrition',
    { metricClass: 'E', daily: 'sum', profile: 'none' },
    {
      calories: ['Kalorien', 'Calories', 'kcal', { aliases: 'nutrition-calories' }],
      protein_g: ['Protein', 'Protein', 'g'],
      carbs_g: ['Kohlenhydrate', 'Carbohydrates', 'g'],
      fat_g: ['Fett', 'Fat', 'g'],
    },
  ),
  ...family(
    'supplement',
    { metricClass: 'E', daily: 'avg', profile: 'none' },
    {
      adherence: [
        'Einnahmetreue Supplemente',
        'Supplement adherence',
        '%',
        { shortDe: 'Einnahmetreue', aliases: 'adherence' },
      ],
    },
  ),
  ...family(
    'cycle',
    { metricClass: 'E', daily: 'avg', profile: 'none' },
    {
      mood_score: ['Stimmungswert', 'Mood score', ''],
      flow_intensity: ['Blutungsstärke', 'Flow intensity', ''],
    },
  ),
];

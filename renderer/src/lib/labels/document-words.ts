/*
 * Turns the name of a member inside a stored document into a label in the reader's language.
 * Several names may share one text, but a name listed under two texts makes `wordsFor` throw as
 * soon as the module loads.
 */
import type { TFunction } from 'i18next';
import { columnWords } from './column-words';
import { wordsFor } from './names-by-text';

/** The members of prescriptions, nutrition plans and questionnaires. */
const memberWords = wordsFor({
  'workouts.setEditor.set.head': 'sets',
  'enums.metricField.reps': 'reps reps_min reps_max',
  'enums.metricField.weight': 'weight_kg',
  'enums.metricField.rest': 'rest_seconds',
  'enums.metricField.rpe': 'expected_rpe',
  'enums.metricField.duration': 'duration_seconds duration',
  'enums.metricField.distance': 'distance_m distance',
  'enums.metricField.pace': 'pace',
  'enums.metricField.hr_zone': 'hr_zone',
  'enums.metricField.calories': 'calories_kcal',
  'enums.metricField.tempo': 'tempo_down pause_bottom tempo_up pause_top',
  'nutrition.mealSchedule.form.mealType': 'meals',
  'columns.food': 'foods',
  'nutrition.recipes.protein': 'protein',
  'nutrition.recipes.carbs': 'carbs',
  'nutrition.recipes.fat': 'fat',
  'nutrition.recipes.fiber': 'fiber',
  'nutrition.sugar': 'sugar',
  'nutrition.water': 'water',
  'nutrition.salt': 'salt',
  'common.day': 'days workouts overrides day_templates',
  'search.entityLabel.exercise': 'exercises',
  'surveys.builder.pageProps': 'pages',
  'surveys.builder.question': 'elements',
  'surveys.builder.choices': 'choices',
  'surveys.form.required': 'isRequired',
});

/**
 * The check on `names` is needed because `memberWords.label` also answers for a name it lacks,
 * with a humanized form, and `columnWords` would then never be asked. A name that both know gets
 * the text from here.
 */
export const memberLabel = (t: TFunction, name: string): string =>
  (memberWords.names.includes(name) ? memberWords : columnWords).label(t, name);

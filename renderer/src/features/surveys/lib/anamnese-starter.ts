/*
 * Builds a ready-made questionnaire of four pages: goals, health, everyday life and body. The
 * texts are passed in already translated and copied into the schema, while the answer keys and
 * choice values are fixed and the same in each language. The page list replaces the single empty
 * page that createEmptyFormSchema brings.
 */
import type { FormSchema, Question, QuestionType } from '@shared/surveys/form-schema';
import type { TFunction } from 'i18next';
import type { words } from './anamnese-starter.words';
import { createEmptyFormSchema } from './form-factories';

/* The clients' app has the same answer keys and values: neither side may change them alone. */
const ANAMNESE_COMPLAINTS_QUESTION = 'anamnese_complaints';
/**
 * The metric keys differ from the names of the questions: the answer to anamnese_weight_kg is
 * tracked as body_weight.
 */
const ANAMNESE_HEIGHT_METRIC_KEY = 'height_cm';
const ANAMNESE_WEIGHT_METRIC_KEY = 'body_weight';

/**
 * The keys come from the word list, so a text used below but missing there fails to compile.
 */
export type AnamneseStarterStrings = Readonly<
  Record<keyof typeof words.surveys.anamnese.starter, string>
>;

/**
 * With returnObjects, i18next gives back the whole group of texts instead of one string.
 */
export const anamneseStarterStrings = (t: TFunction): AnamneseStarterStrings =>
  t('surveys.anamnese.starter', { returnObjects: true });

/**
 * The name serves as the id too, so names must stay unique within the form.
 */
const ask = (
  name: string,
  type: QuestionType,
  title: string,
  more: Partial<Question> = {},
): Question => ({ id: name, type, name, title, ...more });

const measured = (metricKey: string) => ({
  metadata: { progressTracking: { enabled: true, metricKey, autoSave: true } },
});

/** A first questionnaire for prospects. It asks for no files, which a public form can't take. */
export function createAnamneseStarterSchema(formId: string, s: AnamneseStarterStrings): FormSchema {
  const experience = [
    { value: 'beginner', text: s.experienceBeginner },
    { value: 'intermediate', text: s.experienceIntermediate },
    { value: 'advanced', text: s.experienceAdvanced },
  ];
  // The stored values are not translated, because the condition on the detail question compares
  // with 'yes', whatever the label says.
  const yesOrNo = [
    { value: 'yes', text: s.yes },
    { value: 'no', text: s.no },
  ];
  const goals = [
    ask('anamnese_goals', 'textarea', s.goals, { description: s.goalsHint, required: true }),
    ask('anamnese_experience', 'radio', s.experience, { choices: experience }),
    ask('anamnese_available_days', 'number', s.availableDays),
  ];
  // The detail question's condition becomes {anamnese_complaints} = 'yes', so it stays hidden
  // after a "No".
  const health = [
    ask(ANAMNESE_COMPLAINTS_QUESTION, 'radio', s.complaints, { choices: yesOrNo, required: true }),
    ask('anamnese_complaints_detail', 'textarea', s.complaintsDetail, {
      visibleIf: `{${ANAMNESE_COMPLAINTS_QUESTION}} = 'yes'`,
    }),
    ask('anamnese_conditions', 'textarea', s.conditions, { description: s.conditionsHint }),
    ask('anamnese_medication', 'textarea', s.medication, { description: s.medicationHint }),
  ];
  const lifestyle = [
    ask('anamnese_sleep', 'text', s.sleep, { description: s.sleepHint }),
    ask('anamnese_stress', 'slider', s.stress, {
      description: s.stressHint,
      min: 1,
      max: 10,
      step: 1,
    }),
    ask('anamnese_nutrition', 'textarea', s.nutrition, { description: s.nutritionHint }),
  ];
  const body = [
    ask('anamnese_height_cm', 'number', s.height, measured(ANAMNESE_HEIGHT_METRIC_KEY)),
    ask('anamnese_weight_kg', 'number', s.weight, measured(ANAMNESE_WEIGHT_METRIC_KEY)),
  ];
  // The spread comes first: version and settings stay, and the pages below win.
  return {
    ...createEmptyFormSchema(formId, s.formTitle),
    pages: [
      { id: 'page-goals', title: s.pageGoals, elements: goals },
      { id: 'page-health', title: s.pageHealth, elements: health },
      { id: 'page-lifestyle', title: s.pageLifestyle, elements: lifestyle },
      { id: 'page-body', title: s.pageBody, elements: body },
    ],
  };
}

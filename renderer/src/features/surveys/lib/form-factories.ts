import {
  type Choice,
  elementsOf,
  type FormSchema,
  type Page,
  type Question,
  type QuestionType,
} from '@shared/surveys/form-schema';

export const freshId = (prefix: 'page' | 'q'): string =>
  `${prefix}-${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;

/** Random, so that a new question never inherits the stored answers of a removed one. */
export function freshAnswerKey(schema: FormSchema): string {
  const key = `q_${crypto.randomUUID().slice(0, 8)}`;
  return elementsOf(schema).some(({ name }) => name === key) ? freshAnswerKey(schema) : key;
}

/** Whether nobody has chosen the key, so that it names nothing. */
export const isFreshAnswerKey = (key: string): boolean => /^q_[0-9a-f]{8}$/.test(key);

export const createEmptyFormSchema = (id: string, title = ''): FormSchema => ({
  version: '1.0.0',
  id,
  title,
  pages: [{ id: 'page-1', elements: [] }],
  settings: { autosave: true },
});

export const createPage = (): Page => ({ id: freshId('page'), elements: [] });

const unnamedChoice = (number: number, key: string | number = number): Choice => ({
  value: `option_${key}`,
  text: `Option ${number}`,
});

export const isUnnamed = ({ value, text }: Choice): boolean =>
  String(value).startsWith('option_') && /^Option \d+$/.test(text);

/** Random, so that a new choice never inherits the stored answers of a removed one. */
export const withNewChoice = (choices: readonly Choice[]): Choice[] => [
  ...choices,
  unnamedChoice(choices.length + 1, crypto.randomUUID().slice(0, 8)),
];

/**
 * What is stored for a choice with this first label. Answers keep it for ever, so it says what was
 * picked even where today's label may not stand for it.
 */
export function choiceValue(label: string, others: readonly Choice[]): string {
  const words = label.replaceAll('"', '').trim();
  const isTaken = (value: string) => others.some((other) => String(other.value) === value);
  let value = words;
  for (let number = 2; isTaken(value); number += 1) value = `${words} ${number}`;
  return value;
}

/**
 * The choices with another label for one of them. If it is what a second one stores or is called, the two
 * change places, or who picks "No" would have answered "Yes". `before` is from before anything was typed,
 * as "No" may only be the beginning of "Not sure".
 */
export function relabelled(
  choices: readonly Choice[],
  before: readonly Choice[],
  position: number,
  text: string,
): Choice[] {
  const sameWord = (other: unknown) =>
    choiceValue(String(other), []).toLowerCase() === choiceValue(text, []).toLowerCase();
  const meant = before.findIndex((choice) => sameWord(choice.value) || sameWord(choice.text));
  const places = new Map(
    meant < 0
      ? []
      : [
          [position, meant],
          [meant, position],
        ],
  );
  return choices.map((choice, index) => ({
    ...choice,
    value: before[places.get(index) ?? index]?.value ?? choice.value,
    ...(index === position && { text }),
  }));
}

export const ratingChoices = (min: number, max: number): Choice[] =>
  Array.from({ length: max - min + 1 }, (_, index) => ({
    value: min + index,
    text: String(min + index),
  }));

/** Older readers take the scale's length from the choices, of which those that are named stay. */
export const ratingScale = (min: number, max: number, named: readonly Choice[] = []) => ({
  rateMin: min,
  rateMax: max,
  choices: ratingChoices(min, max).map(
    (point) => named.find(({ value }) => value === point.value) ?? point,
  ),
});

const TWO_CHOICES = { choices: [unnamedChoice(1), unnamedChoice(2)] };

const DEFAULTS: Partial<Record<QuestionType, Partial<Question>>> = {
  radio: TWO_CHOICES,
  checkbox: TWO_CHOICES,
  dropdown: TWO_CHOICES,
  autocomplete: TWO_CHOICES,
  rating: ratingScale(1, 5),
  slider: { min: 0, max: 100, step: 1 },
  content_text: { title: 'Text Block', metadata: { content: { text: '' } } },
  content_image: { title: 'Image', metadata: { content: {} } },
  content_video: { title: 'Video', metadata: { content: {} } },
  content_pdf: { title: 'PDF Document', metadata: { content: {} } },
};

export const createQuestion = (type: QuestionType, name: string): Question => ({
  id: freshId('q'),
  type,
  name,
  ...DEFAULTS[type],
});

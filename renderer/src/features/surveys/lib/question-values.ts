import { asRecord, isFiniteNumber, isRecord, isText } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { answerNumber, answerText, type Page, type Question } from '@shared/surveys/form-schema';
import { formatUpTo } from '@/lib/format';

export const MAX_STARS = 20;
const ANSWER_DECIMALS = 4;

/** A number in the usual notation and in full. Anything else is shown as it is. */
export function numericAnswerText(value: unknown): string {
  const number = answerNumber(value);
  return number === null ? answerText(value) : formatUpTo(number, ANSWER_DECIMALS);
}

/** Older forms keep a slider's bounds among its validators. */
export function readValidatorParam({ validators }: Question, kind: 'min' | 'max' | 'step') {
  const params = validators?.find(({ type }) => type === kind)?.params;
  return isFiniteNumber(params) ? params : undefined;
}

export const sliderScale = (question: Question) => ({
  min: question.min ?? readValidatorParam(question, 'min') ?? 0,
  max: question.max ?? readValidatorParam(question, 'max') ?? 100,
  step: question.step ?? readValidatorParam(question, 'step') ?? 1,
});

export function sliderPercent(question: Question, value: unknown): number {
  const { min, max } = sliderScale(question);
  return max > min
    ? clamp((((answerNumber(value) ?? min) - min) / (max - min)) * 100 || 0, 0, 100)
    : 0;
}

export const ratingMax = ({ rateMax, choices }: Question): number =>
  rateMax ?? (choices?.length || 5);

/** The lowest and the highest number that can be answered, where there is a scale. */
export function scaleOf(question: Question): { min: number; max: number } | undefined {
  if (question.type === 'slider') {
    const { min, max } = sliderScale(question);
    return { min, max };
  }
  if (question.type !== 'rating') return undefined;
  return { min: question.rateMin ?? 1, max: ratingMax(question) };
}

export const choiceLabel = ({ choices }: Question, value: unknown): string =>
  choices?.find((choice) => String(choice.value) === answerText(value))?.text || answerText(value);

const filled = (value: unknown) => (isText(value) && value.trim()) || undefined;

/** An uploaded file of an answer. Without a `name` the caller says "File". */
export function fileReference(value: unknown): {
  url: string | undefined;
  name: string | undefined;
} {
  const fields = asRecord(value);
  const url =
    isText(value) && /^https?:\/\//i.test(value.trim()) ? value.trim() : filled(fields.url);
  const name =
    filled(fields.filename) ?? filled(fields.name) ?? filled(url?.split('?')[0]?.split('/').at(-1));
  return { url, name: name ?? (isRecord(value) || url ? undefined : answerText(value)) };
}

const quoted = (text: string) => (text.includes("'") ? `"${text}"` : `'${text}'`);

/**
 * The conditions that hold for one particular answer to the question. Who leaves a switch as it is has
 * said no, but only if they were asked.
 */
export function answerConditions({ type, name, choices, visibleIf }: Question, page?: Page) {
  if (type === 'switch') {
    const asked = [page?.visibleIf, visibleIf].flatMap((text) => (text?.trim() ? `(${text})` : []));
    return [
      { answer: true, condition: `{${name}} = true` },
      { answer: false, condition: [`{${name}} != true`, ...asked].join(' and ') },
    ];
  }
  const operator = type === 'checkbox' ? 'contains' : '=';
  return (choices ?? []).map(({ value, text }) => ({
    answer: text,
    condition: `{${name}} ${operator} ${quoted(String(value))}`,
  }));
}

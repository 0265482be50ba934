/*
 * Shows one answer in the way its question type asks for: plain text, a number, badges, stars, a
 * bar, files or Markdown. A missing answer is dealt with before the type is looked at. What
 * remains is turned into one text and a list without repeats, and each case takes the form it
 * needs.
 */
import { isText } from '@shared/core/guards';
import { answerList, answerText, isUnanswered, type Question } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { Markdown } from '@/components/markdown';
import { Badge } from '@/components/ui';
import { ProgressBar } from '@/components/ui/progress-bar';
import { formatDate } from '@/lib/format';
import {
  choiceLabel,
  fileReference,
  MAX_STARS,
  numericAnswerText,
  ratingMax,
  sliderPercent,
} from '../../lib/question-values';
import { FileLine } from './file-line';

export function AnswerValue({ question, value }: { question: Question; value: unknown }) {
  const { t } = useTranslation();
  if (isUnanswered(value))
    return <p className="text-foreground-subtle italic">{t('surveys.form.noAnswer')}</p>;
  const text = answerText(value);
  // A Map keeps one entry per key, so the answers a, b, a leave a and b. The text also serves as
  // the React key below, where repeats would clash.
  const distinct = [...new Map(answerList(value).map((each) => [answerText(each), each]))];

  switch (question.type) {
    case 'text':
    case 'textarea':
    case 'email':
    case 'url':
      return <p className="whitespace-break-spaces">{text}</p>;
    case 'number':
      return <p className="figures">{numericAnswerText(value)}</p>;
    case 'date':
      // Only a text is formatted as a date; another kind of value appears as its plain answer
      // text.
      return <p>{isText(value) ? formatDate(value, value) : text}</p>;
    case 'radio':
    case 'dropdown':
    case 'autocomplete':
      return <p>{choiceLabel(question, value)}</p>;
    case 'checkbox':
      return (
        <p className="flex flex-wrap gap-1">
          {distinct.map(([key]) => (
            <Badge key={key} size="md" className="text-foreground">
              {choiceLabel(question, key)}
            </Badge>
          ))}
        </p>
      );
    case 'rating':
      return (
        <Stars filled={Number(value)} max={ratingMax(question)} text={numericAnswerText(value)} />
      );
    case 'slider':
      return (
        <div className="figures flex items-center gap-3">
          <ProgressBar
            percent={sliderPercent(question, value)}
            aria-label={question.title ?? question.name}
            className="w-40"
          />
          {numericAnswerText(value)}
        </div>
      );
    case 'switch':
      return (
        <p>
          <Badge variant={value ? 'success' : 'default'}>
            {t(value ? 'common.yes' : 'common.no')}
          </Badge>
        </p>
      );
    case 'file':
      return distinct.map(([key, file]) => <FileLine key={key} {...fileReference(file)} />);
    case 'richtext':
      return <Markdown text={text} />;
    // A type without a case of its own still shows its raw value as JSON, so the answer isn't lost
    // from view.
    default:
      return <p className="font-mono">{JSON.stringify(value)}</p>;
  }
}

function Stars({ filled, max, text }: { filled: number; max: number; text: string }) {
  // The index starts at 0, so filled 3 with five stars drawn gives ★★★☆☆, and 2.5 also fills
  // three. If filled is NaN, each comparison is false and the stars stay empty. MAX_STARS limits
  // the drawn stars only; the text beside them keeps the full max.
  const stars = Array.from({ length: Math.min(max, MAX_STARS) }, (_, index) =>
    index < filled ? '★' : '☆',
  );
  return (
    <p className="figures flex items-center gap-2">
      <span aria-hidden className="text-sm text-warning-ink">
        {stars.join('')}
      </span>
      {text}/{max}
    </p>
  );
}

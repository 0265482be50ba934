/*
 * Draws one answer of a comparison as a card, with the earlier value on the left and the current
 * one on the right. Answers that come with a word diff get their removed and added words marked;
 * others are turned into text, a date, yes or no, a number or a file view by their kind. Both ways
 * end in the same two-sided layout, which fills in a "no answer" text for an empty side. Added and
 * removed choices follow below as badges.
 */
import { jsonValue } from '@shared/core/json-column';
import { answerComparisonValue, type SurveyAnswerDiff } from '@shared/surveys/survey-diff';
import { currentSegments, previousSegments, type WordDiffSegment } from '@shared/surveys/word-diff';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, DeltaChip, UIcon } from '@/components/ui';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { formatDate } from '@/lib/format';
import { numericAnswerText } from '../../lib/question-values';
import { AnswerValue } from '../answers/answer-value';
import { QuestionTypeBadge } from '../survey-badges';

export function AnswerDiffCard({ answer }: { answer: SurveyAnswerDiff }) {
  const { t } = useTranslation();
  const { nameFor } = useMetricDisplayNames();
  // The word diff decides the layout: if it is present, the plain texts and numbers aren't used.
  // The choices are independent of it and can appear under either form.
  const { label, words, choices, metricKey } = answer;
  return (
    <li className="flex flex-col gap-2 border-hairline border-t py-3">
      <div className="flex items-center gap-2">
        <span className="truncate font-medium" title={label}>
          {label}
        </span>
        <QuestionTypeBadge type={answer.type} />
        {metricKey && (
          <span className="shrink-0 text-2xs text-foreground-subtle">
            {t('surveys.diff.metric', { name: nameFor(metricKey) })}
          </span>
        )}
      </div>
      {words ? (
        <BeforeAndAfter
          answer={answer}
          before={marked(previousSegments(words))}
          after={marked(currentSegments(words))}
        />
      ) : (
        <ScalarAnswerDiff answer={answer} />
      )}
      {choices && (
        <div className="flex flex-wrap gap-1 empty:hidden">
          {choices.removed.map((each) => (
            <Badge key={`-${each}`} variant="danger">
              − {each}
            </Badge>
          ))}
          {choices.added.map((each) => (
            <Badge key={`+${each}`} variant="success">
              + {each}
            </Badge>
          ))}
        </div>
      )}
    </li>
  );
}

/**
 * The first heading spans two of the three columns, the value and the arrow, which puts the second
 * heading right above the current value. The earlier wording of the question is added only if it
 * differs from today's.
 */
function BeforeAndAfter({
  answer: { label, previousLabel },
  before,
  after,
  trailing,
}: {
  answer: SurveyAnswerDiff;
  before: ReactNode;
  after: ReactNode;
  trailing?: ReactNode;
}) {
  const { t } = useTranslation();
  // Stands in for any falsy side, so callers may pass null or false for a missing answer.
  const none = <span className="text-foreground-subtle italic">{t('surveys.diff.noAnswer')}</span>;
  return (
    <div className="wrap-anywhere grid grid-cols-[1fr_auto_1fr] gap-x-4 whitespace-break-spaces">
      <span className="col-span-2 text-2xs text-foreground-subtle">
        {t('surveys.diff.beforeLabel')}
        {previousLabel !== label && ` · ${previousLabel}`}
      </span>
      <span className="text-2xs text-foreground-subtle">{t('surveys.diff.afterLabel')}</span>
      <div className="min-w-0">{before || none}</div>
      <UIcon name="arrow-right" size={14} className="mt-0.5 text-foreground-subtle" />
      <div className="min-w-0">
        {after || none}
        {trailing}
      </div>
    </div>
  );
}

/**
 * Gives false if no segment holds text, also for an empty list, so that the "no answer" text shows
 * instead of a blank. A plain "slept " followed by a removed "well" gives "slept " unmarked and
 * "well" as deleted text. The position serves as key because the same word can occur more than
 * once.
 */
const marked = (segments: readonly WordDiffSegment[]): ReactNode =>
  segments.some(({ text }) => text) &&
  [...segments.entries()].map(([position, { kind, text }]) => {
    if (kind === 'removed')
      return (
        <del key={position} className="rounded-inner bg-danger-surface text-danger-ink">
          {text}
        </del>
      );
    return kind === 'added' ? (
      <ins
        key={position}
        className="rounded-inner bg-success-surface text-success-ink no-underline"
      >
        {text}
      </ins>
    ) : (
      text
    );
  });

function ScalarAnswerDiff({ answer }: { answer: SurveyAnswerDiff }) {
  const { t } = useTranslation();
  const { name, kind, numbers, scaleEnds } = answer;
  // If the end of the scale moved, say from 5 to 10, equal numbers no longer mean the same answer.
  // The ends are then written out on both sides.
  const isRescaled = scaleEnds.previous !== scaleEnds.current;
  // A difference is shown only if wording and scale both stayed the same; otherwise the two
  // numbers answer different questions.
  const isSameQuestion = answer.label === answer.previousLabel && !isRescaled;

  // The order matters: an empty text is no answer whatever the kind, and a number goes before the
  // kind. On a scale changed from 5 to 10, answers 4 and 8 read "4/5" and "8/10"; on an unchanged
  // scale just "4" and "8". A side without a scale end is filtered out and leaves the bare number.
  function side(which: 'previous' | 'current', text: string): ReactNode {
    if (text === '') return null;
    const number = numbers?.[which];
    if (typeof number === 'number')
      return [numericAnswerText(number), isRescaled && scaleEnds[which]].filter(Boolean).join('/');
    if (kind === 'boolean') return t(text === 'true' ? 'common.yes' : 'common.no');
    if (kind === 'date') return formatDate(text, text);
    if (kind !== 'file') return text;
    // A file answer arrives as JSON text. If parsing gives null or undefined, the raw text is
    // shown.
    return <AnswerValue question={{ name, type: kind }} value={jsonValue(text) ?? text} />;
  }

  return (
    <BeforeAndAfter
      answer={answer}
      before={side('previous', answer.previousText)}
      after={side('current', answer.currentText)}
      trailing={
        isSameQuestion &&
        typeof numbers?.current === 'number' && (
          <DeltaChip
            value={answerComparisonValue(answer)}
            better={answer.direction}
            emptyLabel={t('surveys.diff.noAnswer')}
            format={numericAnswerText}
            className="ml-2"
          />
        )
      }
    />
  );
}

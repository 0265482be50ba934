/*
 * Compares a survey response with the one before it and shows the result, with optional buttons to
 * step through the timeline. The diff is computed once per set of inputs, and its availability
 * steers what is drawn: a notice for anything but a full comparison, the compared answers for a
 * full or partial one, and otherwise the plain answers if their form is known. Questions that
 * can't be compared are listed in every case. Below that, the compared answers split into changed
 * ones, shown at once, and unchanged ones behind a toggle.
 */
import { type FormSchema, metricKeysFor, questionsOf } from '@shared/surveys/form-schema';
import {
  type DiffableResponse,
  diffSurveyResponses,
  type SurveyAnswerDiff,
  type SurveyResponseDiff,
} from '@shared/surveys/survey-diff';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useClientTimezone } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { formatDateTime } from '@/lib/format';
import { answeredForm } from '../../lib/answered-form';
import { scaleOf } from '../../lib/question-values';
import { choiceLabelsFor, type ResponseTimelineEntry } from '../../lib/response-diff';
import { FormRenderer } from '../answers/form-renderer';
import { AnswerDiffCard } from './answer-diff-card';
import { IncomparableList } from './incomparable-list';

export interface ResponseDiffViewProps {
  entry: ResponseTimelineEntry;
  /** What was answered. It only labels, and shows a submission that can't be compared. */
  schema: FormSchema | null;
  /**
   * Kept apart from the current form because choice labels and scales may have changed between the
   * two submissions.
   */
  previousSchema: FormSchema | null;
  onNavigate?: (responseId: string) => void;
}

/**
 * Collects what the diff needs to word one side: the choice labels and, by question name, the
 * upper end of the scale. A question without a scale maps to undefined.
 */
const versionOf = (schema: FormSchema | null) => ({
  choiceLabels: choiceLabelsFor(schema),
  scaleEnds: new Map(questionsOf(schema).map((each) => [each.name, scaleOf(each)?.max])),
});

export function ResponseDiffView({
  entry,
  schema,
  previousSchema,
  onNavigate,
}: ResponseDiffViewProps) {
  const timezone = useClientTimezone(entry.userId);
  // The current form's labels and scales are spread into the options themselves, the earlier
  // form's go under previousVersion. Mixing them up would label old answers with new choices. The
  // timezone is a dependency too, since the diff has to be redone when it changes.
  const diff = useMemo(
    () =>
      diffSurveyResponses(entry.response, entry.previous, {
        timezone,
        ...versionOf(schema),
        previousVersion: versionOf(previousSchema),
        metricKeys: metricKeysFor(schema),
      }),
    [entry, schema, previousSchema, timezone],
  );
  const { availability } = diff;
  // Uses the timezone that the diff was given, so the time is on the client's clock and not on the
  // reader's.
  const previousAt = formatDateTime(entry.previous?.submittedAt, '', timezone);
  // A partial comparison gets both its notice and its cards. For 'first' and 'unavailable' there
  // are no cards, and the answers appear in their form instead.
  const isCompared = availability === 'full' || availability === 'partial';
  return (
    <div className="flex flex-col gap-3">
      {onNavigate && entry.total > 1 && <TimelineNav entry={entry} onNavigate={onNavigate} />}
      {availability !== 'full' && <Notice state={availability} />}
      {isCompared && <ComparedAnswers diff={diff} previousAt={previousAt} />}
      <IncomparableList
        questions={diff.incomparable}
        schema={schema}
        answers={entry.response.answers}
      />
      {!isCompared && schema && <PlainAnswers schema={schema} response={entry.response} />}
    </div>
  );
}

export function PlainAnswers({
  schema,
  response,
}: {
  schema: FormSchema;
  response: DiffableResponse;
}) {
  const { t } = useTranslation();
  // The translated text is built into the form, so t is a dependency along with the schema and the
  // response.
  const form = useMemo(
    () => answeredForm(schema, response, t('surveys.diff.noLongerAsked')),
    [schema, response, t],
  );
  return <FormRenderer schema={form} answers={response.answers} />;
}

function TimelineNav({
  entry: { previousId, nextId, ordinal, total },
  onNavigate,
}: {
  entry: ResponseTimelineEntry;
  onNavigate: (id: string) => void;
}) {
  const { t } = useTranslation();
  // A null id marks an end of the timeline and disables its button. The check in the handler also
  // narrows the id to a string for onNavigate.
  return (
    <div className="-ml-1 flex items-center gap-1">
      <GlyphButton
        icon="chevron-left"
        label={t('surveys.diff.nav.previous')}
        disabled={!previousId}
        onClick={() => previousId && onNavigate(previousId)}
      />
      <span className="figures text-2xs text-foreground-muted">
        {t('surveys.diff.nav.position', { index: ordinal, total })}
      </span>
      <GlyphButton
        icon="chevron-right"
        label={t('surveys.diff.nav.next')}
        disabled={!nextId}
        onClick={() => nextId && onNavigate(nextId)}
      />
    </div>
  );
}

/**
 * The keys double as parts of the translation keys, so a new state needs its title and description
 * there as well. 'full' has no entry, which is why the caller must rule it out before drawing a
 * notice.
 */
const NOTICES = {
  first: { icon: 'info', ink: 'text-info-ink' },
  unavailable: { icon: 'minus-circle', ink: 'text-foreground-muted' },
  partial: { icon: 'alert-triangle', ink: 'text-warning-ink' },
} as const;

function Notice({ state }: { state: keyof typeof NOTICES }) {
  const { t } = useTranslation();
  return (
    <div className="flex gap-2">
      <UIcon name={NOTICES[state].icon} className={cn('mt-0.5', NOTICES[state].ink)} />
      <div>
        <p className="font-medium">{t(`surveys.diff.${state}.title`)}</p>
        <p className="text-foreground-muted">{t(`surveys.diff.${state}.description`)}</p>
      </div>
    </div>
  );
}

interface ComparedProps {
  diff: SurveyResponseDiff;
  previousAt: string;
}

/**
 * Used for changed and unchanged answers alike. An empty list hides itself, and the first card
 * loses its top line.
 */
const AnswerList = ({ answers }: { answers: readonly SurveyAnswerDiff[] }) => (
  <ul className="*:first:border-0 empty:hidden">
    {answers.map((answer) => (
      <AnswerDiffCard key={answer.name} answer={answer} />
    ))}
  </ul>
);

function ComparedAnswers({ diff, previousAt }: ComparedProps) {
  const { t } = useTranslation();
  // Unchanged answers start folded away, and their cards are rendered only once the toggle is on.
  const [showsUnchanged, setShowsUnchanged] = useState(false);
  // The banner needs at least one compared question; with none it would claim that nothing has
  // changed. The toggle likewise appears only if it has something to unfold.
  return (
    <>
      {diff.comparedCount > 0 && <ChangeBanner diff={diff} previousAt={previousAt} />}
      <AnswerList answers={diff.changed} />
      {diff.unchanged.length > 0 && (
        <Button
          variant="ghost"
          size="sm"
          className="-ml-2 self-start"
          aria-expanded={showsUnchanged}
          onClick={() => setShowsUnchanged(!showsUnchanged)}
        >
          <UIcon name={showsUnchanged ? 'chevron-down' : 'chevron-right'} size={14} />
          {t(showsUnchanged ? 'surveys.diff.unchangedHide' : 'surveys.diff.unchangedShow', {
            count: diff.unchanged.length,
          })}
        </Button>
      )}
      {showsUnchanged && <AnswerList answers={diff.unchanged} />}
    </>
  );
}

/**
 * With 3 of 12 answers changed, the counts passed on are 3 and 12. With none changed, the text,
 * icon and colours all switch together.
 */
function ChangeBanner({
  diff: { changedCount, comparedCount, daysBetween },
  previousAt,
}: ComparedProps) {
  const { t } = useTranslation();
  const hasChanges = changedCount > 0;
  return (
    <p
      className={cn(
        'flex h-9 items-center gap-2 rounded-control px-3',
        hasChanges ? 'bg-accent-surface' : 'bg-surface-2 text-foreground-muted',
      )}
    >
      <UIcon name={hasChanges ? 'swap' : 'checkmark'} size={14} />
      <span className="font-medium">
        {hasChanges
          ? t('surveys.diff.changedSummary', { count: changedCount, total: comparedCount })
          : t('surveys.diff.noneChanged')}
      </span>
      <span className="text-foreground-muted" title={previousAt}>
        ·{' '}
        {daysBetween === null
          ? t('surveys.diff.sinceLastUnknown')
          : t('surveys.diff.sinceLast', { count: daysBetween })}
      </span>
    </p>
  );
}

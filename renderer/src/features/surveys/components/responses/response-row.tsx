/*
 * Draws one response as a button with its key figures and, when expanded, a panel with the answers
 * below it. A submitted response gets the comparison with its predecessor, one that was only begun
 * gets its plain answers. The row keeps no state: the list decides whether it is open and passes
 * everything the comparison needs through the rest props.
 */
import type { Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { useClientTimezone } from '@/hooks/use-client-day';
import { formatDateTime, NO_VALUE } from '@/lib/format';
import type { ResponseTimelineEntry } from '../../lib/response-diff';
import { wholeMinutes } from '../../lib/response-figures';
import type { SurveyResponseDetail } from '../../lib/survey-records';
import { PlainAnswers, ResponseDiffView, type ResponseDiffViewProps } from './response-diff-view';

interface ResponseRowProps extends Omit<ResponseDiffViewProps, 'entry'> {
  row: SurveyResponseDetail;
  entry: ResponseTimelineEntry | undefined;
  respondent: string;
  expanded: boolean;
  onToggle: () => void;
  /**
   * Set only while the list wants to bring this row into view.
   */
  anchor: Ref<HTMLButtonElement> | undefined;
}

export function ResponseRow({
  row,
  entry,
  respondent,
  expanded,
  onToggle,
  anchor,
  ...view
}: ResponseRowProps) {
  const { t } = useTranslation();
  const timezone = useClientTimezone(row.userId);
  // An object, so a comparison without changes is still truthy and reads "0 of 5 changed". Only a
  // missing count leads to the dash, and only a submitted row explains the dash in its tooltip.
  const count = entry?.changedCount;
  // A phone also stores what was only begun.
  const isSubmitted = row.submittedAt !== null;
  // The button has to stay a direct child of the list item, because the list scrolls the button's
  // parent into view, and the panel has to follow it directly, because the tests look for it
  // there. A row without an entry opens no panel, and a begun response without a known form
  // version gets an empty one. The duration is tested against null, so that 0 is still shown.
  return (
    <li className="border-hairline border-b">
      <button
        ref={anchor}
        type="button"
        aria-expanded={expanded}
        onClick={onToggle}
        className="-mx-2 flex h-13 w-[calc(100%+16px)] items-center gap-3 px-2 text-left -outline-offset-2 hover:bg-surface-2"
      >
        <UIcon
          name={expanded ? 'chevron-down' : 'chevron-right'}
          className="text-foreground-muted"
        />
        <span className="min-w-0 flex-1">
          <span className="block truncate font-medium" title={row.userId ?? undefined}>
            {respondent}
          </span>
          <span className="block truncate text-2xs text-foreground-muted">
            {t('surveys.responsesPage.answerCount', { count: row.answerCount })}
            {row.notes && ` · ${row.notes}`}
          </span>
        </span>
        <span
          className="figures w-32 text-right text-foreground-muted"
          title={count || !isSubmitted ? undefined : t('surveys.diff.column.unavailableTitle')}
        >
          {count
            ? t('surveys.diff.column.value', { changed: count.changed, total: count.compared })
            : t('surveys.diff.column.unavailable')}
        </span>
        <span className="w-28 text-center">
          <Badge variant={isSubmitted ? 'success' : 'default'}>
            {t(isSubmitted ? 'surveys.responsesPage.submitted' : 'surveys.responsesPage.pending')}
          </Badge>
        </span>
        <span className="figures w-32 whitespace-nowrap text-foreground-muted">
          {formatDateTime(row.submittedAt, NO_VALUE, timezone)}
        </span>
        <span className="figures w-10 text-right text-foreground-subtle">
          {row.durationMs !== null && wholeMinutes(row.durationMs)}
        </span>
      </button>
      {expanded && entry && (
        <div className="pt-1 pb-4 pl-7">
          {isSubmitted ? (
            <ResponseDiffView entry={entry} {...view} />
          ) : (
            view.schema && <PlainAnswers schema={view.schema} response={entry.response} />
          )}
        </div>
      )}
    </li>
  );
}

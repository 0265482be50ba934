/*
 * Shows a worked-out program as pages of weeks, each week as seven-day rows with their sessions,
 * entries and metrics. `PreviewTable` picks the page and passes each week on to `PreviewDays`,
 * which passes each entry to `PreviewEntry`. Nothing is computed about the training itself: values
 * and explanations arrive with the preview. The schedule only adds dates and a note on weeks with
 * past days. The chosen page is the only state.
 */
import { addDays } from '@shared/days/civil-day';
import type {
  StudioPreview,
  StudioPreviewEntry,
  StudioPreviewWeek,
} from '@shared/programs/studio-preview';
import { joinFacts } from '@shared/text/join-facts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Accordion, AccordionItem, Button } from '@/components/ui';
import { formatCalendarDate } from '@/lib/format';
import type { ProgramSchedule } from '../hooks/use-program-schedule';
import { STUDIO_DAYS } from '../lib/studio-days';
import { isSwimming, metricsOf } from '../lib/studio-structure';
import { formatStudioValue, studioIssueKey } from '../lib/studio-values';

const WEEKS_PER_PAGE = 8;
/**
 * Caps the list on screen, not the issues themselves: of 40 issues the first 30 are shown.
 */
const MAX_ISSUES = 30;

interface PreviewTableProps {
  preview: StudioPreview;
  /** A template has none. */
  schedule: ProgramSchedule | undefined;
}

/**
 * With four weeks or fewer each week starts open; in a longer program they start closed, on every
 * page.
 */
export function PreviewTable({
  preview: { weeks, session_count, issues },
  schedule,
}: PreviewTableProps) {
  const { t } = useTranslation();
  // Counts from 0 and keeps what was last clicked, even when the program has become shorter since.
  // Read `page` for what is shown.
  const [chosen, setChosen] = useState(0);
  // 17 weeks make 3 pages, the last with one week. No weeks still make one page, as `page` would
  // otherwise become -1.
  const pages = Math.max(1, Math.ceil(weeks.length / WEEKS_PER_PAGE));
  // On the third page (2) of 17 weeks, a cut to 8 weeks leaves one page, so this gives 0 instead
  // of an empty slice.
  const page = Math.min(chosen, pages - 1);
  // Called as a function with the page to go to, counted from 0. A target before the first or
  // after the last page disables the button, so `chosen` is never set out of range.
  const turnTo = (label: 'previous' | 'next', to: number) => (
    <Button
      variant="ghost"
      size="sm"
      disabled={to < 0 || to >= pages}
      onClick={() => setChosen(to)}
    >
      {t(`programStudio.${label}`)}
    </Button>
  );
  return (
    <div className="flex flex-col gap-3">
      <p className="text-foreground-muted">
        {t('programStudio.previewSummary', { weeks: weeks.length, sessions: session_count })}
      </p>
      {issues.length > 0 && (
        <ul role="alert" className="rounded-control bg-warning-surface px-3 py-2">
          {issues.slice(0, MAX_ISSUES).map(({ path, code }) => (
            <li key={path + code}>{t(studioIssueKey(code))}</li>
          ))}
        </ul>
      )}
      <Accordion>
        {weeks.slice(page * WEEKS_PER_PAGE, (page + 1) * WEEKS_PER_PAGE).map((week) => (
          <AccordionItem
            key={week.index}
            id={`week-${week.index}`}
            defaultOpen={weeks.length <= 4}
            title={joinFacts(
              t('programStudio.week', { number: week.index }),
              week.block_name,
              week.name,
              week.deload && t('programStudio.deload'),
            )}
          >
            {schedule?.hasPast(week.index) && (
              <p className="text-foreground-muted">{t('programStudio.pastStays')}</p>
            )}
            <PreviewDays week={week} firstDay={schedule?.startOf(week.index)} />
          </AccordionItem>
        ))}
      </Accordion>
      {pages > 1 && (
        <div className="figures flex items-center justify-end gap-2">
          {turnTo('previous', page - 1)}
          {`${page + 1} / ${pages}`}
          {turnTo('next', page + 1)}
        </div>
      )}
    </div>
  );
}

function PreviewDays({
  week,
  firstDay,
}: {
  week: StudioPreviewWeek;
  /**
   * Without it the sessions are headed by their name alone.
   */
  firstDay: string | undefined;
}) {
  const { t } = useTranslation();
  // The position in `STUDIO_DAYS` is also the day number of a session and its distance from
  // `firstDay`. A session with day 2 stands in the third row and is dated two days after the first
  // day, so the order of that list must not change.
  return STUDIO_DAYS.map((key, day) => {
    // A day can hold several sessions, which keep their order from the week. None at all makes it
    // a rest day.
    const sessions = week.sessions.filter((session) => session.day === day);
    return (
      <div
        key={key}
        className="grid grid-cols-[64px_1fr] border-hairline border-b py-1 last:border-0"
      >
        <span className="text-foreground-muted">{t(key)}</span>
        <div>
          {sessions.length === 0 && (
            <span className="text-foreground-subtle">{t('programStudio.rest')}</span>
          )}
          {sessions.map(({ source_id, name, entries }) => (
            <div key={source_id}>
              <h4 className="font-medium">
                {joinFacts(name, firstDay && formatCalendarDate(addDays(firstDay, day)))}
              </h4>
              {entries.map((entry) => (
                <PreviewEntry key={entry.id} entry={entry} />
              ))}
            </div>
          ))}
        </div>
      </div>
    );
  });
}

function PreviewEntry({ entry }: { entry: StudioPreviewEntry }) {
  const { t } = useTranslation();
  // `values` and `explanations` share their metric keys: each value is the summary of a fold that
  // opens to the explanation of the same metric.
  const { sets, label, exception, provisional, values, explanations, notes } = entry;
  return (
    <div className="py-1">
      {joinFacts(
        `${sets} × ${label}`,
        exception && t('programStudio.exception'),
        provisional && t('programStudio.provisional'),
      )}
      <div className="figures flex flex-wrap gap-x-4 text-2xs text-foreground-muted">
        {metricsOf(values).map((metric) => (
          <details key={metric}>
            <summary className="cursor-pointer">{`${t(`programStudio.metric_${metric}`)}: ${formatStudioValue(metric, values[metric] ?? 0, isSwimming(entry))}`}</summary>
            {explanations[metric]}
          </details>
        ))}
      </div>
      {notes && <p className="text-2xs text-foreground-muted">{notes}</p>}
    </div>
  );
}

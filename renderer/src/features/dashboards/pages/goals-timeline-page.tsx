/*
 * Lists completed goals as a timeline, newest-style groups by day with one clickable row for each
 * completion. The params narrow the list to a manager, a trainer or a client, and the timeline
 * hook turns that scope into events, an error and the means to load older ones. The page passes
 * the events through the grouping helper and draws a section for each group, whose rows open the
 * client concerned. One current time is shared by the grouping and the rows, so a heading and the
 * relative time under it are worked out from the same moment.
 */
import type { GoalCompletionEvent } from '@shared/analytics/goal-rollups';
import { useTranslation } from 'react-i18next';
import { CutText, ReportPage, RowButton } from '@/components/report/report-layout';
import { Badge } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { UIcon } from '@/components/ui/uicon';
import type { PageProps } from '@/features/contribution';
import { useCurrentMinute } from '@/hooks/use-client-day';
import { enumLabel } from '@/lib/enum-label';
import { friendlyError } from '@/lib/friendly-error';
import { goalCategoryLabel } from '@/lib/goal-category';
import { GoalRollupFilters } from '../components/goals/goal-rollup-filters';
import { useGoalTimeline } from '../hooks/use-goal-timeline';
import { groupByDate, relativeCompletion } from '../lib/goal-timeline';
import { openClient } from '../lib/open-client';

export function GoalsTimelinePage({ params }: PageProps) {
  const { t } = useTranslation();
  const { managerId, trainerId, clientId, parentName } = params;
  // Spreading a missing or empty id adds nothing, so the scope holds only the ids that are set.
  // Params with just trainerId 't1' give { trainerId: 't1' }, without keys that are present but
  // undefined. With no ids at all the scope is an empty object.
  const scope = {
    ...(managerId && { managerId }),
    ...(trainerId && { trainerId }),
    ...(clientId && { clientId }),
  };
  // Missing events mean that nothing has arrived yet, while an empty array is an answer with no
  // completions. The rendering below depends on that difference.
  const { events, error, hasOlder, isLoadingOlder, loadOlder } = useGoalTimeline(scope);
  // Rows show relative times, so the page has to render again as time passes. The hook's value
  // also feeds the day groups, which lets a heading change after midnight.
  const now = new Date(useCurrentMinute());

  // The error, loading and empty blocks exclude one another: loading needs both no events and no
  // error, and the empty state needs an array of length 0 without an error. The list itself stands
  // outside these conditions, so events that are still there stay visible beneath an error.
  // Missing events are grouped as an empty array.
  return (
    <ReportPage
      title={
        parentName
          ? t('analytics.goalsTimeline.breadcrumbScoped', { name: parentName })
          : t('analytics.goalsTimeline.breadcrumb')
      }
    >
      <div className="py-3">
        <GoalRollupFilters />
      </div>
      {error && (
        <ErrorState
          variant="compact"
          message={t('analytics.goalsTimeline.errorLoadTimeline', {
            message: friendlyError(error),
          })}
        />
      )}
      {!events && !error && <LoadingState />}
      {!error && events?.length === 0 && (
        <EmptyState
          icon="clock"
          title={t('analytics.goalsTimeline.emptyTitle')}
          description={t('analytics.goalsTimeline.emptyDesc')}
          className="py-12"
        />
      )}
      <div className="max-w-180 space-y-3 pb-6">
        {groupByDate(events ?? [], now, t).map((group) => (
          <section key={group.id} aria-label={group.label}>
            <h2 className="py-1 font-medium text-2xs text-foreground-subtle">{group.label}</h2>
            {group.events.map((event) => (
              <EventRow key={event.event_id} event={event} now={now} />
            ))}
          </section>
        ))}
        {hasOlder && (
          <Button variant="secondary" size="sm" loading={isLoadingOlder} onClick={loadOlder}>
            {t('analytics.goalsTimeline.loadOlder')}
          </Button>
        )}
      </div>
    </ReportPage>
  );
}

function EventRow({ event, now }: { event: GoalCompletionEvent; now: Date }) {
  const { t, i18n } = useTranslation();
  // Empty or missing names are filtered out before joining, so no separator is left dangling. With
  // a client but no trainer, two facts remain with one dot between them.
  const facts = [
    event.client_name,
    event.trainer_name,
    relativeCompletion(event.completed_at, now, t),
  ];
  // The role is drawn inside the block for the actor's name, so a role without a name isn't shown.
  // The row opens the client, not the goal.
  return (
    <RowButton
      onClick={() => openClient(event.client_id, event.client_name)}
      className="items-stretch py-1.5"
    >
      <span className="flex flex-col items-center gap-1 pt-1.5">
        <span className="size-2 rounded-full bg-success" />
        <span className="w-px flex-1 bg-hairline" />
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex gap-3">
          <CutText text={event.goal_title} className="font-medium" />
          <Badge>{goalCategoryLabel(event.goal_category, i18n.language)}</Badge>
        </span>
        <span className="block text-2xs text-foreground-muted">
          {facts.filter(Boolean).join(' · ')}
        </span>
        {event.actor_name && (
          <span className="flex items-center gap-1 text-2xs text-foreground-subtle">
            <UIcon name="check-circle" size={12} />
            {t('analytics.goalsTimeline.markedCompleteBy', { name: event.actor_name })}
            {event.actor_role && ` (${enumLabel(t, 'actorRole', event.actor_role)})`}
          </span>
        )}
      </span>
    </RowButton>
  );
}

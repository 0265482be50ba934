/*
 * Shows a client's activity as filterable rows under period headers and loads further pages as the
 * reader nears the end. The outer component keeps the chosen filter; FeedRows turns it into a
 * query, joins the rows with the period groups from the parent and picks between spinner, error,
 * empty text and list. Both reads must have answered before a list appears, and their errors share
 * one retry. The memoized list gives all sections a single tab stop, and a sentinel below it asks
 * for the next page.
 */
import { TYPE_ICON } from '@shared/activity/activity-feed';
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { memo, useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NoRecords } from '@/components/no-records';
import { ErrorState, Spinner } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { useHealthConsent } from '@/features/metrics/hooks/use-health-consent';
import { consentVerdict, emptyStateKeyFor } from '@/features/metrics/lib/health-consent-state';
import { useCycleTrackingSetting } from '@/hooks/use-cycle-tracking-setting';
import { useRowKeys } from '@/hooks/use-row-keys';
import { CYCLE_TRACKING_PANEL_IDS } from '@/lib/cycle-tracking-state';
import { combineReads, type ReadState } from '@/lib/query/read-state';
import { useClientActivityFeed } from '../../hooks/use-client-activity-feed';
import { useMetricCaptions } from '../../hooks/use-metric-captions';
import { FILTER_GROUPS, type FilterGroup, ICON_SLUG_TO_UICON } from '../../lib/feed-filters';
import { groupFeedRows, rowSubtitle } from '../../lib/feed-groups';
import type { OpenPanel } from '../../lib/open-panel';
import type { FeedScope } from '../../lib/timeframe-window';
import { Held } from '../held';
import { ActivityFeedRowItem } from './activity-feed-row-item';
import { PeriodGroupHeader } from './period-group-header';

interface ActivityFeedProps {
  clientId: string;
  contractId: string;
  /**
   * While this is null and nothing has failed, the feed shows its spinner.
   */
  scope: FeedScope | null;
  /**
   * Undefined means not known yet and keeps the feed waiting; an empty list is an answer and does
   * not.
   */
  groups: readonly FeedPeriodGroup[] | undefined;
  groupsRead: ReadState;
  pauseAutoPaging: boolean;
  onOpenPanel: OpenPanel;
  className?: string;
}

export function ActivityFeed({ className, ...props }: ActivityFeedProps) {
  const { t } = useTranslation();
  // Undefined stands for the "All" chip. Otherwise this is the very object from FILTER_GROUPS,
  // which is why the chips can tell the pressed one by identity.
  const [filter, setFilter] = useState<FilterGroup>();
  return (
    <section aria-label={t('clients.cockpit.feed.title')} className={className}>
      <FilterChips className="py-2">
        <FilterChip pressed={!filter} onClick={() => setFilter(undefined)}>
          {t('clients.cockpit.filter.all')}
        </FilterChip>
        {FILTER_GROUPS.map((group) => (
          <FilterChip
            key={group.key}
            pressed={group === filter}
            icon={ICON_SLUG_TO_UICON[TYPE_ICON[group.types[0]]]}
            onClick={() => setFilter(group)}
          >
            {t(`clients.cockpit.filter.${group.key}`)}
          </FilterChip>
        ))}
      </FilterChips>
      <FeedRows {...props} filter={filter} />
    </section>
  );
}

function FeedRows({
  clientId,
  contractId,
  scope,
  groups,
  groupsRead,
  filter,
  pauseAutoPaging,
  onOpenPanel,
}: ActivityFeedProps & { filter: FilterGroup | undefined }) {
  const { t } = useTranslation();
  // Without a filter the types are undefined, so the query is not narrowed.
  const feed = useClientActivityFeed(clientId, contractId, filter?.types, scope);
  // The rows cannot be shown without their groups, so a failure of either read counts as a failure
  // of the feed, and one retry serves both.
  const { error, refetch } = combineReads(groupsRead, feed);
  const { showSurfaces: showsCycle } = useCycleTrackingSetting();
  // Keeps the same array until the rows, the groups or the cycle setting change. FeedSections is
  // memoized on it, so a fresh array per render would draw the whole list again.
  const sections = useMemo(() => {
    const rows = feed.rows.filter(
      ({ deeplink }) => showsCycle || !CYCLE_TRACKING_PANEL_IDS.has(deeplink.panel),
    );
    // Sections left without rows are dropped after the cycle filter has run: a day whose only row
    // belongs to a cycle panel loses its header too, which would otherwise hint at the hidden row.
    return groupFeedRows(rows, groups ?? []).filter((section) => section.rows.length > 0);
  }, [feed.rows, groups, showsCycle]);
  const title = t('clients.cockpit.feed.failed');
  const { state: consent } = useHealthConsent(clientId);
  // Decides only the wording of the empty state. No filter, or a filter group without a consent
  // key, counts as shared and gets the ordinary text.
  const verdict =
    filter && 'consent' in filter ? consentVerdict(consent, filter.consent) : 'shared';

  // An error ends the wait even if the scope or the groups never arrived; otherwise the spinner
  // would turn for ever and hide the retry.
  const isWaiting = !error && (!scope || !groups || feed.isLoading);

  function content() {
    if (isWaiting) {
      return (
        <div className="flex justify-center py-12 transition-opacity delay-200 starting:opacity-0">
          <Spinner />
        </div>
      );
    }
    // Once the wait is over without an error, the scope is known. The check for a missing scope
    // therefore matters only next to an error, and it lets the branch below read scope.from and
    // scope.to.
    if (sections.length === 0) {
      return error || !scope ? (
        <ErrorState title={title} error={error} onRetry={refetch} className="py-12" />
      ) : (
        <NoRecords
          clientId={clientId}
          from={scope.from}
          to={scope.to}
          icon="history"
          title={t('clients.cockpit.feed.empty')}
          description={t(emptyStateKeyFor(verdict, 'clients.cockpit.feed.emptyBody'))}
          className="py-12"
        />
      );
    }
    // Also reached when a read has failed but rows are at hand: they stay, and the compact error
    // appears beneath them.
    return <FeedSections sections={sections} clientId={clientId} onOpenPanel={onOpenPanel} />;
  }
  // The sentinel is left out while there is an error, so a failing page is not requested again and
  // again just because the end of the list is in view. The reader's retry brings it back.
  return (
    <>
      <Held when={isWaiting}>{content()}</Held>
      {error && sections.length > 0 && (
        <ErrorState variant="compact" title={title} error={error} onRetry={refetch} />
      )}
      {feed.hasNextPage && !error && (
        <div className="relative flex h-10 items-center justify-center">
          {/* A new one per page: it is followed from its first frame on. */}
          <PagingSentinel
            key={feed.rows.length}
            isActive={!pauseAutoPaging && !feed.isFetching}
            onVisible={feed.fetchNextPage}
          />
          {feed.isFetchingNextPage && <Spinner size="sm" />}
        </div>
      )}
    </>
  );
}

/**
 * Takes the section type from groupFeedRows itself, so the two cannot drift apart.
 */
interface FeedSectionsProps extends Pick<ActivityFeedProps, 'clientId' | 'onOpenPanel'> {
  sections: ReturnType<typeof groupFeedRows>;
}

/** Memoized: every refresh renders the feed again at its start and end. */
const FeedSections = memo(function FeedSections({
  sections,
  clientId,
  onOpenPanel,
}: FeedSectionsProps) {
  const metricOf = useMetricCaptions();
  // The ids of all sections go in as one flat list in the order drawn, and the list props sit on
  // the element around all sections. This makes the feed one stop of the Tab key and lets the
  // arrows run across days. A list per section would give each day a stop of its own.
  const { tabStop, listProps } = useRowKeys(
    sections.flatMap(({ rows }) => rows.map(({ event_id }) => event_id)),
    undefined,
  );
  return (
    <div {...listProps}>
      {sections.map(({ group, rows }) => (
        <div key={group.key} className="border-hairline border-t">
          <PeriodGroupHeader group={group} />
          <ul>
            {rows.map((row) => (
              <ActivityFeedRowItem
                key={row.event_id}
                row={row}
                subtitle={rowSubtitle(row, metricOf)}
                clientId={clientId}
                showDay={group.length > 1}
                isTabStop={row.event_id === tabStop}
                onOpenPanel={onOpenPanel}
              />
            ))}
          </ul>
        </div>
      ))}
    </div>
  );
});

interface PagingSentinelProps {
  /** Reports anew whenever it becomes true, even if the sentinel has stayed in view. */
  isActive: boolean;
  onVisible: () => void;
}

/** Reaches up into the last rows, so that the next page is there before the reader is. */
function PagingSentinel({ isActive, onVisible }: PagingSentinelProps) {
  const ref = useRef<HTMLDivElement>(null);
  // A new observer reports the current state once as soon as it starts to observe. Setting it up
  // afresh when isActive turns true therefore asks for a page even if the sentinel never left the
  // view. A changed onVisible also starts a new one, so a callback that differs on each render
  // would report each time.
  useEffect(() => {
    // While a fetch runs or paging is paused there is no observer at all, so nothing is requested
    // and nothing is queued for later.
    if (!isActive) return;
    const observer = new IntersectionObserver((entries) => {
      // One callback can carry several entries for the same element, so any that intersects will
      // do.
      if (entries.some(({ isIntersecting }) => isIntersecting)) onVisible();
    });
    if (ref.current) observer.observe(ref.current);
    // Stops the old observer before the next one starts and on unmount, so that a page is not
    // requested twice or for a feed that is gone.
    return () => observer.disconnect();
  }, [isActive, onVisible]);
  // Anchored at the bottom and far taller than its container, so it overlaps the rows above. It
  // must ignore the pointer, or it would catch clicks meant for them.
  return <div ref={ref} className="pointer-events-none absolute bottom-0 h-100 w-px" />;
}

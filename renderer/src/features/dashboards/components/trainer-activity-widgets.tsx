/*
 * Shows what a trainer did and where the time went, as two cards that each read one report. Both
 * go through a common frame that decides between failure, loading and content, so the parts inside
 * it only ever see a report that has arrived. Within a card, a breakdown by kind comes first and a
 * ranked, shortened list of clients after it. Names of clients are resolved from their ids when
 * the rows are drawn, and a click on a row opens that client.
 */
import type {
  ActionCount,
  ClientActionSummary,
  ClientTimeAllocation,
  TimeAllocation,
} from '@shared/analytics/trainer-reports';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { CardContent, CardNote, CutText, RowButton } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Badge } from '@/components/ui/badge';
import { Card } from '@/components/ui/card';
import { ErrorState } from '@/components/ui/error-state';
import { KpiRow } from '@/components/ui/kpi-row';
import { KpiTile } from '@/components/ui/kpi-tile';
import { type IconName, UIcon } from '@/components/ui/uicon';
import {
  useTrainerActions,
  useTrainerTime,
} from '@/features/analytics/hooks/use-portfolio-metrics';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { formatMinutes, rankBy, shortDays } from '@/lib/figures';
import { formatNumber, formatPercent, NO_VALUE } from '@/lib/format';
import { activityColour } from '../lib/activity-kinds';
import { openClient } from '../lib/open-client';
import { ShortList } from './short-list';

interface WidgetProps {
  trainerId: string;
  companyId: string;
}

interface WidgetCardProps<Report> {
  title: string;
  icon: IconName;
  /**
   * The part of a query result that the frame needs. For `data`, undefined means that there is no
   * answer yet, while null counts as a failure.
   */
  read: {
    readonly data: Report | null | undefined;
    readonly error: Error | null;
    /**
     * Handed on to the error state as a bare function, so it must work without its `this`.
     */
    refetch(): unknown;
  };
  /**
   * May return a fraction; the frame rounds it for the badge.
   */
  count: (report: Report) => number;
  countLabel: string;
  children: (report: Report) => ReactNode;
}

/**
 * Generic over the report, so that `count` and `children` are checked against the type that `read`
 * delivers.
 */
function WidgetCard<Report>({
  title,
  icon,
  read,
  count,
  countLabel,
  children,
}: WidgetCardProps<Report>) {
  const { t } = useTranslation();
  const { data, error } = read;
  // An error wins over data that is still there from an earlier fetch: the card then shows the
  // retry and not the old figures.
  const hasFailed = Boolean(error) || data === null;
  // Rounds before the badge is decided on, so 12.4 shows as 12 while 0.4 becomes 0 and shows no
  // badge. Loading and failure give 0 too and hide it the same way.
  const total = data && !hasFailed ? Math.round(count(data)) : 0;
  return (
    <Card
      title={title}
      icon={icon}
      trailing={total > 0 && <Badge>{`${formatNumber(total)} ${countLabel}`}</Badge>}
    >
      {hasFailed && (
        <ErrorState
          variant="compact"
          message={t('analytics.trainerActivity.unableToLoad')}
          onRetry={read.refetch}
        />
      )}
      {!hasFailed && <CardContent data={data ?? undefined}>{children}</CardContent>}
    </Card>
  );
}

/**
 * The badge, the bar and the order of the clients all go by the 30-day counts; the total over the
 * whole period appears only as a column of the table.
 */
export function ActionsPerClientWidget({ trainerId, companyId }: WidgetProps) {
  const { t } = useTranslation();
  return (
    <WidgetCard
      title={t('analytics.trainerActivity.actionsPerClientTitle')}
      icon="pulse"
      read={useTrainerActions(trainerId, companyId)}
      count={(report) => report.totalActions30d}
      countLabel={t('analytics.trainerActivity.actionsCountLabel')}
    >
      {(report) => (
        <>
          <ActionBreakdownBar actions={report.byType} />
          <ClientActionsTable clients={report.perClient} neglected={report.neglectedClients} />
        </>
      )}
    </WidgetCard>
  );
}

/**
 * Draws each kind of action in proportion to its count, with a legend in the same order and
 * colours. The counts serve as flex weights, so no percentages are needed: counts of 30 and 10
 * take three quarters and one quarter of the bar.
 */
function ActionBreakdownBar({ actions }: { actions: readonly ActionCount[] }) {
  const { t } = useTranslation();
  // Kinds without an action in the 30 days go first, as they would leave stray gaps in the bar and
  // zeros in the legend.
  const taken = actions
    .filter(({ count30d }) => count30d > 0)
    .map(({ type, label, count30d }) => ({
      type,
      count30d,
      label: enumLabel(t, 'actionType', type, label),
      background: activityColour(type),
    }));
  // Tests the filtered list, so a report whose kinds all count 0 gets the note as well as an empty
  // one.
  if (taken.length === 0) return <CardNote>{t('analytics.trainerActivity.noActions')}</CardNote>;
  return (
    <>
      <div className="flex h-2 gap-0.5 overflow-hidden rounded-full">
        {taken.map(({ type, label, count30d, background }) => (
          <div key={type} title={`${label}: ${count30d}`} style={{ flex: count30d, background }} />
        ))}
      </div>
      <ul className="my-2 flex flex-wrap gap-x-4 gap-y-1 text-2xs text-foreground-muted">
        {taken.map(({ type, label, count30d, background }) => (
          <li key={type} className="flex items-center gap-1.5">
            <span className="size-2 rounded-full" style={{ background }} />
            {label} <span className="figures text-foreground">{count30d}</span>
          </li>
        ))}
      </ul>
    </>
  );
}

/**
 * Lists clients by their recent actions. `neglected` only marks rows: a client who is in that list
 * but not in `clients` doesn't appear.
 */
function ClientActionsTable({
  clients,
  neglected,
}: Record<'clients' | 'neglected', readonly ClientActionSummary[]>) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.trainerActivity' });
  const nameOf = usePersonNameResolver();
  // A set of ids, because the two lists hold separate objects and each row looks itself up twice.
  const neglectedIds = new Set(neglected.map(({ clientId }) => clientId));
  const columns: ReportColumn<ClientActionSummary>[] = [
    {
      header: t('col.client'),
      cell: ({ clientId }) => (
        <span
          className={cn(
            'flex max-w-48 items-center gap-1.5',
            neglectedIds.has(clientId) && 'text-warning-ink',
          )}
        >
          {neglectedIds.has(clientId) && (
            <UIcon name="alert-triangle" size={14} label={t('neglected')} />
          )}
          <CutText text={nameOf(clientId)} />
        </span>
      ),
    },
    {
      header: t('col.thirtyDays'),
      cell: (client) => client.totalActions30d,
      className: 'font-medium',
    },
    { header: t('col.total'), cell: (client) => client.totalActions },
    { header: t('col.last'), cell: (client) => shortDays(client.daysSinceLastAction) },
  ];
  // Must come after the hooks above, which have to run on every render. The bar's note already
  // covers a report without actions. Below, the ranking comes before the cut, so the eight rows
  // shown are the first of the whole ranking.
  if (clients.length === 0) return null;
  return (
    <ShortList items={rankBy(clients, (client) => client.totalActions30d)} limit={8}>
      {(rows) => (
        <ReportTable
          columns={columns}
          rows={rows}
          rowKey={(row) => row.clientId}
          onOpen={({ clientId }) => openClient(clientId, nameOf(clientId))}
        />
      )}
    </ShortList>
  );
}

/**
 * Tracked minutes can be null, which shows as no value, whereas 0 is a measured time and is
 * formatted like the others. The badge counts the 30-day minutes, but the breakdown by area goes
 * by `totalMinutes`.
 */
export function TimeAllocationWidget({ trainerId, companyId }: WidgetProps) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.trainerActivity' });
  return (
    <WidgetCard
      title={t('timeAllocationTitle')}
      icon="clock"
      read={useTrainerTime(trainerId, companyId)}
      count={(report) => report.totalMinutes30d}
      countLabel={t('minCountLabel')}
    >
      {(report) => (
        <>
          <KpiRow className="-mb-2">
            <KpiTile
              icon="dumbbell"
              label={t('source.sessions')}
              value={formatMinutes(report.sessionDeliveryMinutes)}
            />
            <KpiTile
              icon="message"
              label={t('source.communication')}
              value={formatMinutes(report.communicationMinutes)}
            />
            <KpiTile
              icon="mouse-pointer"
              label={t('source.tracked')}
              value={
                report.trackedMinutes === null ? NO_VALUE : formatMinutes(report.trackedMinutes)
              }
            />
          </KpiRow>
          <AreaBreakdown areas={report.byArea} totalMinutes={report.totalMinutes} />
          <ClientTimeTable clients={report.perClient} />
        </>
      )}
    </WidgetCard>
  );
}

/**
 * Prints the shares as the report gives them. The minutes are rounded for display, so shares
 * worked out from them here could differ. The bar keeps the fraction that the text drops: 88.4
 * reads as 88% but is 88.4% wide.
 */
function AreaBreakdown({
  areas,
  totalMinutes,
}: {
  areas: readonly TimeAllocation[];
  totalMinutes: number;
}) {
  const { t } = useTranslation();
  // Goes by the total of the report, not by the length of `areas`, so a list of areas that are all
  // at zero ends here too.
  if (totalMinutes === 0) return <CardNote>{t('analytics.trainerActivity.noTimeData')}</CardNote>;
  // The minutes of an area are renamed below because `totalMinutes` already stands for those of
  // the whole report.
  return rankBy(areas, (area) => area.totalMinutes)
    .filter((area) => area.totalMinutes > 0)
    .map(({ area, label, totalMinutes: minutes, percentOfTotal: share }) => (
      <div key={area} className="mb-1.5">
        <div className="flex gap-3 text-foreground-muted">
          <CutText text={enumLabel(t, 'featureArea', area, label)} />
          <span className="figures">{`${formatMinutes(minutes)} (${formatPercent(share)})`}</span>
        </div>
        <div className="h-1 rounded-full bg-surface-2">
          <div
            className="h-full rounded-full"
            style={{ width: `${share}%`, background: activityColour(area) }}
          />
        </div>
      </div>
    ));
}

/**
 * Ranks by the 30-day minutes, the same figure that each row prints, and shows six clients at
 * first.
 */
function ClientTimeTable({ clients }: { clients: readonly ClientTimeAllocation[] }) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  // Drops the heading along with the rows, so that no title stands over an empty list.
  if (clients.length === 0) return null;
  return (
    <>
      <h4 className="mt-3 text-2xs text-foreground-subtle">
        {t('analytics.trainerActivity.timePerClient')}
      </h4>
      <ShortList items={rankBy(clients, (client) => client.totalMinutes30d)} limit={6}>
        {(shown) =>
          shown.map(({ clientId, totalMinutes30d }) => {
            // Resolved once, so the row and the page that it opens carry the same name.
            const name = nameOf(clientId);
            return (
              <RowButton key={clientId} onClick={() => openClient(clientId, name)}>
                <CutText text={name} />
                <span className="figures text-foreground-muted">
                  {formatMinutes(totalMinutes30d)}
                </span>
              </RowButton>
            );
          })
        }
      </ShortList>
    </>
  );
}

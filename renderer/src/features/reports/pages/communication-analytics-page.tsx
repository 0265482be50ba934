/*
 * Shows how many messages staff and clients exchanged, for a chosen scope and number of days. The
 * page component owns both choices and passes them to the rollup read; ReadView then hands the
 * data to the inner component, which draws it. Tiles, line chart, donut and table all come from
 * that one rollup, so they describe the same period and clients. The filters sit in the page
 * header, outside ReadView, and so remain usable whatever state the read is in.
 */
import type { PortfolioRollups } from '@shared/analytics/portfolio-rollup';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DonutChart, MiniLineChart } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import { RangeSelect } from '@/components/report/range-select';
import { CardRow, ReportPage, TileRow } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { AnalyticsScopePicker } from '@/features/analytics/components/analytics-scope-picker';
import { useCommunicationRollup } from '@/features/analytics/hooks/use-portfolio-analytics';
import { PORTFOLIO } from '@/features/analytics/lib/analytics-scope';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { formatDayMonth, NOMINAL_TZ } from '@/lib/format/dates';
import { NO_VALUE } from '@/lib/format/numbers';

const RANGE_OPTIONS = [7, 30, 90];
/**
 * Cuts the table only. The conversations tile counts the whole list, so 25 conversations give a
 * tile of 25 above a table of 10 rows.
 */
const TOP_CONVERSATIONS = 10;
const PREFIX = { keyPrefix: 'analytics.communication' } as const;

/**
 * Taken from the shared rollup type by key, so a change to the shape of the data surfaces here as
 * a type error.
 */
type Rollup = PortfolioRollups['communication'];

export function CommunicationAnalyticsPage() {
  const { t } = useTranslation(undefined, PREFIX);
  const [scope, setScope] = useState(PORTFOLIO);
  const [rangeDays, setRangeDays] = useState(30);
  // Only clientUserId is taken from the scope. Either choice changes the arguments, so the read
  // follows the filters without an effect or a submit step.
  const rollup = useCommunicationRollup({ rangeDays, clientUserId: scope.clientUserId });
  const actions = (
    <>
      <AnalyticsScopePicker scope={scope} onChange={setScope} />
      <RangeSelect options={RANGE_OPTIONS} value={rangeDays} onChange={setRangeDays} />
    </>
  );
  return (
    <ReportPage title={t('title')} subtitle={t('subtitle')} actions={actions}>
      <ReadView read={rollup}>{(data) => <Messages {...data} />}</ReadView>
    </ReportPage>
  );
}

/**
 * Hooks come before the empty check because React needs the same hook calls on each render, and
 * the total may go from zero to more when a filter changes.
 */
function Messages({ summary, trend, conversations }: Rollup) {
  const { t } = useTranslation(undefined, PREFIX);
  const nameOf = usePersonNameResolver();
  // Decided by the message total, not by the number of conversations, so a list of silent
  // conversations still gives the empty state.
  if (summary.total === 0)
    return (
      <EmptyState
        icon="chat"
        title={t('emptyTitle')}
        description={t('emptyDesc')}
        className="py-12"
      />
    );
  const columns: ReportColumn<Rollup['conversations'][number]>[] = [
    {
      header: t('conversation'),
      // Uses || rather than ??, so an empty title falls back to the client names just as a missing
      // one does.
      cell: ({ title, clientIds }) => title || clientIds.map(nameOf).join(', '),
    },
    { header: t('fromStaff'), cell: (row) => row.fromStaff },
    { header: t('fromClients'), cell: (row) => row.fromClients },
    { header: t('messages'), cell: (row) => row.total, className: 'font-semibold' },
  ];
  // Each trend day is a bare calendar day, made into midnight UTC and formatted in the fixed
  // NOMINAL_TZ. Formatting in the reader's own zone could move the label: west of UTC that instant
  // still belongs to the day before. The table keeps the first rows in the order received; nothing
  // here sorts them, so "top" rests on the order of the rollup.
  return (
    <>
      <TileRow>
        <KpiTile icon="chat" tone="accent" label={t('messages')} value={summary.total} />
        <KpiTile icon="send" label={t('fromStaff')} value={summary.fromStaff} />
        <KpiTile icon="user" label={t('fromClients')} value={summary.fromClients} />
        <KpiTile icon="users" label={t('conversations')} value={conversations.length} />
      </TileRow>
      <CardRow columns="wideFirst">
        <Card icon="chart-line" title={t('perDay')}>
          <MiniLineChart
            label={t('perDay')}
            points={trend.map(({ day, total }) => ({
              label: formatDayMonth(`${day}T00:00:00Z`, NO_VALUE, NOMINAL_TZ),
              value: total,
            }))}
            height={160}
            fill
            showXLabels
            showYLabels
          />
        </Card>
        <Card icon="chart-pie" title={t('split')}>
          <DonutChart
            showLegend
            segments={[
              { label: t('fromStaff'), value: summary.fromStaff, color: 'var(--color-info-ink)' },
              {
                label: t('fromClients'),
                value: summary.fromClients,
                color: 'var(--color-success-ink)',
              },
            ]}
          />
        </Card>
      </CardRow>
      <CardRow>
        <Card icon="message" title={t('topConversations')}>
          <ReportTable
            columns={columns}
            rows={conversations.slice(0, TOP_CONVERSATIONS)}
            rowKey={(row) => row.conversationId}
          />
        </Card>
      </CardRow>
    </>
  );
}

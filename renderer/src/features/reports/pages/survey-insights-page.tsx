/*
 * Reports how reliably clients answer their surveys over a chosen number of days. The page reads
 * the portfolio for the company and the range, and ReadView passes the result to Answers. Answers
 * shows totals for the company, then one table by survey and one by client, whose rows open the
 * client. All three levels carry the same tally of expected, actual and skipped answers, so they
 * share the formatting of the rate and the tables share their last columns.
 */
import {
  SURVEY_PORTFOLIO_DAYS,
  type SurveyPortfolioClient,
  type SurveyPortfolioResult,
  type SurveyTally,
} from '@shared/surveys/survey-portfolio';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { RangeSelect } from '@/components/report/range-select';
import { CardRow, ReportPage, TileRow } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { CutBadge } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import { EmptyState } from '@/components/ui/empty-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { UIcon } from '@/components/ui/uicon';
import { formatSurveyInsight } from '@/features/analytics/lib/survey-insight';
import { openClient } from '@/features/dashboards/lib/open-client';
import { useClientTimezones } from '@/hooks/use-client-day';
import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { formatDate, formatPercent, NO_VALUE } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

const RANGE_OPTIONS = [14, 30, 90];
const PREFIX = 'analytics.surveyInsights';

/**
 * A null rate means that there is none to show, which is not the same as a rate of zero, so only
 * null becomes NO_VALUE.
 */
const rateText = ({ rate }: SurveyTally) => (rate === null ? NO_VALUE : formatPercent(rate));

export function SurveyInsightsPage() {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const [days, setDays] = useState(SURVEY_PORTFOLIO_DAYS);
  // The key holds both the company and the range, so each combination is cached by itself and a
  // new range leads to a new read. The query does not start by itself until the company id is
  // known; the empty string satisfies the parameter's type.
  const portfolio = useIpcQuery(
    queryKeys.analytics.surveyPortfolio(companyId, days),
    () => ipc.analytics.getSurveyPortfolio(companyId ?? '', days),
    {
      enabled: Boolean(companyId),
    },
  );
  const actions = (
    <>
      <RangeSelect options={RANGE_OPTIONS} value={days} onChange={setDays} />
      <Button
        variant="secondary"
        loading={portfolio.isFetching}
        onClick={() => void portfolio.refetch()}
      >
        {!portfolio.isFetching && <UIcon name="refresh" size={14} />}
        {t('analytics.portfolio.refresh')}
      </Button>
    </>
  );
  return (
    <ReportPage title={t(`${PREFIX}.title`)} subtitle={t(`${PREFIX}.subtitle`)} actions={actions}>
      <ReadView read={portfolio}>{(result) => <Answers {...result} />}</ReadView>
    </ReportPage>
  );
}

function Answers({ summary, surveys, clients }: SurveyPortfolioResult) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const metricLabel = useMetricLabel();
  // Has to be called before the early return for an empty list, since React expects the same hooks
  // on every render.
  const zones = useClientTimezones(clients.map(({ clientId }) => clientId));
  if (clients.length === 0)
    return (
      <EmptyState
        icon="clipboard"
        title={t(`${PREFIX}.emptyTitle`)}
        description={t(`${PREFIX}.emptyDesc`)}
        className="py-12"
      />
    );

  // Typed by the tally alone, so the same three columns fit both survey rows and client rows,
  // which each contain those fields. Three answers out of four expected read as 3/4.
  const tally: ReportColumn<SurveyTally>[] = [
    { header: t(`${PREFIX}.answered`), cell: ({ actual, expected }) => `${actual}/${expected}` },
    { header: t(`${PREFIX}.skipped`), cell: ({ skipped }) => skipped },
    { header: t(`${PREFIX}.rate`), cell: rateText, className: 'font-semibold' },
  ];
  const surveyColumns: ReportColumn<(typeof surveys)[number]>[] = [
    { header: t(`${PREFIX}.survey`), cell: (row) => row.surveyName },
    { header: t(`${PREFIX}.clients`), cell: (row) => row.clientCount },
    ...tally,
  ];
  const clientColumns: ReportColumn<SurveyPortfolioClient>[] = [
    {
      header: t(`${PREFIX}.client`),
      cell: (row) => nameOf(row.clientId),
      className: 'min-w-36',
    },
    {
      header: t(`${PREFIX}.insights`),
      align: 'left',
      // A client can have the same kind of insight for several metrics or surveys. The badge key
      // therefore adds the metric, or the survey where no metric is given, to keep such badges
      // apart.
      cell: (row) => (
        <div className="flex flex-wrap gap-1">
          {row.insights.map((insight) => (
            <CutBadge
              key={`${insight.key}/${insight.metricKey ?? insight.surveyId}`}
              variant={insight.severity}
              text={formatSurveyInsight(insight, t, metricLabel).title}
              className="max-w-72"
            />
          ))}
        </div>
      ),
    },
    {
      header: t(`${PREFIX}.lastAnswer`),
      // The day is that of the client's own time zone: an answer at midnight UTC on 10 May shows
      // as 9 May for a client in Denver. A client who has not answered yet gets NO_VALUE.
      cell: (row) => formatDate(row.lastCompletedDate, NO_VALUE, zones.get(row.clientId)),
    },
    ...tally,
  ];

  // The tile for clients with surveys sets the listed clients against all clients of the summary:
  // 12 rows in a company of 40 read as 12/40. The warning tile changes its tone from the first
  // client with a warning.
  return (
    <>
      <TileRow>
        <KpiTile icon="check-circle" label={t(`${PREFIX}.rate`)} value={rateText(summary)} />
        <KpiTile
          icon="clipboard"
          label={t(`${PREFIX}.answered`)}
          value={`${summary.actual}/${summary.expected}`}
        />
        <KpiTile
          icon="users"
          label={t(`${PREFIX}.withSurveys`)}
          value={`${clients.length}/${summary.totalClients}`}
        />
        <KpiTile
          icon="alert-circle"
          label={t(`${PREFIX}.withWarnings`)}
          value={summary.clientsWithWarnings}
          tone={summary.clientsWithWarnings > 0 ? 'warning' : 'default'}
        />
      </TileRow>
      <CardRow>
        <ReportTable columns={surveyColumns} rows={surveys} rowKey={(row) => row.surveyName} />
      </CardRow>
      <CardRow>
        <ReportTable
          columns={clientColumns}
          rows={clients}
          rowKey={(row) => row.clientId}
          onOpen={({ clientId }) => openClient(clientId, nameOf(clientId))}
        />
      </CardRow>
    </>
  );
}

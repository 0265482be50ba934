/*
 * Shows the churn report: tiles per risk level, a scatter of engagement against probability, the
 * top factors and a table of clients. The page first reads a report with a limited number of rows
 * and renders it. When the table calls `onEnd`, the full report is requested and takes the place
 * of the first one once it has arrived. Names are resolved on the client for rows and points that
 * carry none.
 */
import type { ChurnReport } from '@shared/analytics/churn-report';
import { CHURN_LEVEL_INSUFFICIENT_DATA, CHURN_LEVELS } from '@shared/sdk/schema/churn';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart, ScatterPlot } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import { CardRow, ReportPage, TileRow } from '@/components/report/report-layout';
import { Card } from '@/components/ui/card';
import { KpiTile } from '@/components/ui/kpi-tile';
import { NoticeState } from '@/components/ui/notice-state';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { hasStatus } from '@/lib/ipc';
import { ChurnTable } from '../components/churn-table';
import { ChurnWhyButton } from '../components/churn-why-button';
import { LockView } from '../components/leads-only';
import { useChurnReport } from '../hooks/use-churn-report';
import { churnLevelLabel, factorBreakdown, toChurnRows } from '../lib/churn';

export function ChurnPredictionPage() {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.churn' });
  const { first, all, loadAll } = useChurnReport();
  // A 403 gets the lock notice instead of the general handling of errors in `ReadView`.
  const isRefused = hasStatus(first.error, 403);
  // The first rows stay on screen while the full report loads. The second `ReadView` draws nothing
  // for its data, as `Predictions` already shows them, and is there for the other states of that
  // read.
  return (
    <ReportPage title={t('title')} subtitle={t('subtitle')}>
      {isRefused ? (
        <LockView title={t('refusedTitle')} description={t('refusedDesc')} />
      ) : (
        <ReadView read={first}>
          {(report) => (
            <>
              <Predictions report={all?.data ?? report} onEnd={loadAll} />
              {all && <ReadView read={all}>{() => null}</ReadView>}
            </>
          )}
        </ReadView>
      )}
    </ReportPage>
  );
}

function Predictions({ report, onEnd }: { report: ChurnReport; onEnd: () => void }) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  // Building thousands of rows is repeated only when the report or the resolver changes, not on
  // each render.
  const rows = useMemo(() => toChurnRows(report, nameOf), [report, nameOf]);
  if (rows.length === 0)
    return (
      <NoticeState
        icon="users"
        title={t('analytics.churn.emptyTitle')}
        description={t('analytics.churn.emptyDesc')}
        className="py-12"
      />
    );

  // These figures cover all clients and not just the listed rows, so they don't jump when the full
  // report arrives. `points` holds only clients with a score, which makes its length the number
  // behind the average.
  const { countsByLevel, meanProbability: average, points } = report;
  const factors = factorBreakdown(report, t);
  // A level nobody is in may be absent from the counts and shows 0. An average of null means no
  // client has a score, while a real 0 is still written as a percentage. The table gets `onEnd`
  // only while rows are missing: with 100 of 2,500 it can ask for more, with all 2,500 it gets
  // undefined and stops.
  return (
    <>
      <TileRow>
        {[...CHURN_LEVELS.map(({ key }) => key), CHURN_LEVEL_INSUFFICIENT_DATA].map((level) => (
          <KpiTile
            key={level}
            label={churnLevelLabel(level, t)}
            value={countsByLevel[level] ?? 0}
          />
        ))}
        <KpiTile
          label={t('analytics.churn.avgProbability')}
          value={average === null ? NO_VALUE : formatPercent(average)}
          sub={t('analytics.portfolio.clientCount', { count: points.length })}
        />
      </TileRow>
      <CardRow columns="halves">
        <Card icon="chart-line" title={t('analytics.churn.scatterTitle')}>
          <ScatterPlot
            points={points.map(([x, y, name, clientId], index) => ({
              id: String(index),
              x,
              y,
              label: name || nameOf(clientId),
            }))}
            xLabel={t('analytics.churn.engagement')}
            yLabel={t('analytics.churn.probability')}
            formatY={formatPercent}
            height={200}
          />
        </Card>
        {factors.length > 0 && (
          <Card icon="chart-bar" title={t('analytics.churn.topRiskFactors')}>
            <BarChart
              items={factors}
              color="var(--color-accent)"
              barSize={16}
              unit={(count) => ` ${t('analytics.churn.barUnitClients', { count })}`}
            />
          </Card>
        )}
      </CardRow>
      <CardRow>
        <Card
          icon="users"
          title={t('analytics.churn.clients')}
          note={t('analytics.churn.caveat')}
          trailing={<ChurnWhyButton />}
        >
          <ChurnTable rows={rows} onEnd={rows.length < report.total ? onEnd : undefined} />
        </Card>
      </CardRow>
    </>
  );
}

import type { CompanyChurnPredictionsResponse } from '@shared/analytics/churn-predictions';
import { mean } from '@shared/core/numbers';
import { CHURN_LEVEL_INSUFFICIENT_DATA, CHURN_LEVELS } from '@shared/sdk/generated/churn';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart, ScatterPlot } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { ANALYTICS_FRESH_MS } from '@/features/analytics/hooks/analytics-query';
import { CardRow, ReportPage, TileRow } from '@/features/dashboards/components/report-layout';
import { wholePercent } from '@/features/dashboards/lib/figures';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { NO_VALUE } from '@/lib/format/numbers';
import { IpcError, ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { ChurnTable } from '../components/churn-table';
import { ChurnWhyButton } from '../components/churn-why-button';
import { LockView } from '../components/leads-only';
import { churnLevelLabel, factorBreakdown, hasScore, toChurnRows } from '../lib/churn';

export function ChurnPredictionPage() {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.churn' });
  const companyId = useAuthStore((state) => state.companyId);
  const churn = useIpcQuery(
    queryKeys.analytics.churn(companyId),
    () => ipc.analytics.getChurnPredictions(companyId ?? ''),
    {
      enabled: Boolean(companyId),
      staleTime: ANALYTICS_FRESH_MS,
      meta: { background: true },
    },
  );
  const isRefused = churn.error instanceof IpcError && churn.error.status === 403;
  return (
    <ReportPage title={t('title')} subtitle={t('subtitle')}>
      {isRefused ? (
        <LockView title={t('refusedTitle')} description={t('refusedDesc')} />
      ) : (
        <ReadView read={churn}>{(response) => <Predictions response={response} />}</ReadView>
      )}
    </ReportPage>
  );
}

function Predictions({ response }: { response: CompanyChurnPredictionsResponse }) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  const rows = useMemo(() => toChurnRows(response, nameOf), [response, nameOf]);
  if (rows.length === 0)
    return (
      <EmptyState
        icon="users"
        title={t('analytics.churn.emptyTitle')}
        description={t('analytics.churn.emptyDesc')}
        className="py-12"
      />
    );

  const scored = rows.filter(hasScore);
  const average = mean(scored.map((row) => row.probability));
  const factors = factorBreakdown(scored, t);
  return (
    <>
      <TileRow>
        {[...CHURN_LEVELS.map(({ key }) => key), CHURN_LEVEL_INSUFFICIENT_DATA].map((level) => (
          <KpiTile
            key={level}
            label={churnLevelLabel(level, t)}
            value={rows.filter((row) => row.riskLevel === level).length}
          />
        ))}
        <KpiTile
          label={t('analytics.churn.avgProbability')}
          value={average === null ? NO_VALUE : wholePercent(average)}
          sub={t('analytics.portfolio.clientCount', { count: scored.length })}
        />
      </TileRow>
      <CardRow columns="halves">
        <Card icon="chart-line" title={t('analytics.churn.scatterTitle')}>
          <ScatterPlot
            points={scored.map((row) => ({
              id: row.clientId,
              x: row.engagementScore,
              y: row.probability,
              label: row.clientName,
            }))}
            xLabel={t('analytics.churn.engagement')}
            yLabel={t('analytics.churn.probability')}
            formatY={wholePercent}
            height={200}
          />
        </Card>
        {factors.length > 0 && (
          <Card icon="chart-bar" title={t('analytics.churn.topRiskFactors')}>
            <BarChart
              wideLabels
              items={factors}
              color="var(--color-accent)"
              barSize={16}
              unit={` ${t('analytics.churn.barUnitClients')}`}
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
          <ChurnTable rows={rows} />
        </Card>
      </CardRow>
    </>
  );
}

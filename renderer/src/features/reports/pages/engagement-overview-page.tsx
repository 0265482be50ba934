/*
 * Shows the engagement scores of the clients in the rollup: summary tiles, a donut of score bands
 * and a list of the lowest scores. One read supplies everything; the summary and the bands are
 * derived from it on each render, and the page keeps no state of its own. Donut slices and the
 * dots in the list take their shades from the same colour ramp by band index, which ties a client
 * in the list to a slice. Clicking a row opens that client.
 */
import type { ClientEngagement } from '@shared/analytics/engagement-overview';
import { LOW_ENGAGEMENT_SCORE } from '@shared/analytics/portfolio-metrics';
import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { DonutChart } from '@/components/charts';
import {
  CardNote,
  CardRow,
  CutText,
  ReportPage,
  RowButton,
  TileRow,
} from '@/components/report/report-layout';
import { Badge } from '@/components/ui/badge';
import { Card } from '@/components/ui/card';
import { ErrorState } from '@/components/ui/error-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { LoadingState } from '@/components/ui/loading-state';
import { useEngagementRollup } from '@/features/analytics/hooks/use-portfolio-analytics';
import { bandIndexOf, scoreDistribution } from '@/features/analytics/lib/grading';
import { ACTIVE_SCORE, engagementSummary } from '@/features/analytics/lib/portfolio-rollups';
import { openClient } from '@/features/dashboards/lib/open-client';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useChartColors } from '@/lib/chart-colors';
import { NO_VALUE } from '@/lib/format/numbers';
import { bandLabel, bandShade } from '@/lib/labels/engagement-bands';

const PREFIX = { keyPrefix: 'analytics.engagement' } as const;

export function EngagementOverviewPage() {
  const { t } = useTranslation(undefined, PREFIX);
  const { ramps } = useChartColors();
  const { data, isError, refetch } = useEngagementRollup();
  // Checked before the data, so an error replaces the whole page even if earlier data is still
  // held. The retry repeats the one read behind the page.
  if (isError)
    return (
      <ErrorState variant="compact" message={t('loadError')} onRetry={refetch} className="m-6" />
    );
  if (!data) return <LoadingState icon="chart-pie" />;

  const { totalClients, scores, lowest } = data;
  // active and inactive are labelled with ACTIVE_SCORE, which comes from the same module as the
  // summary, so the limit in the label follows the constant. A null avgScore means there is no
  // mean to show and gives the placeholder, while a real 0 is shown as 0; 72.6 is shown as 73.
  const { avgScore, active, inactive, noData } = engagementSummary(data);
  // The shade depends on the position in the distribution. Filtering or sorting the bands before
  // this step would shift the colours away from those that ScoreRow gets through bandIndexOf.
  const segments = scoreDistribution(scores).map(({ band, count }, index) => ({
    label: bandLabel(band),
    value: count,
    color: bandShade(ramps.engagement, index),
  }));

  // The two cards test for emptiness separately: there may be scores to chart while nobody is in
  // the lowest list. That list's note uses LOW_ENGAGEMENT_SCORE, a different constant from the
  // ACTIVE_SCORE of the tiles.
  return (
    <ReportPage title={t('title')} subtitle={t('subtitle')}>
      <TileRow className="grid-cols-2 @min-[600px]:grid-cols-3 @min-[1000px]:grid-cols-5">
        <KpiTile
          icon="trending-up"
          tone="accent"
          label={t('avgScore')}
          value={avgScore === null ? NO_VALUE : Math.round(avgScore)}
        />
        <KpiTile icon="user-group-2" label={t('clientsCounted')} value={totalClients} />
        <KpiTile
          icon="chart-line"
          label={t('activeLabel', { score: ACTIVE_SCORE })}
          value={active}
        />
        <KpiTile
          icon="minus-circle"
          label={t('inactiveLabel', { score: ACTIVE_SCORE })}
          value={inactive}
        />
        <KpiTile icon="minus-circle" label={t('noDataLabel')} value={noData} />
      </TileRow>
      <CardRow columns="halves">
        <Card icon="chart-pie" title={t('scoreDistribution')}>
          {scores.length === 0 ? (
            <CardNote>{t('noClients')}</CardNote>
          ) : (
            <DonutChart segments={segments} size={150} thickness={30} showLegend />
          )}
        </Card>
        <Card icon="trending-down" title={t('lowestScores')}>
          {lowest.length === 0 && (
            <CardNote>{t('noLowScores', { score: LOW_ENGAGEMENT_SCORE })}</CardNote>
          )}
          {lowest.map((client) => (
            <ScoreRow key={client.clientId} client={client} />
          ))}
        </Card>
      </CardRow>
    </ReportPage>
  );
}

function ScoreRow({ client }: { client: ClientEngagement }) {
  // No key prefix here, unlike the page, because the row reads texts from both
  // analytics.engagement and analytics.portfolio.
  const { t } = useTranslation();
  const { ramps } = useChartColors();
  // surveyCompletions is renamed to surveys to match the placeholder in rowStats, which is filled
  // by name.
  const { clientId, score, workouts, messages, surveyCompletions: surveys } = client;
  // The hook returns a lookup function, which is applied at once. The resulting name serves both
  // as the row's text and as the name handed to openClient.
  const name = usePersonNameResolver()(clientId);
  return (
    <RowButton onClick={() => openClient(clientId, name)} className="min-h-13">
      <span
        className="size-2 shrink-0 rounded-full"
        style={{ background: bandShade(ramps.engagement, bandIndexOf(score)) }}
      />
      <span className="min-w-0 flex-1">
        <CutText text={name} />
        <span className="block text-2xs text-foreground-muted">
          {joinFacts(
            t('analytics.engagement.rowStats', { workouts, messages, surveys }),
            !client.hasWorkoutPlan && t('analytics.portfolio.noTraining'),
          )}
        </span>
      </span>
      <Badge>{score}</Badge>
    </RowButton>
  );
}

/*
 * Shows what a client's survey answers add up to: insights, a row per measured metric and a
 * completion bar per survey. One query feeds everything, and its loading, error and empty states
 * are each settled by an early return before any card is drawn. After that each list gets a card
 * only if it has entries, and the row components turn one entry each into labels, units and
 * colours. They fetch no survey data themselves.
 */
import type { ClientSurveyRate } from '@shared/surveys/client-surveys';
import type { SurveyInsight, SurveyMetricTrend } from '@shared/surveys/survey-metrics';
import { useTranslation } from 'react-i18next';
import { CutText } from '@/components/report/report-layout';
import { Badge } from '@/components/ui/badge';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { ProgressBar } from '@/components/ui/progress-bar';
import { UIcon } from '@/components/ui/uicon';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { formatNumber } from '@/lib/format/numbers';
import { unitScale } from '@/lib/format/units';
import { useSurveyMetrics } from '../../hooks/use-client-analytics';
import { completionTone } from '../../lib/grading';
import { formatSurveyInsight } from '../../lib/survey-insight';
import { SeriesLine } from '../series-line';

/**
 * Joined into full keys instead of being given to useTranslation as a keyPrefix, so the same `t`
 * can also read 'clients.domains.inactive' and be passed to helpers that bring their own keys.
 */
const PREFIX = 'analytics.surveyMetrics';

/**
 * Surface and ink are paired per severity, so a new severity needs both classes together with its
 * icon.
 */
const SEVERITIES = {
  warning: { icon: 'alert-circle', look: 'bg-warning-surface text-warning-ink' },
  info: { icon: 'info', look: 'bg-info-surface text-info-ink' },
  success: { icon: 'check-circle', look: 'bg-success-surface text-success-ink' },
} as const;

/** Whether a rise is good depends on the question, so a direction has no colour. */
const TRENDS = {
  improving: { icon: 'trending-up', ink: 'text-foreground-muted' },
  declining: { icon: 'trending-down', ink: 'text-foreground-muted' },
  stable: { icon: 'minus', ink: 'text-foreground-muted' },
  'insufficient-data': { icon: 'help', ink: 'text-foreground-subtle' },
} as const;

export function SurveyMetricsWidget({
  clientId,
  companyId,
}: {
  clientId: string;
  companyId: string;
}) {
  const { t } = useTranslation();
  // Both ids go into the query. `refetch` is what the retry button of the error state calls.
  const { data, error, isLoading, refetch } = useSurveyMetrics(clientId, companyId);
  if (isLoading) return <LoadingState />;
  // Comes before the check for data, so a failed query shows the error with its retry and not the
  // empty state.
  if (error) return <ErrorState error={error} onRetry={refetch} />;
  // The sum is taken before the comparison, so this holds when both lists are empty. Insights
  // don't count towards it. The description tells the two cases apart: 'noDataDesc' for a result
  // with empty lists, 'noMetricsDesc' for no result.
  if (!data || data.trends.length + data.completionRates.length === 0)
    return (
      <EmptyState
        icon="chart-line"
        title={t(`${PREFIX}.noDataTitle`)}
        description={t(`${PREFIX}.${data ? 'noDataDesc' : 'noMetricsDesc'}`)}
      />
    );

  // Just the first five insights are drawn, in the order received, whereas the badge on the trends
  // card counts rows that are all shown. An insight's key can recur for different metrics or
  // surveys, so its React key adds the metric or survey it is about.
  const { insights, trends, completionRates } = data;
  return (
    <div className="space-y-2">
      {insights.length > 0 && (
        <Card title={t(`${PREFIX}.insightsHeading`)}>
          {insights.slice(0, 5).map((insight) => (
            <SurveyInsightCard
              key={`${insight.key}/${insight.metricKey ?? insight.surveyId}`}
              insight={insight}
            />
          ))}
        </Card>
      )}
      {trends.length > 0 && (
        <Card title={t(`${PREFIX}.metricTrendsHeading`)} trailing={<Badge>{trends.length}</Badge>}>
          {trends.map((trend) => (
            <TrendRow key={trend.metricKey} metric={trend} />
          ))}
        </Card>
      )}
      {completionRates.length > 0 && (
        <Card title={t(`${PREFIX}.completionHeading`)}>
          {completionRates.map((survey) => (
            <CompletionRow key={survey.surveyId} survey={survey} />
          ))}
        </Card>
      )}
    </div>
  );
}

function SurveyInsightCard({ insight }: { insight: SurveyInsight }) {
  const { t } = useTranslation();
  // useMetricLabel is a hook although it stands among the arguments, so this line can't move
  // behind a condition.
  const { title, description } = formatSurveyInsight(insight, t, useMetricLabel());
  // A severity without an entry in the table is drawn as info instead of failing on the
  // destructuring.
  const { icon, look } = SEVERITIES[insight.severity] ?? SEVERITIES.info;
  return (
    <div className={cn('mb-2 flex gap-2 rounded-control px-3 py-2', look)}>
      <UIcon name={icon} className="mt-0.5 shrink-0" />
      <div>
        <p className="font-medium text-foreground">{title}</p>
        <p className="text-2xs text-foreground-muted">{description}</p>
      </div>
    </div>
  );
}

function TrendRow({ metric }: { metric: SurveyMetricTrend }) {
  const { t } = useTranslation();
  // The name that came with the trend is passed along as the fallback for the label.
  const label = useMetricLabel()({ key: metric.metricKey, fallback: metric.metricName });
  // There is no fallback here: each direction needs an entry in TRENDS, and also a text under
  // `trend.` for the caption at the end of the row.
  const { icon, ink } = TRENDS[metric.trend];
  // Both may be absent, and they are compared with undefined so that a 0 is still shown. A change
  // of 0 or more gets a plus in front; a negative one brings its own sign.
  const { currentValue, changePercent: change } = metric;
  // Label and conversion come from one call, so the caption under the name fits the number: 74 cm
  // reads 29.1 with the inch label under imperial units. The line is drawn from unconverted
  // points, which does no harm because it is scaled between its own lowest and highest value.
  const { label: unit, toShown } = unitScale(metric.unit, useUnitSystem());
  return (
    <div className="flex items-center gap-4 border-hairline border-b py-1.5 last:border-b-0">
      <div className="min-w-0 flex-1">
        <CutText text={label} className="font-medium" />
        <p className="text-2xs text-foreground-subtle">
          {[enumLabel(t, 'progressCategory', metric.category), unit].filter(Boolean).join(' · ')}
        </p>
      </div>
      <SeriesLine
        values={metric.dataPoints.map(({ value }) => value)}
        width={100}
        height={24}
        emptyText=""
        className="text-accent-ink"
      />
      <div className="figures w-36 text-right">
        {currentValue !== undefined && <p>{formatNumber(toShown(currentValue), 1)}</p>}
        {change !== undefined && (
          <p className="text-2xs text-foreground-muted">
            {t(`${PREFIX}.latestChange`, {
              change: `${change >= 0 ? '+' : ''}${formatNumber(change, 1)}`,
            })}
          </p>
        )}
      </div>
      <span className={cn('flex w-32 items-center gap-1 text-2xs', ink)}>
        <UIcon name={icon} size={14} />
        {t(`${PREFIX}.trend.${metric.trend}`)}
      </span>
    </div>
  );
}

/**
 * Prints `actual` and `expected` as they come and divides nothing, so an expected 0 is harmless
 * here. Bar length and colour both follow the given `rate`, and a streak of 0 days leaves out the
 * flame.
 */
function CompletionRow({
  survey: { surveyName, isActive, streakDays, actual, expected, rate },
}: {
  survey: ClientSurveyRate;
}) {
  const { t } = useTranslation();
  return (
    <div className="mb-2">
      <div className="mb-1 flex items-center gap-3">
        <span title={surveyName} className="min-w-0 flex-1 break-words">
          {surveyName}
        </span>
        {!isActive && <Badge>{t('clients.domains.inactive')}</Badge>}
        {streakDays > 0 && (
          <span className="flex items-center gap-1 text-2xs text-foreground-muted">
            <UIcon name="flame" size={12} />
            {t(`${PREFIX}.streak`, { count: streakDays })}
          </span>
        )}
        <span className="figures">{`${actual}/${expected}`}</span>
      </div>
      <ProgressBar percent={rate} tone={completionTone(rate)} aria-label={surveyName} />
    </div>
  );
}

/*
 * Turns the untyped result of an analytics job into what the reader sees. The entry component
 * first asks whether the result is empty, then goes by job type: correlations, trends, or for
 * other types both sections one after the other. The shared readers turn the unknown value into
 * lists, so the drawing code doesn't touch the raw result. The compact flag travels down with it
 * and trades headings and whole lists for a short form.
 */
import {
  isEmptyJobResult,
  readCorrelationResult,
  readTrendResult,
} from '@shared/analytics/job-results';
import { useTranslation } from 'react-i18next';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { cn } from '@/lib/cn';
import { seriesValues } from '../../lib/job-labels';
import { FigureRow, Muted, SectionHeader } from '../parts';
import { SeriesLine } from '../series-line';
import { CorrelationRow, InsightCard } from './correlation-row';
import { TrendPanel } from './trend-panel';

/**
 * Upper limits of the compact form: of 12 correlations it draws the first 10. In the full form
 * slice gets undefined as its end, which keeps the whole list.
 */
const COMPACT = { insights: 3, correlations: 10, series: 5 };

interface ResultProps {
  result: unknown;
  /** The short form of the client's panel. */
  compact: boolean;
}

function Correlations({ result, compact }: ResultProps) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  const { insights, correlations } = readCorrelationResult(result);
  // Yields false in the compact form, which React draws as nothing, so the callers need no
  // condition of their own.
  const header = (name: 'insights' | 'correlations') =>
    !compact && (
      <SectionHeader
        label={t(`analytics.explorer.${name}`)}
        helpText={t(`analytics.explorer.${name}Help`)}
      />
    );
  return (
    <>
      {insights.length > 0 && (
        <section className="max-w-rows">
          {header('insights')}
          <ul>
            {insights.slice(0, compact ? COMPACT.insights : undefined).map((insight) => (
              <InsightCard
                key={JSON.stringify(insight)}
                insight={insight}
                metricLabel={metricLabel}
              />
            ))}
          </ul>
        </section>
      )}
      {correlations.length > 0 && (
        <section className="max-w-rows">
          {header('correlations')}
          <ul className={cn('divide-y divide-hairline', compact && 'max-h-50 overflow-y-auto')}>
            {correlations.slice(0, compact ? COMPACT.correlations : undefined).map((row) => (
              <CorrelationRow
                key={JSON.stringify(row)}
                result={row}
                metricLabel={metricLabel}
                compact={compact}
              />
            ))}
          </ul>
        </section>
      )}
    </>
  );
}

/**
 * The full form hands over the whole list, and TrendPanel has its own empty state. The compact
 * form draws a small line per metric, without number or heading.
 */
function Trends({ result, compact }: ResultProps) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  const { series } = readTrendResult(result);
  if (!compact) {
    return (
      <section>
        <SectionHeader
          label={t('analytics.explorer.trends')}
          helpText={t('analytics.explorer.trendsHelp')}
        />
        <TrendPanel series={series} />
      </section>
    );
  }
  return (
    <div className="max-w-rows">
      {series.slice(0, COMPACT.series).map((each) => (
        <FigureRow
          key={each.metricKey}
          label={metricLabel({ key: each.metricKey, fallback: each.label })}
        >
          <SeriesLine values={seriesValues(each)} width={100} height={24} />
        </FigureRow>
      ))}
    </div>
  );
}

export function JobResultDisplay({ jobType, ...props }: ResultProps & { jobType: string }) {
  const { t } = useTranslation();
  // Has to come before the choice by type, because the sections below draw no note of their own
  // when both correlation lists are empty.
  if (isEmptyJobResult(jobType, props.result)) {
    const gap = jobType === 'correlation' ? 'noCorrelation' : 'noResultData';
    return <Muted>{t(`analytics.clientPanel.graphs.${gap}`)}</Muted>;
  }
  if (jobType === 'correlation') return <Correlations {...props} />;
  if (jobType === 'trend') return <Trends {...props} />;
  // Reached by types other than the two above. Their compact form only says that there are
  // results, while the full form tries both readers on the same result.
  if (props.compact) return <Muted>{t('analytics.clientPanel.graphs.resultsAvailable')}</Muted>;
  return (
    <>
      <Correlations {...props} />
      <Trends {...props} />
    </>
  );
}

/*
 * Renders correlations as list items in two forms: a card that puts an insight into words and a
 * one-line row for a pair of metrics. Both share the strength badge and the coefficient figure, so
 * the same value looks alike in either. Labels come from the metricLabel resolver handed in by the
 * caller, and raw strength and confidence values are normalised before they select a text, colour
 * or icon. Both return li elements and so belong inside a list.
 */
import type { CorrelationInsight, CorrelationResult } from '@shared/analytics/job-results';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { shortDays } from '@/lib/figures';
import type { MetricLabelResolver } from '@/lib/labels/metric-label';
import {
  CONFIDENCE_ICON,
  coefficientExplanation,
  formatCoefficient,
  normalizeConfidence,
  normalizeStrength,
  STRENGTH_VARIANT,
} from '../../lib/correlation-display';
import { formatCorrelationInsight } from '../../lib/insight-text';

/**
 * Takes a plain string and reduces it to a known band first, because the band indexes
 * STRENGTH_VARIANT and completes the text key.
 */
function StrengthBadge({ strength }: { strength: string }) {
  const { t } = useTranslation();
  const band = normalizeStrength(strength);
  return <Badge variant={STRENGTH_VARIANT[band]}>{t(`analytics.explorer.strength.${band}`)}</Badge>;
}

/**
 * A null value goes to both helpers, which accept it, so callers need no check. The fixed width
 * keeps the figures of successive rows in one column.
 */
const Coefficient = ({ value }: { value: number | null }) => (
  <span
    title={coefficientExplanation(value)}
    className="figures w-12 shrink-0 text-right font-mono"
  >
    {formatCoefficient(value)}
  </span>
);

interface InsightCardProps {
  insight: CorrelationInsight;
  metricLabel: MetricLabelResolver;
}

export function InsightCard({ insight, metricLabel }: InsightCardProps) {
  const { t } = useTranslation();
  const { title, description } = formatCorrelationInsight(insight, t, metricLabel);
  // Normalised the same way as in StrengthBadge, so the accessible name and the visible badge use
  // the same word.
  const band = t(`analytics.explorer.strength.${normalizeStrength(insight.strength)}`);
  return (
    <li
      aria-label={`${title}: ${formatCoefficient(insight.coefficient)} ${band}`}
      className="flex items-start gap-2 py-1.5"
    >
      <UIcon name="lightbulb" className="mt-0.5 shrink-0 text-warning-ink" />
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-center gap-x-2 font-medium">
          {title}
          <StrengthBadge strength={insight.strength} />
        </p>
        <p className="text-2xs text-foreground-muted">{description}</p>
      </div>
      <Coefficient value={insight.coefficient} />
    </li>
  );
}

interface CorrelationRowProps {
  result: CorrelationResult;
  metricLabel: MetricLabelResolver;
  /**
   * Shortens the lag and the point count and leaves out the confidence icon, for narrow places.
   */
  compact?: boolean;
}

export function CorrelationRow({ result, metricLabel, compact = false }: CorrelationRowProps) {
  const { t } = useTranslation();
  // Renamed to count because i18next picks the plural form by that name: 1 gives “1 point” and 12
  // gives “12 points”, or “12pt” when compact. The lag is shown only above 0, so metrics compared
  // on the same day carry no mark.
  const { lagDays, dataPoints: count } = result;
  // The || also skips an empty metric key, which ?? would keep, and falls back to the domain. The
  // label from the result is passed along as the resolver's fallback.
  const labelA = metricLabel({ key: result.metricKeyA || result.domainA, fallback: result.labelA });
  const labelB = metricLabel({ key: result.metricKeyB || result.domainB, fallback: result.labelB });
  // Left undefined in compact rows, and a falsy result of the normalising hides the icon in full
  // rows too.
  const confidence = compact ? undefined : normalizeConfidence(result.confidence);
  const coefficient = formatCoefficient(result.coefficient);
  return (
    <li
      aria-label={t('analytics.explorer.correlationRowAria', { labelA, labelB, coefficient })}
      className="flex h-8 items-center gap-2 whitespace-nowrap"
    >
      <span title={labelA} className="truncate">
        {labelA}
      </span>
      <span className="text-foreground-subtle">↔</span>
      <span title={labelB} className="mr-auto truncate">
        {labelB}
      </span>
      {lagDays > 0 && (
        <span
          title={t('analytics.explorer.lagTitle', { count: lagDays })}
          className="text-2xs text-foreground-muted"
        >
          {compact ? `+${shortDays(lagDays)}` : t('analytics.explorer.lag', { count: lagDays })}
        </span>
      )}
      <span className="flex w-20 shrink-0">
        <StrengthBadge strength={result.strength} />
      </span>
      {confidence && (
        <span
          title={t('analytics.explorer.confidenceTitle', {
            confidence: t(`analytics.explorer.confidence.${confidence}`),
            count,
          })}
          className="flex text-foreground-muted"
        >
          <UIcon name={CONFIDENCE_ICON[confidence]} size={14} />
        </span>
      )}
      <span className="figures min-w-8 text-right text-2xs text-foreground-muted">
        {compact ? `${count}pt` : t('analytics.explorer.points', { count })}
      </span>
      <Coefficient value={result.coefficient} />
    </li>
  );
}

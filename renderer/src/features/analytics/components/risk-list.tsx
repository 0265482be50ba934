/*
 * Shows how urgent a client's situation is, as a badge for the overall level and as a list of the
 * factors behind it. Both take their colours from one table, because levels and severities share
 * the same names. The list passes its form down to each row, which decides how severity is marked
 * and how much detail appears.
 */
import type { RiskIndicator, RiskLevel } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatUpTo } from '@/lib/format';
import {
  attentionFactorIndicators,
  attentionFactorMeasurement,
  attentionFactorTitle,
} from '@/lib/labels/attention-label';

/**
 * Class names are written out whole because Tailwind finds them by scanning the source text; one
 * assembled from pieces would get no styles.
 */
const TONES = {
  critical: { badge: 'danger', border: 'border-danger', ink: 'text-danger-ink' },
  high: { badge: 'warning', border: 'border-warning', ink: 'text-warning-ink' },
  medium: { badge: 'warning', border: 'border-warning/60', ink: 'text-warning-ink' },
  low: { badge: 'success', border: 'border-info', ink: 'text-success-ink' },
} as const;

/**
 * High and medium share the 'warning' variant, so high gets an extra ring to tell the two apart.
 */
export function RiskBadge({ level }: { level: RiskLevel }) {
  const { t } = useTranslation();
  return (
    <Badge variant={TONES[level].badge} className={cn(level === 'high' && 'ring-1 ring-warning')}>
      {t(`analytics.clientPage.riskLevelBadge.${level}`)}
    </Badge>
  );
}

/** `panel` marks the severity with an icon; `expanded` adds what was observed. */
type RiskForm = 'panel' | 'compact' | 'expanded';

/** What was measured and which threshold it crossed; never what to do about it. */
function RiskRow({ risk, form }: { risk: RiskIndicator; form: RiskForm }) {
  const { t } = useTranslation();
  const { type, severity, value, threshold, indicators } = risk;
  // Severity is always given in words too: as the icon's label in the panel form and as a line of
  // text in the others. It never rests on colour alone.
  const word = t(`analytics.clientPage.severity.${severity}`);
  // The border is used by the 'compact' and 'expanded' forms and the ink by all three.
  const { border, ink } = TONES[severity];
  // The panel form has its icon as a marker, so the coloured edge and its padding are left to the
  // other forms.
  return (
    <li className={cn('flex gap-2', form !== 'panel' && `border-l-2 pl-3 ${border}`)}>
      {form === 'panel' && (
        <UIcon name="alert-triangle" label={word} className={cn('mt-0.5', ink)} />
      )}
      <div className="min-w-0">
        {form !== 'panel' && <p className={cn('text-2xs', ink)}>{word}</p>}
        <p className="font-medium">{attentionFactorTitle(t, type, risk.title)}</p>
        <p className="text-foreground-muted">
          {attentionFactorMeasurement(t, type, value, threshold)}
        </p>
        {form === 'expanded' && indicators.length > 0 && (
          <ul className="list-inside list-disc text-2xs text-foreground-muted">
            {attentionFactorIndicators(t, risk).map((indicator) => (
              <li key={indicator}>{indicator}</li>
            ))}
          </ul>
        )}
        <p className="figures text-2xs text-foreground-subtle">
          {formatUpTo(value, 1)} / {formatUpTo(threshold, 1)}
        </p>
      </div>
    </li>
  );
}

/**
 * Rows are keyed by type, so the list may hold each type of risk only once. An empty list renders
 * an empty `ul`, with no message.
 */
export const RiskList = ({ risks, form }: { risks: readonly RiskIndicator[]; form: RiskForm }) => (
  <ul className="flex flex-col gap-3">
    {risks.map((risk) => (
      <RiskRow key={risk.type} risk={risk} form={form} />
    ))}
  </ul>
);

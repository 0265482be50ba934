/*
 * Shows how well a client keeps to the plan, as one weighted percentage followed by the parts that
 * it is made of. The calculation is done elsewhere and returns the parts, the weighted value and
 * whether there is a plan; this code only picks the colour and the texts.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatPercent } from '@/lib/format';
import { computeAdherence } from '../../lib/adherence';
import { Muted } from '../parts';

/**
 * Both limits belong to the better band: 80 is green, 79.9 and 60 are amber, and 59.9 is red.
 */
function inkOf(percent: number): string {
  if (percent >= 80) return 'text-success-ink';
  return percent >= 60 ? 'text-warning-ink' : 'text-danger-ink';
}

export function AdherenceScorecard({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation();
  const { parts, weighted, hasPlan } = computeAdherence(analytics);
  // Tests for null and not for a falsy value, because a weighted result of 0 is a real score and
  // must be shown in red.
  if (weighted === null) {
    // Tells two kinds of emptiness apart: a plan without data yet, and no active plan at all.
    const reason = hasPlan ? 'clientPage.engagement.noData' : 'clientPanel.adherence.noActivePlans';
    return <Muted>{t(`analytics.${reason}`)}</Muted>;
  }
  return (
    <div
      title={t('analytics.sessionCompletion.compositeHint')}
      className="flex flex-wrap items-center gap-x-8 gap-y-2"
    >
      <div>
        <p className={cn('figures font-semibold text-lg', inkOf(weighted))}>
          {formatPercent(weighted)}
        </p>
        <p className="text-2xs text-foreground-muted">
          {t('analytics.sessionCompletion.compositeLabel')}
        </p>
      </div>
      {parts.map(({ name, icon, value }) => (
        <p key={name} className="flex items-center gap-2 text-foreground-muted">
          <UIcon name={icon} size={14} />
          {t(
            name === 'workouts'
              ? 'analytics.sessionCompletion.label'
              : `analytics.clientPanel.adherence.${name}`,
          )}
          <span className="figures font-semibold text-foreground">{formatPercent(value)}</span>
        </p>
      ))}
    </div>
  );
}

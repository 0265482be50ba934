/*
 * Draws the badges beside a client's name: an engagement ring, a new-account badge, up to two
 * running streaks and the worst risk. One read of the client's highlights feeds them all, so
 * nothing is drawn until it has data. The risks are ranked by worstFirst, and the first of them
 * goes to RiskBadge.
 */
import type { RiskIndicator, Streak } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { Ring } from '@/components/ui/ring';
import { useClientHighlights } from '@/features/analytics/hooks/use-client-analytics';
import { streakDays } from '@/features/analytics/lib/figures';
import { cn } from '@/lib/cn';
import { shortDays } from '@/lib/figures';
import { NO_VALUE } from '@/lib/format';
import { attentionFactorMeasurement, attentionFactorTitle } from '@/lib/labels/attention-label';
import type { IconName } from '@/styles/icon-names';

const STREAK_ICONS: Readonly<Record<Streak['type'], IconName>> = {
  workout: 'dumbbell',
  'progress-tracking': 'pulse',
  'plan-adherence': 'check-circle',
};

/**
 * Worst to mildest: the position in this list is the sort rank, so the order matters. A severity
 * missing from it would rank as -1, ahead of critical.
 */
const SEVERITIES = ['critical', 'high', 'medium', 'low'];

/**
 * Sorts a copy, so the cached highlights stay as they were. The sort is stable: medium, high, high
 * gives both highs in their given order, then medium.
 */
export const worstFirst = (risks: readonly RiskIndicator[]): RiskIndicator[] =>
  risks.toSorted((a, b) => SEVERITIES.indexOf(a.severity) - SEVERITIES.indexOf(b.severity));

export function ClientHeaderBadges({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  // Undefined until there is data, and then the whole row is left out.
  const highlights = useClientHighlights(clientId).data;
  if (!highlights) return null;
  const { engagement, streaks, risks } = highlights;
  // Undefined for an empty list, in which case no risk badge is drawn.
  const [risk] = worstFirst(risks);
  return (
    // What doesn't fit beside the name wraps out of sight: the streaks first.
    <div className="flex h-7 min-w-7 flex-1 flex-wrap items-center gap-2 overflow-hidden">
      <MiniEngagementRing score={engagement.hasData ? Math.round(engagement.score) : null} />
      {engagement.isNewAccount && <Badge>{t('analytics.clientPage.engagement.newAccount')}</Badge>}
      {streaks
        .filter(({ isActive, current }) => isActive && current > 0)
        .slice(0, 2)
        .map(({ type, current }) => (
          <Badge key={type} className="@max-6xl:order-1">
            <UIcon name={STREAK_ICONS[type]} size={11} />
            {t(`analytics.clientPage.streakType.${type}`)}: {shortDays(streakDays(current))}
          </Badge>
        ))}
      {risk && <RiskBadge risk={risk} />}
    </div>
  );
}

/**
 * The lap is the circumference for radius 10: 2 × π × 10, about 62.8. A score of 45 fills 0.45 of
 * it. Null prints the placeholder both in the ring and in its tooltip, and three digits are scaled
 * down to fit.
 */
function MiniEngagementRing({ score }: { score: number | null }) {
  const { t } = useTranslation();
  return (
    <span
      title={t('clients.overview.engagementTooltip', { score: score ?? NO_VALUE })}
      className="grid place-items-center *:[grid-area:1/1]"
    >
      <Ring
        size={28}
        box={24}
        radius={10}
        width={2.5}
        lap={20 * Math.PI}
        fraction={score ? score / 100 : null}
        trackClass="text-hairline"
        tone="text-accent"
      />
      <span className={cn('font-semibold text-2xs tracking-tighter', score === 100 && 'scale-80')}>
        {score ?? NO_VALUE}
      </span>
    </span>
  );
}

export function RiskBadge({
  risk: { type, title, severity, value, threshold },
}: {
  risk: RiskIndicator;
}) {
  // The badge has room for the name alone, so the measured value and its threshold go into the
  // tooltip of the wrapping span.
  const { t } = useTranslation();
  const name = attentionFactorTitle(t, type, title);
  return (
    <span
      title={`${name} — ${attentionFactorMeasurement(t, type, value, threshold)}`}
      className="flex"
    >
      <Badge variant={severity === 'medium' ? 'warning' : 'danger'}>
        <UIcon name="alert-triangle" size={11} />
        {name}
      </Badge>
    </span>
  );
}

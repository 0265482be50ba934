/*
 * Lists the metrics of one health category under a heading with a badge for the consent verdict.
 * Each metric gets a row with its latest value, a small curve and a button that passes its key to
 * onOpen. The section loads no health data: series and verdict come from the caller, and an empty
 * series leads to a text chosen by the verdict.
 */
import { dailyAggFor } from '@shared/metrics/catalogue';
import type { HealthKeySeries } from '@shared/metrics/health-panel';
import type { SharingCategory } from '@shared/sdk/health-consent';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Sparkline, UIcon } from '@/components/ui';
import { formatDate } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { useMetricFormat } from '../../hooks/use-metric-format';
import { type ConsentVerdict, emptyStateKeyFor } from '../../lib/health-consent-state';

/**
 * Counted in days that have a value, not in calendar days.
 */
const SPARK_DAYS = 14;

interface CategorySectionProps {
  category: SharingCategory;
  series: readonly HealthKeySeries[];
  verdict: ConsentVerdict;
  onOpen: (metricKey: string) => void;
}

export function CategorySection({ category, series, verdict, onOpen }: CategorySectionProps) {
  const { t } = useTranslation();
  // The role only changes the wording of the badge, not which rows are listed.
  const isOwner = useAuthStore(({ role }) => role === 'owner');
  // "Not shared" must never appear over values that are on screen.
  const withoutGrant = isOwner ? 'visibleWithoutGrantOwner' : 'visibleWithoutGrant';
  // The badge replaces notShared with the wording chosen above; any other verdict is itself the
  // last part of the text key, so a new verdict needs a text under health.consent.
  return (
    <section aria-label={t(`health.categories.${category}`)}>
      <div className="flex h-8 items-center gap-2 border-hairline border-b">
        <h3 className="font-semibold">{t(`health.categories.${category}`)}</h3>
        <Badge variant={verdict === 'shared' ? 'success' : 'muted'}>
          {t(`health.consent.${verdict === 'notShared' ? withoutGrant : verdict}`)}
        </Badge>
      </div>
      {series.length === 0 && <SectionEmpty verdict={verdict} />}
      <ul>
        {series.map((each) => (
          <KeyRow key={each.metricKey} series={each} onOpen={onOpen} />
        ))}
      </ul>
    </section>
  );
}

/**
 * The text key is worked out from the verdict together with this section's own key for nothing
 * recorded.
 */
export function SectionEmpty({ verdict }: { verdict: ConsentVerdict }) {
  const { t } = useTranslation();
  return (
    <p className="pt-2 text-foreground-muted">
      {t(emptyStateKeyFor(verdict, 'health.section.noneRecorded'))}
    </p>
  );
}

/**
 * Expects a series with a latest value, which is read without a check. Source names serve as keys,
 * so they must be unique within a series.
 */
function KeyRow({ series, onOpen }: { series: HealthKeySeries; onOpen: (key: string) => void }) {
  const { t } = useTranslation();
  const format = useMetricFormat();
  const { metricKey, daily, latest, sources } = series;
  const label = format.name(metricKey);
  // The curve takes its days from the end of daily, so it shows the newest ones only if the list
  // runs from old to new. With 20 days of data it draws 14, while the count beside it still says
  // 20. The line under the name also states how a day's readings are combined, since a sum and a
  // mean read differently.
  return (
    <li className="flex h-13 items-center gap-3">
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-2 overflow-hidden">
          <span title={metricKey} className="truncate font-medium">
            {label}
          </span>
          {sources.map((source) => (
            <Badge key={source} variant="muted">
              <UIcon name="heart" size={12} />
              {source}
            </Badge>
          ))}
        </p>
        <p className="figures truncate text-foreground-muted">
          {format.value(metricKey, latest.value)} · {formatDate(latest.day)} ·{' '}
          {t(`health.aggregation.${dailyAggFor(metricKey)}`)}
        </p>
      </div>
      <Sparkline
        values={daily.slice(-SPARK_DAYS).map(({ value }) => value)}
        width={96}
        height={24}
        label={t('health.sparkline', { label })}
        className="shrink-0 text-foreground-muted"
      />
      <span className="figures w-16 shrink-0 text-right text-2xs text-foreground-subtle">
        {t('health.daysWithData', { count: daily.length })}
      </span>
      <Button variant="ghost" size="sm" onClick={() => onOpen(metricKey)}>
        {t('clients.metricDetail.open')}
      </Button>
    </li>
  );
}

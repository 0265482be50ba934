/*
 * Lists the goals of a client with their measured progress, under a line of totals. The widget
 * reads the goals and deals with loading, failure and emptiness before it draws one card for each
 * goal. A card shows its flags, values, deadline, a small chart and a progress bar, but a goal
 * locked by consent keeps only its title, a lock and the facts that reveal no values.
 */
import type { GoalProgressBridge, GoalProgressFlag } from '@shared/goals/progress-bridge';
import { useTranslation } from 'react-i18next';
import { CutText } from '@/components/report/report-layout';
import { Badge } from '@/components/ui/badge';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { ProgressBar } from '@/components/ui/progress-bar';
import { UIcon } from '@/components/ui/uicon';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { formatCalendarDate } from '@/lib/format/dates';
import { formatMetricValue } from '@/lib/format/units';
import { useGoalProgressBridge } from '../../hooks/use-client-analytics';
import { SeriesLine } from '../series-line';

const PREFIX = 'analytics.goalBridge';

/**
 * Look and icon for each flag type. The manual-only entry also serves as the fallback for a type
 * that is missing here, so it has to stay.
 */
const FLAG_CONFIG = {
  'on-track': { variant: 'success', icon: 'checkmark' },
  'goal-exceeded': { variant: 'success', icon: 'trophy' },
  'off-pace': { variant: 'danger', icon: 'alert-circle' },
  'no-recent-data': { variant: 'warning', icon: 'clock' },
  'no-linked-metrics': { variant: 'muted', icon: 'link' },
  'manual-only': { variant: 'info', icon: 'pencil' },
} as const;

/**
 * The order here is the order on screen. Each field names a number in the summary and each label a
 * text under the shared prefix. Entries with showsZero false appear only above zero: with
 * noRecentData 0 and manualOnly 2, only the second of them is shown.
 */
const SUMMARY = [
  { field: 'totalGoals', label: 'summaryTotalGoals', ink: 'text-foreground', showsZero: true },
  { field: 'linkedGoals', label: 'summaryLinked', ink: 'text-accent-ink', showsZero: true },
  { field: 'onTrack', label: 'summaryOnTrack', ink: 'text-success-ink', showsZero: true },
  { field: 'offPace', label: 'summaryOffPace', ink: 'text-warning-ink', showsZero: true },
  {
    field: 'noRecentData',
    label: 'summaryNoRecentData',
    ink: 'text-foreground-subtle',
    showsZero: false,
  },
  {
    field: 'manualOnly',
    label: 'summaryManualOnly',
    ink: 'text-foreground-subtle',
    showsZero: false,
  },
] as const;

export function GoalProgressBridgeWidget({
  clientId,
  companyId,
}: {
  clientId: string;
  companyId: string;
}) {
  const { t } = useTranslation();
  const { data, error, isLoading, refetch } = useGoalProgressBridge(clientId, companyId);
  // Loading, error and emptiness are told apart in this order, so the empty state appears only
  // once the read has ended without an error.
  if (isLoading) return <LoadingState />;
  if (error) return <ErrorState error={error} onRetry={refetch} />;
  if (!data?.bridges.length)
    return (
      <EmptyState
        icon="goal"
        title={t(`${PREFIX}.emptyTitle`)}
        description={t(`${PREFIX}.emptyDesc`)}
      />
    );
  return (
    <div>
      <p className="flex flex-wrap gap-x-4 text-foreground-muted">
        {SUMMARY.filter(({ field, showsZero }) => showsZero || data.summary[field] > 0).map(
          ({ field, label, ink }) => (
            <span key={field}>
              <span className={cn('figures font-semibold', ink)}>{data.summary[field]}</span>{' '}
              {t(`${PREFIX}.${label}`)}
            </span>
          ),
        )}
      </p>
      {data.summary.linkedGoals > 0 && (
        <p className="text-2xs text-foreground-subtle">
          {t('analytics.clientPage.progress.withoutServerKept')}
        </p>
      )}
      {data.bridges.map((bridge) => (
        <BridgeCard key={bridge.goalId} bridge={bridge} />
      ))}
    </div>
  );
}

function BridgeCard({ bridge }: { bridge: GoalProgressBridge }) {
  const { t } = useTranslation();
  const { title, consentLocked, progressPercent, onPace, deadline } = bridge;
  const unitSystem = useUnitSystem();
  // Current value and target go through the same unit and unit system, so that the two can be
  // compared in one sentence.
  const amount = (value: number | null) =>
    formatMetricValue(value, bridge.unit, 1, NO_VALUE, unitSystem);
  // Parts that don't apply turn out false or empty and are filtered out before joining, which
  // avoids stray separators. The current value is compared with null so that a measured 0 still
  // shows. A locked goal gets the consent text in place of its values but keeps its deadline.
  const facts = [
    consentLocked
      ? t(`${PREFIX}.locked`)
      : bridge.currentValue !== null &&
        t(`${PREFIX}.values`, {
          current: amount(bridge.currentValue),
          target: amount(bridge.targetValue),
        }),
    deadline && t(`${PREFIX}.deadline`, { day: formatCalendarDate(deadline) }),
  ];
  // The bar needs a known percentage, and 0 counts as known. Its colour has three cases: neutral
  // when the pace is null, green when on pace, amber when not. Testing for null first keeps an
  // unknown pace from looking like a bad one.
  return (
    <article className="space-y-1 border-hairline border-b py-3 last:border-b-0">
      <div className="flex items-center gap-2">
        <CutText text={title} className="font-medium" />
        {consentLocked ? (
          <UIcon name="lock" size={14} className="text-foreground-muted" />
        ) : (
          bridge.flags.map((flag) => (
            <FlagBadge key={flag.type} flag={flag} daysSinceLastEntry={bridge.daysSinceLastEntry} />
          ))
        )}
      </div>
      <div className="flex items-center justify-between gap-3">
        <p className="text-2xs text-foreground-muted">{facts.filter(Boolean).join(' · ')}</p>
        {!consentLocked && (
          <SeriesLine
            values={bridge.recentValues.map(({ value }) => value)}
            width={100}
            height={24}
            emptyText=""
          />
        )}
      </div>
      {!consentLocked && progressPercent !== null && (
        <div className="flex items-center gap-3">
          <ProgressBar
            percent={progressPercent}
            tone={onPace === null ? 'accent' : onPace ? 'success' : 'warning'}
            aria-label={title}
          />
          <span className="figures text-2xs">{formatPercent(progressPercent)}</span>
        </div>
      )}
    </article>
  );
}

function FlagBadge({
  flag,
  daysSinceLastEntry: days,
}: {
  flag: GoalProgressFlag;
  daysSinceLastEntry: number | null;
}) {
  const { t } = useTranslation();
  // The fallback covers a flag type that the table lacks at run time; its text then comes from the
  // message that the flag carries.
  const { variant, icon } = FLAG_CONFIG[flag.type] ?? FLAG_CONFIG['manual-only'];
  // Without a day count the sentence "No entry for … days" can't be filled, so a separate text is
  // used. With days 1 the count picks the singular form, "No entry for 1 day"; with null the badge
  // reads "No recent entries".
  const name = flag.type === 'no-recent-data' && days === null ? 'no-entries' : flag.type;
  return (
    <Badge variant={variant}>
      <UIcon name={icon} size={10} />
      {t(`${PREFIX}.flags.${name}`, {
        defaultValue: flag.message,
        ...(days !== null && { count: days }),
      })}
    </Badge>
  );
}

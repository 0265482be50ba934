/*
 * Builds the summary of one client: tiles with a figure and a small line, then this week's recap,
 * streaks and achievements. Engagement and volume tiles are fed straight from the analytics, while
 * body and wellness metrics are first reduced to picks, which `tileOf` turns into the same kind of
 * tile. Units, labels and the client's current day come from hooks, so a tile can change when one
 * of those lookups finishes. The recap gets just the client's id and loads its own data.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { isoMonday } from '@shared/days/civil-day';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { useTranslation } from 'react-i18next';
import { useClientDay } from '@/hooks/use-client-day';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatMetricValue, NO_VALUE } from '@/lib/format';
import { formatPastDay } from '@/lib/format/dates';
import { engagementScore } from '../../lib/figures';
import { pickTrendByCategory, pickWellnessTrends, type TrendPick } from '../../lib/trend-picks';
import { Columns, Group, Stack } from '../parts';
import { SeriesLine } from '../series-line';
import { Achievements, Streaks } from '../streaks-and-achievements';
import { ThisWeekRecap } from './this-week-recap';

/** More would melt into a blot at this size. */
const SPARK_POINTS = 14;

/**
 * The figure arrives as finished text and the line as raw numbers, so the caller has to keep the
 * two in step.
 */
interface MiniWithSparkProps {
  label: string;
  value: string;
  /**
   * Oldest first: the line keeps the end of the list, so 20 values lose their first 6.
   */
  values: readonly number[];
  /** Where the value is older than the rest of the screen. */
  day?: string | false;
}

/** Whether a rise is good depends on the client, so the line has no colour of its own. */
function MiniWithSpark({ label, value, values, day }: MiniWithSparkProps) {
  return (
    <div className="min-w-0">
      <p className="flex gap-2 text-2xs text-foreground-muted">
        <span title={label} className="truncate">
          {label}
        </span>
        {day && (
          <span className="whitespace-nowrap text-foreground-subtle">{formatPastDay(day)}</span>
        )}
      </p>
      <div className="flex items-center gap-3">
        <span className="figures whitespace-nowrap font-semibold text-base">{value}</span>
        <SeriesLine
          values={values.slice(-SPARK_POINTS)}
          width={40}
          height={18}
          emptyText=""
          className="text-accent-ink"
        />
      </div>
    </div>
  );
}

/**
 * A column is at least 160px or 22% of the row, whichever is larger. Five times 22% is more than
 * the whole row, so there are at most four columns; at 600px the 160px minimum wins and three fit.
 */
const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(max(160px,22%),1fr))] gap-4';

export function OverviewSection({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  const { entryFor } = useMetricDisplayNames();
  const unitSystem = useUnitSystem();
  // Weeks without a score are dropped from the engagement line by `score ?? []`, while a score of
  // 0 stays in it as a real point.
  const { engagement, workout, streaks, achievements } = analytics;
  // A current volume of 0 is passed on as null, so it isn't formatted as a weight of zero. The
  // line also leaves out zeros: a previous 0 and a current 1200 leave one point, which is too
  // short to draw, and the tile shows its figure alone.
  const volume = workout.volume.avgVolumePerSession;
  // A category without a pick becomes an empty array, which flatMap drops, so no blank tile is
  // left in the grid.
  const body = (['bodyWeight', 'bodyComposition'] as const).flatMap(
    (category) => pickTrendByCategory(analytics, category, metricLabel) ?? [],
  );
  const wellness = pickWellnessTrends(analytics, metricLabel);
  // Counted from the `today` that useClientDay gives for this client, not from a new Date() here,
  // so the tiles agree with that day on when the week began.
  const monday = isoMonday(useClientDay(analytics.clientId).today);
  // Shared by the body and wellness grids, so both follow the same rules for unit, rounding and
  // age.
  const tileOf = ({ metricKey: key, label, values, day }: TrendPick) => {
    // The shared catalogue goes first and the looked-up entry is the fallback. The unit stays
    // undefined for a key that neither knows, and also until the entry has loaded.
    const unit = metricUnitFor(key) ?? entryFor(key)?.unit;
    // Takes the last value of the series, so the figure is the reading at which the line ends.
    const value = formatMetricValue(values.at(-1), unit, 1, NO_VALUE, unitSystem);
    // Gives false for a reading from this week, which hides the day. With a Monday of 2026-03-09,
    // the day 2026-03-02 is shown and 2026-03-10 is not.
    return <MiniWithSpark key={key} {...{ label, value, values }} day={day < monday && day} />;
  };
  return (
    <Stack>
      <div className={GRID}>
        <MiniWithSpark
          label={t('analytics.clientPage.engagement.title')}
          value={engagementScore(analytics)}
          values={engagement.weeklyScores.flatMap(({ score }) => score ?? [])}
        />
        <MiniWithSpark
          label={t('analytics.clientPanel.overview.volumePerSession')}
          value={formatMetricValue(volume.current || null, 'kg', 0, NO_VALUE, unitSystem)}
          values={[volume.previous, volume.current].filter((each) => each > 0)}
        />
        {body.map(tileOf)}
      </div>
      {wellness.length > 0 && (
        <Group title={t('analytics.clientPanel.progress.category.wellness')}>
          <div className={GRID}>{wellness.map(tileOf)}</div>
        </Group>
      )}
      <Group title={t('analytics.clientPanel.overview.thisWeek')}>
        <ThisWeekRecap clientId={analytics.clientId} />
      </Group>
      <Columns>
        <Group title={t('analytics.clientPage.streaksTitle')}>
          <Streaks streaks={streaks} compact />
        </Group>
        <Group title={t('analytics.clientPage.recentAchievements')}>
          <Achievements achievements={achievements} compact />
        </Group>
      </Columns>
    </Stack>
  );
}

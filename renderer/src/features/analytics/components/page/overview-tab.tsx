/*
 * Gives the first view of a client: an engagement card, four headline tiles, streaks and
 * achievements, and the risks if there are any. The tab takes the analytics object apart and
 * passes each piece to the component that draws it. Scores and completion figures come from shared
 * helpers, whereas the engagement ratios are turned into percent here.
 */
import type { ClientAnalytics, EngagementMetrics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { MiniLineChart } from '@/components/charts';
import { Card, Mini } from '@/components/ui/card';
import { ProgressBar } from '@/components/ui/progress-bar';
import { enumLabel } from '@/lib/enum-label';
import { formatDayMonth, formatPercent } from '@/lib/format';
import { completionTile, engagementScore, goalCompletion } from '../../lib/figures';
import { Columns, FigureRow, Muted, Stack, Tiles } from '../parts';
import { RiskList } from '../risk-list';
import { Achievements, Streaks } from '../streaks-and-achievements';

/**
 * Each name serves both as a key into the engagement components and as the end of a translation
 * key, so a new entry needs both. The order is that of the rows.
 */
const COMPONENTS = [
  'workoutCompletion',
  'progressTracking',
  'goalAchievement',
  'planAdherence',
] as const;

function EngagementCard({ engagement }: { engagement: EngagementMetrics }) {
  const { t } = useTranslation();
  const { hasData, isNewAccount, trend, weeklyScores, components } = engagement;
  // Without data the trend is replaced by a note saying so. The mark for a new account is
  // independent of that and can stand beside either.
  const facts = [
    t(`analytics.clientPage.engagement.${hasData ? trend : 'noData'}`),
    ...(isNewAccount ? [t('analytics.clientPage.engagement.newAccount')] : []),
  ];
  // The card keeps its rows when there is no data, but drops the explanation of the basis and the
  // chart. The first ten characters of a week are its date if it is an ISO string, which is all
  // that the day and month label needs.
  return (
    <Card title={t('analytics.clientPage.engagement.title')} icon="pulse">
      <Columns>
        <Stack>
          <div className="flex items-baseline gap-3">
            <span className="figures font-semibold text-lg">{engagementScore({ engagement })}</span>
            <Muted>{facts.join(' · ')}</Muted>
          </div>
          <div>
            {COMPONENTS.map((name) => {
              const label = t(`analytics.clientPage.engagement.${name}`);
              // Null means unknown, which differs from a ratio of 0. The bar is empty in both
              // cases, but the formatter gets null for the first and 0 for the second. A ratio of
              // 0.75 becomes 75 for both the bar and the text.
              const ratio = hasData ? components[name] : null;
              return (
                <FigureRow key={name} label={label}>
                  <ProgressBar aria-label={label} percent={(ratio ?? 0) * 100} className="w-40" />
                  <span className="w-10 text-right">
                    {formatPercent(ratio === null ? null : ratio * 100)}
                  </span>
                </FigureRow>
              );
            })}
          </div>
          {hasData && <Muted>{t('analytics.clientPage.engagement.basis')}</Muted>}
        </Stack>
        {hasData && (
          <MiniLineChart
            label={t('analytics.clientPage.engagement.title')}
            height={150}
            showXLabels
            showYLabels
            points={weeklyScores.map(({ week, score }) => ({
              label: formatDayMonth(week.slice(0, 10)),
              value: score,
            }))}
          />
        )}
      </Columns>
    </Card>
  );
}

export function OverviewTab({ analytics }: { analytics: ClientAnalytics }) {
  const { t } = useTranslation();
  const { workout, goals, contract, streaks, achievements, risks } = analytics;
  // The contract tile counts the days left only for an active contract with a known number of
  // days, and 0 counts as known. Otherwise it shows the label of the contract state, or the text
  // for no contract if that label is empty. Streaks and achievements keep their cards even when
  // empty, while the risk card appears only from one risk on.
  return (
    <>
      <EngagementCard engagement={analytics.engagement} />
      <Tiles>
        <Mini {...completionTile(t, workout)} />
        <Mini
          label={t('analytics.clientPage.overview.goalCompletion')}
          value={goalCompletion(goals.summary)}
        />
        <Mini
          label={t('analytics.clientPage.overview.workoutPlans')}
          value={analytics.activePlanCount}
        />
        <Mini
          label={t('analytics.clientPage.overview.contract')}
          value={
            contract.status === 'active' && contract.daysRemaining !== undefined
              ? t('analytics.clientPage.overview.daysLeft', { count: contract.daysRemaining })
              : enumLabel(t, 'contractStatus', contract.state) || t('clients.status.noContract')
          }
        />
      </Tiles>
      <Columns>
        <Card title={t('analytics.clientPage.streaksTitle')} icon="flame">
          <Streaks streaks={streaks} />
        </Card>
        <Card
          title={t('analytics.clientPage.recentAchievements')}
          icon="trophy"
          count={achievements.length}
        >
          <Achievements achievements={achievements} />
        </Card>
      </Columns>
      {risks.length > 0 && (
        <Card
          title={t('analytics.clientPage.activeRisks')}
          icon="alert-triangle"
          count={risks.length}
        >
          <RiskList risks={risks} form="compact" />
        </Card>
      )}
    </>
  );
}

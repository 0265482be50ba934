/*
 * Shows nutrition plans and supplements side by side in two cards. Each card starts with tiles
 * that are always there and adds a chart only when there is something to draw. The values come
 * straight from the analytics object; only the monthly changes, the adherence rate and one
 * category name are adapted for display.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { BarChart, DonutChart } from '@/components/charts';
import { Card, Mini } from '@/components/ui/card';
import { formatNumber } from '@/lib/format';
import { Columns, Muted, Stack, Tiles } from '../parts';

/**
 * Takes two parts of the analytics object and not the whole, so a caller can render the tab with
 * just these.
 */
export function NutritionTab({
  nutrition,
  supplements,
}: Pick<ClientAnalytics, 'nutrition' | 'supplements'>) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.clientPage' });
  // Needs a translator without the prefix, since this key lies outside the client page. The text
  // replaces the category name "Uncategorized" in the chart; other names are shown as they are.
  const uncategorized = useTranslation().t('common.uncategorized');
  // Their sum decides whether the ring is drawn, as three zeros would leave it without a segment.
  // The number in the middle is the separate total of plans, not this sum.
  const { singleDay, weekly, custom } = nutrition.planTypes;
  // May be undefined, and then the line about adherence is left out. The check is against
  // undefined, so a rate of 0 is still reported. The rate is already in percent and is only
  // rounded: 86.4 reads as 86.
  const { rate } = nutrition.adherence;
  return (
    <Columns>
      <Card title={t('nutrition.title')} icon="carrot">
        <Stack>
          <Tiles>
            <Mini label={t('overview.activePlans')} value={nutrition.activePlans} />
            <Mini label={t('totalPlans')} value={nutrition.totalPlans} />
            <Mini label={t('nutrition.daysWithPlan')} value={nutrition.daysWithActivePlan} />
            <Mini
              label={t('nutrition.changesPerMonth')}
              value={formatNumber(nutrition.planChangeFrequency, 1)}
            />
          </Tiles>
          {singleDay + weekly + custom > 0 && (
            <DonutChart
              className="justify-center"
              size={100}
              thickness={20}
              centerLabel={nutrition.totalPlans}
              centerSub={t('nutrition.plansSub')}
              segments={[
                {
                  label: t('nutrition.planSingleDay'),
                  value: singleDay,
                  color: 'var(--color-info-ink)',
                },
                {
                  label: t('nutrition.planWeekly'),
                  value: weekly,
                  color: 'var(--color-success-ink)',
                },
                {
                  label: t('nutrition.planCustom'),
                  value: custom,
                  color: 'var(--color-warning-ink)',
                },
              ]}
            />
          )}
          {rate !== undefined && (
            <Muted>{t('nutrition.reportedAdherence', { rate: Math.round(rate) })}</Muted>
          )}
        </Stack>
      </Card>
      <Card title={t('nutrition.supplements')} icon="bottle">
        <Stack>
          <Tiles>
            <Mini label={t('nutrition.active')} value={supplements.activeSupplements} />
            <Mini label={t('totalPlans')} value={supplements.totalPlans} />
          </Tiles>
          {supplements.supplementsByCategory.length > 0 && (
            <BarChart
              direction="horizontal"
              barSize={14}
              color="var(--color-purple-ink)"
              items={supplements.supplementsByCategory.map(({ category, count }) => ({
                label: category === 'Uncategorized' ? uncategorized : category,
                value: count,
              }))}
            />
          )}
        </Stack>
      </Card>
    </Columns>
  );
}

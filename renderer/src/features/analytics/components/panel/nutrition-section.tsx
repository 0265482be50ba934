/*
 * Lays out the nutrition and supplement figures of one client as two captioned rows of tiles. All
 * data comes in through the props; nothing is fetched or kept here. Counts go to their tiles
 * unchanged, while both adherence figures first pass through `rateOf`, which settles how a missing
 * rate looks.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Mini } from '@/components/ui/card';
import { NO_VALUE } from '@/lib/format';
import { Group, Stack, Tiles } from '../parts';

/**
 * Compares with undefined instead of testing for truthiness, so a rate of 0 reads "0%" and only an
 * absent one becomes NO_VALUE. Nothing is rounded: 66.5 gives "66.5%".
 */
const rateOf = ({ rate }: { rate?: number }) => (rate === undefined ? NO_VALUE : `${rate}%`);

export function NutritionSection({
  nutrition,
  supplements,
}: Pick<ClientAnalytics, 'nutrition' | 'supplements'>) {
  // Keys below are relative to this prefix: 'shared.adherence' is looked up as
  // 'analytics.clientPanel.shared.adherence'.
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.clientPanel' });
  return (
    <Stack>
      <Group title={t('nutrition.nutrition')}>
        <Tiles>
          <Mini label={t('nutrition.activePlans')} value={nutrition.activePlans} />
          <Mini label={t('shared.totalPlans')} value={nutrition.totalPlans} />
          <Mini label={t('nutrition.daysWithPlan')} value={nutrition.daysWithActivePlan} />
          <Mini label={t('nutrition.daysLogged')} value={rateOf(nutrition.adherence)} />
        </Tiles>
      </Group>
      <Group title={t('nutrition.supplements')}>
        <Tiles>
          <Mini label={t('nutrition.active')} value={supplements.activeSupplements} />
          <Mini label={t('shared.totalPlans')} value={supplements.totalPlans} />
          <Mini
            label={t('nutrition.categories')}
            value={supplements.supplementsByCategory.length}
          />
          <Mini label={t('shared.adherence')} value={rateOf(supplements.adherence)} />
        </Tiles>
      </Group>
    </Stack>
  );
}

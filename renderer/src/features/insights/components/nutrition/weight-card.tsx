/*
 * Shows body weight as a smoothed line, four key figures and a table of readings, in the unit that
 * `usePackWeights` supplies. Consent is checked first, then whether there is a weight at all, and
 * the figures are laid out after both checks.
 */
import type { InsightsNutritionPayload } from '@shared/insights/nutrition';
import { EM_DASH, Sparkline } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { formatDate } from '@/lib/format';
import { keyedBy } from '@/lib/keyed-by';
import { usePackWeights } from '../../hooks/use-pack-weights';
import { useTranslate } from '../../hooks/use-translate';
import { n1, signed } from '../../lib/pack-format';
import { Caption, Card, ConsentNotice, Figures, Stat } from '../insights-chrome';

export function WeightCard({ pack: { body_consent, weight } }: { pack: InsightsNutritionPayload }) {
  const t = useTranslate();
  // `shown` converts a weight and `change` a difference between weights; the title takes `unit`
  // from the same hook, so heading and figures agree.
  const { unit, weight: shown, change } = usePackWeights();
  const title = t('nutrition.weightTitle', { unit });
  // Comes before the check for a missing weight, since otherwise withheld data would be reported
  // as never recorded.
  if (body_consent === 'not_granted') {
    return (
      <Card title={title}>
        <ConsentNotice title={t('consent.bodyTitle')} description={t('consent.bodyDesc')} />
      </Card>
    );
  }
  if (!weight)
    return (
      <Card title={title}>
        <Caption>{t('nutrition.noWeight')}</Caption>
      </Card>
    );

  const { points, smoothed, goal } = weight;
  // A null `on_pace` also lands on the “not at pace” text here, so the observed figure below tests
  // for null and shows a dash instead.
  const pace = t(goal.on_pace ? 'nutrition.onPace' : 'nutrition.offPace');
  // Changes get two decimals and weights one, because weekly changes are small: 0.1 kg is 0.22 lb.
  return (
    <Card title={title} hint={goal.basis === 'none' && t('nutrition.noGoalBasis')}>
      <div>
        <Caption>{t('nutrition.smoothed')}</Caption>
        <Sparkline
          values={smoothed.map(({ value }) => value)}
          width={120}
          height={22}
          label={t('nutrition.smoothedLabel', { count: smoothed.length })}
        />
      </div>
      <Figures>
        <Stat
          label={t('nutrition.trendPerWeek')}
          value={signed(change(weight.trend_per_week), 2)}
          basis={t('nutrition.readings', { count: points.length })}
        />
        <Stat
          label={t('nutrition.target')}
          value={n1(shown(goal.target_value))}
          basis={goal.deadline && formatDate(goal.deadline)}
        />
        <Stat
          label={t('nutrition.requiredPerWeek')}
          value={signed(change(goal.required_per_week), 2)}
        />
        <Stat
          label={t('nutrition.observedPerWeek')}
          value={signed(change(goal.observed_per_week), 2)}
          basis={goal.on_pace === null ? EM_DASH : pace}
        />
      </Figures>
      <FigureTable
        rows={keyedBy(points, ({ day }) => day)}
        rowKey={(point) => point.key}
        empty={t('nutrition.noWeight')}
        maxHeightClass="max-h-[14rem]"
        columns={({ date, figure }) => [
          date('day', t('col.day'), (point) => formatDate(point.day)),
          figure('value', t('nutrition.weightValue', { unit }), (point) => n1(shown(point.value))),
        ]}
      />
    </Card>
  );
}

/*
 * Shows the sleep debt as a row with its amount, the basis it was worked out from and a small bar
 * per night. `SleepDebtRow` chooses the texts and passes the series on to `DebtBar`, which scales
 * the bars to the largest deficit in that series. Bar heights therefore compare nights with one
 * another and don't stand for fixed amounts.
 */
import { type InsightsSleepDebt, SLEEP_REFERENCE_GOAL } from '@shared/insights/recovery';
import { useTranslation } from 'react-i18next';
import { formatSleepMinutes } from '../../lib/sleep-rows';
import { SleepRow } from './sleep-row';

/**
 * Units of the `viewBox`, not pixels. The drawing is stretched to the width of its container.
 */
const WIDTH = 100;
const HEIGHT = 20;
/**
 * Keeps a night without a deficit, and one without a reading, visible as a low mark.
 */
const MIN_HEIGHT = 2;

export function SleepDebtRow({ debt }: { debt: InsightsSleepDebt }) {
  const { t } = useTranslation();
  if (!debt.present) return null;
  const { minutes, nights } = debt;
  const title = t('clients.insightsPack.schlaf.debtTitle');
  const reference =
    debt.reference_kind === SLEEP_REFERENCE_GOAL ? 'refGoalDative' : 'refMedianDative';
  return (
    <SleepRow
      label={title}
      value={
        minutes > 0
          ? t('clients.insightsPack.schlaf.debtValue', {
              amount: formatSleepMinutes(minutes),
              nights,
            })
          : t('clients.insightsPack.schlaf.debtNone')
      }
      basis={t('clients.insightsPack.schlaf.debtBasis', {
        reference: t(`clients.insightsPack.schlaf.${reference}`),
        measured: debt.nights_with_value,
        nights,
      })}
    >
      <DebtBar series={debt.series ?? []} label={title} />
    </SleepRow>
  );
}

/** A night without a reading is a faint, narrow mark, unlike a night without a deficit. */
function DebtBar(props: { series: NonNullable<InsightsSleepDebt['series']>; label: string }) {
  const { series, label } = props;
  // Each night gets an equal share of the width; the lower bound of 1 avoids dividing by zero for
  // an empty series. Ten nights give slots of 10 with columns of 6.2, and 50 nights give slots of
  // 2, where 1.24 is raised to 1.5.
  const slot = WIDTH / Math.max(1, series.length);
  const column = Math.max(1.5, slot * 0.62);
  // The leading 0 matters for an empty series, for which `Math.max` would return minus infinity.
  // Gaps count as 0 and so can't set the scale.
  const peak = Math.max(0, ...series.map(({ deficit }) => deficit ?? 0));
  return (
    <svg
      role="img"
      aria-label={label}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      className="h-5 w-full"
    >
      {series.map(({ day, deficit }, index) => {
        const isGap = deficit === null;
        const width = isGap ? column / 2 : column;
        // With a peak of 120 minutes a deficit of 30 is 5 high, while one of 6 would be 1 and is
        // raised to 2. If no night has a deficit the division is skipped and all marks get the
        // minimum.
        const height = Math.max(MIN_HEIGHT, peak > 0 ? ((deficit ?? 0) / peak) * HEIGHT : 0);
        return (
          <rect
            key={day}
            data-mark={isGap ? 'debt-gap' : 'debt-night'}
            x={(index + 0.5) * slot - width / 2}
            y={HEIGHT - height}
            width={width}
            height={height}
            className={isGap ? 'fill-foreground-muted opacity-35' : 'fill-foreground'}
          />
        );
      })}
    </svg>
  );
}

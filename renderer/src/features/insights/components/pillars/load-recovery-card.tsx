/*
 * Sets training load against recovery in one card, first as a series over the days and then as a
 * scatter of the two. The series is drawn whenever there are days at all. The scatter needs enough
 * days that have a recovery score, and otherwise a single caption explains its absence.
 */
import {
  type LoadRecoveryDay,
  LoadRecoveryScatter,
  LoadRecoverySeries,
  medianOf,
} from '@/components/charts';
import { useTranslate } from '../../hooks/use-translate';
import {
  LOAD_RECOVERY_DAYS,
  LOAD_RECOVERY_MIN_DAYS,
  LOAD_RECOVERY_RECENT,
} from '../../lib/belastung';
import { n0 } from '../../lib/pack-format';
import { Caption, Card } from '../insights-chrome';

interface LoadRecoveryCardProps {
  days: readonly LoadRecoveryDay[];
  /** The recovery half is not shared; the load half still draws. */
  withheld: boolean;
}

export function LoadRecoveryCard({ days, withheld }: LoadRecoveryCardProps) {
  const t = useTranslate();
  if (days.length === 0) return null;
  const hint = t('belastung.loadRecovery.seriesTitle', { days: LOAD_RECOVERY_DAYS });
  return (
    <Card title={t('belastung.loadRecovery.title')} hint={hint}>
      <LoadRecoverySeries
        days={days}
        loadLabel={t('belastung.loadRecovery.axisLoad')}
        scoreLabel={t('belastung.loadRecovery.axisRecovery')}
        ariaLabel={hint}
        className="max-w-[320px]"
      />
      <Scatter days={days} withheld={withheld} />
    </Card>
  );
}

function Scatter({ days, withheld }: LoadRecoveryCardProps) {
  const t = useTranslate();
  // Only days with a score can be placed in the scatter. Returning an empty array drops a day and
  // also narrows score to a number for the median below.
  const plotted = days.flatMap(({ au, score }) => (score === null ? [] : { au, score }));
  const missing = LOAD_RECOVERY_MIN_DAYS - plotted.length;
  // The order of these exits matters. Withheld comes first, so that missing consent isn't reported
  // as missing data, and zero scored days get their own text before the countdown. With a minimum
  // of 10 and 7 scored days, the countdown says 3.
  if (withheld) return <Caption>{t('belastung.loadRecovery.withheld')}</Caption>;
  if (plotted.length === 0) return <Caption>{t('belastung.loadRecovery.noRecovery')}</Caption>;
  if (missing > 0)
    return <Caption>{t('belastung.loadRecovery.needsDays', { count: missing })}</Caption>;

  const title = t('belastung.loadRecovery.scatterTitle');
  // Both medians use the same scored days, so a day without a score doesn't move the load median
  // either. Loads of 200, 400 and 900 with scores give 400, even if a fourth day with a load of 50
  // has none.
  const medians = {
    load: n0(medianOf(plotted.map(({ au }) => au))),
    recovery: n0(medianOf(plotted.map(({ score }) => score))),
  };
  return (
    <div>
      <Caption>{title}</Caption>
      <LoadRecoveryScatter
        days={days}
        recentDays={LOAD_RECOVERY_RECENT}
        xLabel={t('belastung.loadRecovery.axisLoad')}
        yLabel={t('belastung.loadRecovery.axisRecovery')}
        ariaLabel={title}
        className="max-w-[320px]"
      />
      <Caption>{t('belastung.loadRecovery.median', medians)}</Caption>
      <Caption>
        <span
          aria-hidden
          className="mr-1.5 inline-block size-1.5 rounded-full bg-accent align-middle"
        />
        {t('belastung.loadRecovery.recent', { count: LOAD_RECOVERY_RECENT })}
      </Caption>
    </div>
  );
}

/*
 * Sets the RPE gap on days after short nights against the gap after the other nights. Missing
 * consent and missing sleep data each end in a card of their own. Otherwise the card shows the
 * median sleep and the threshold for a short night, then a table with a row for each group and one
 * for the difference.
 */
import type { InsightsCrossDomainPayload } from '@shared/insights/cross-domain';
import { FigureTable } from '@/components/ui/figure-table';
import { useTranslate } from '../../hooks/use-translate';
import { mins, n0, n2 } from '../../lib/pack-format';
import { codeName } from '../../lib/translate';
import { Drift } from '../drift';
import { Caption, Card, ConsentNotice, Figures, Stat } from '../insights-chrome';

/** Training after short nights against training after the others. */
export function SleepCard({ pack }: { pack: InsightsCrossDomainPayload }) {
  const t = useTranslate();
  const title = t('cross.sleepTitle');
  const sleep = pack.sleep_performance;
  // Consent is checked before the data, so a client who doesn't share sleep isn't reported as
  // having recorded none.
  if (pack.sleep_consent === 'not_granted') {
    return (
      <Card title={title}>
        <ConsentNotice title={t('consent.sleepTitle')} description={t('consent.sleepDesc')} />
      </Card>
    );
  }
  if (!sleep)
    return (
      <Card title={title}>
        <Caption>{t('cross.noSleep')}</Caption>
      </Card>
    );

  // `gap` is ready to show in each row: formatted text for the two groups, and a `Drift` for the
  // difference because that carries a sign and a tone. All three use two decimals, so the rows can
  // be compared. The difference has no night counts, so `nights` and `paired` are undefined there.
  const arms = [
    {
      id: 'short',
      name: t('cross.shortArm'),
      nights: sleep.short_nights,
      paired: sleep.short_days_with_training,
      gap: n2(sleep.avg_rpe_gap_after_short),
    },
    {
      id: 'normal',
      name: t('cross.normalArm'),
      nights: sleep.normal_nights,
      paired: sleep.normal_days_with_training,
      gap: n2(sleep.avg_rpe_gap_after_normal),
    },
    {
      id: 'delta',
      name: t('cross.armDelta'),
      gap: <Drift value={sleep.rpe_gap_delta} decimals={2} />,
    },
  ];
  // When `sufficient` is false, the card adds a notice but still shows the table, so the figures
  // stay visible with their caveat.
  return (
    <Card title={title} hint={codeName(t, 'cross.metric', sleep.metric_key)}>
      <Figures>
        <Stat label={t('cross.medianSleep')} value={mins(sleep.median_sleep_min)} />
        <Stat
          label={t('cross.shortThreshold')}
          value={mins(sleep.short_threshold_min)}
          basis={t('cross.nightsSplit', { short: sleep.short_nights, normal: sleep.normal_nights })}
        />
      </Figures>
      {!sleep.sufficient && <p className="text-2xs text-warning-ink">{t('cross.thinArms')}</p>}
      <FigureTable
        rows={arms}
        rowKey={(arm) => arm.id}
        empty={null}
        columns={({ text, figure }) => [
          text('arm', t('cross.arm'), (arm) => arm.name),
          figure('nights', t('cross.nights'), (arm) => n0(arm.nights)),
          figure('paired', t('cross.paired'), (arm) => n0(arm.paired)),
          figure('gap', t('cross.rpeGap'), (arm) => arm.gap),
        ]}
      />
      <Caption>{sleep.pairing_note}</Caption>
    </Card>
  );
}

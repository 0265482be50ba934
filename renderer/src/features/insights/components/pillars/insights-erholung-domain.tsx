/*
 * Draws the recovery tab from one payload: a card with the score, today's contributors and a trend
 * chart, followed by the sleep rows. A withheld pack swaps the whole score part for a consent
 * notice, while the sleep block is tested on its own. Score passes each of today's contributors to
 * ContributorRow, which shows either a countdown or a full share row. A pack without today still
 * renders, with zero nights and an empty list.
 */
import {
  ERHOLUNG_REFERENCE_GOAL,
  ERHOLUNG_STATE_ABOVE,
  ERHOLUNG_STATE_BELOW,
  ERHOLUNG_STATE_CALIBRATING,
  type ErholungContributor,
  type InsightsErholungPayload,
} from '@shared/insights/recovery';
import { METRIC_BAND_RULE } from '@shared/metrics/band';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { BandDotChart } from '@/components/charts';
import { SleepPerformanceRows } from '@/features/metrics/components/sleep-rows/sleep-performance-rows';
import { metricDisplayName } from '@/lib/labels/metric-label';
import { useTranslate } from '../../hooks/use-translate';
import { n1, signed } from '../../lib/pack-format';
import { buildErholungTrend } from '../../lib/pillar-series';
import { consentTexts } from '../../lib/translate';
import { Caption, Card, CardGrid, ConsentNotice } from '../insights-chrome';
import { ErholungTile } from './erholung-tile';
import { PillarChart } from './pillar-chart';
import { ShareRow } from './share-row';

type Props = { pack: InsightsErholungPayload };

/** The sleep rows need only the sleep grant, so they also appear beside a withheld score. */
export function InsightsErholungDomain({ pack }: Props) {
  const t = useTranslate();
  return (
    <Card title={t('tab.erholung')} hint={t('erholung.hint', { count: pack.days })}>
      <CardGrid narrow>
        {pack.withheld ? (
          <ConsentNotice
            title={t('erholung.withheldTitle')}
            description={consentTexts(t, pack.missing_consent).description}
          />
        ) : (
          <Score pack={pack} />
        )}
      </CardGrid>
      {pack.sleep && (
        <div className="mt-3 empty:hidden">
          <SleepPerformanceRows block={pack.sleep} />
        </div>
      )}
    </Card>
  );
}

function Score({ pack }: Props) {
  const t = useTranslate();
  // The memo is tied to the series array, so other changes in the pack don't rebuild the trend.
  // The chart below needs more than a trend: if the head has no current value, the whole chart
  // block is left out.
  const trend = useMemo(() => buildErholungTrend(pack.series), [pack.series]);
  return (
    <>
      <div className="flex flex-col gap-3">
        <ErholungTile pack={pack} />
        <Caption>
          {t('erholung.nights', { nights: pack.today?.nights ?? 0, min: pack.min_nights })}
        </Caption>
        <ul className="flex flex-col gap-3">
          {pack.today?.contributors.map((contributor) => (
            <ContributorRow key={contributor.key} contributor={contributor} />
          ))}
        </ul>
      </div>
      {trend && trend.head.currentValue !== null && (
        <div className="@min-[600px]:col-span-2">
          <PillarChart
            chart={BandDotChart}
            series={trend}
            label={t('erholung.trend')}
            height={300}
          />
        </div>
      )}
    </>
  );
}

function ContributorRow({ contributor }: { contributor: ErholungContributor }) {
  const t = useTranslate();
  const { key, value, reference, state } = contributor;
  // This calls a hook, so it has to stay above the calibrating return; otherwise the number of
  // hooks would change when a row leaves calibration.
  const name = metricDisplayName(key, useTranslation().i18n.language);
  if (state === ERHOLUNG_STATE_CALIBRATING) {
    // The countdown stops at one. With a minimum of 14 values, 10 used gives 4 more nights, while
    // 14 used would give 0 and is shown as 1, because the row is still calibrating.
    const count = Math.max(1, METRIC_BAND_RULE.minValues - contributor.values_used);
    return (
      <li className="flex items-baseline justify-between gap-3">
        {name}
        <Caption>{t('erholung.calibrating', { count })}</Caption>
      </li>
    );
  }
  // Anything that isn't a goal is labelled as a median.
  const against = contributor.reference_kind === ERHOLUNG_REFERENCE_GOAL ? 'refGoal' : 'refMedian';
  // The result completes a translation key, so a state other than above or below has to fall back
  // to inside, which has a text.
  const place = state === ERHOLUNG_STATE_ABOVE || state === ERHOLUNG_STATE_BELOW ? state : 'inside';
  return (
    <ShareRow
      name={name}
      value={n1(value)}
      delta={signed(value - reference)}
      fraction={contributor.weight}
      barLabel={t('erholung.weightAria', { name })}
      reference={t(`erholung.${against}`, { value: n1(reference) })}
      note={t(`erholung.state.${place}`)}
    />
  );
}

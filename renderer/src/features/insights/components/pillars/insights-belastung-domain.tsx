/*
 * Shows a client's training load from one of two sources. If the recovery payload carries wearable
 * data, its panel or a consent notice takes up the whole view. Otherwise a grid is built from the
 * logged sessions: the split of the load, the daily and weekly charts, and a comparison with
 * recovery once that payload is there. The daily and weekly parts return null when they have
 * nothing to draw, so the grid can have fewer cards.
 */
import type { InsightsBelastungPayload } from '@shared/analytics/belastung';
import type { InsightsErholungPayload } from '@shared/insights/recovery';
import type { SharingCategory } from '@shared/sdk/health-consent';
import { BandDotChart, DayBarChart } from '@/components/charts';
import { FigureTable } from '@/components/ui/figure-table';
import { WearableLoadPanel } from '@/features/metrics/components/wearable/wearable-load-panel';
import { wearableObject } from '@/features/metrics/lib/wearable-pillar';
import { formatDayMonth } from '@/lib/format';
import { useTranslate } from '../../hooks/use-translate';
import { formatLoad, joinLoadRecovery, loadPlacement } from '../../lib/belastung';
import { n0, signed } from '../../lib/pack-format';
import { buildAcuteSeries, buildWeekSeries } from '../../lib/pillar-series';
import { consentTexts } from '../../lib/translate';
import { Caption, Card, CardGrid, ConsentNotice } from '../insights-chrome';
import { LoadRecoveryCard } from './load-recovery-card';
import { LoadStatusStrip } from './load-status-strip';
import { PillarChart } from './pillar-chart';
import { ShareRow } from './share-row';
import { StrainTile } from './strain-tile';

type Load = { pack: InsightsBelastungPayload };

/** The watch's daily strain where there is one, else the load of the logged sessions. */
export function InsightsBelastungDomain({
  pack,
  erholung,
  withheld = [],
}: Load & {
  erholung?: InsightsErholungPayload | undefined;
  /** What recordings need and the client doesn't share. */
  withheld?: readonly SharingCategory[];
}) {
  const t = useTranslate();
  // The withheld case must come before the panel, since a withheld block is also truthy and would
  // otherwise be handed to the panel. The notice replaces the session cards too.
  const wearable = wearableObject(erholung?.wearable);
  if (wearable?.withheld)
    return <ConsentNotice {...consentTexts(t, erholung?.missing_consent ?? [])} />;
  if (wearable) return <WearableLoadPanel block={wearable} />;

  // The placement becomes part of a translation key, so each value needs a text under
  // `belastung.placement`. An empty placement leaves the sentence out.
  const placement = loadPlacement(pack);
  return (
    <CardGrid narrow>
      <Card title={t('belastung.fallbackTitle')}>
        <StrainTile label={t('belastung.dailyStrain')} erholung={erholung} />
        {placement && <p>{t(`belastung.placement.${placement}`)}</p>}
        <Decomposition pack={pack} withheld={withheld} />
      </Card>
      <DailyLoad pack={pack} />
      <WeeklyLoad pack={pack} />
      {erholung && (
        <LoadRecoveryCard days={joinLoadRecovery(pack, erholung)} withheld={erholung.withheld} />
      )}
    </CardGrid>
  );
}

function Decomposition({ pack, withheld }: Load & { withheld: readonly SharingCategory[] }) {
  const t = useTranslate();
  // Tonnage is left out of the list, so a pack with tonnage alone counts as empty. `flatMap` is
  // used because it also narrows the type of `key`, which lets `belastung.row.${key}` be checked
  // against the rows that have a text.
  const rows = pack.rows.flatMap(({ key, ...row }) => (key === 'tonnage' ? [] : { key, ...row }));
  if (rows.length === 0) {
    // Categories that aren't shared are named before "nothing logged", because the list may be
    // empty for that reason alone.
    const reason =
      withheld.length > 0 ? consentTexts(t, withheld).description : t('belastung.nothingLogged');
    return <Caption>{reason}</Caption>;
  }
  return (
    <ul className="flex flex-col gap-3">
      {rows.map(({ key, value, reference, unit, fraction }) => {
        // The change is taken from the unrounded values and shown without decimals: 420 against a
        // reference of 380 gives a rise of 40. Only null means that there is no reference, so a
        // reference of 0 still counts and gives a change.
        const name = t(`belastung.row.${key}`);
        return (
          <ShareRow
            key={key}
            name={name}
            value={formatLoad(value, unit, t)}
            delta={signed(reference === null ? null : value - reference, 0)}
            fraction={fraction}
            barLabel={t('belastung.trackAria', { name })}
            reference={
              reference === null
                ? t('belastung.noReference')
                : t('belastung.refChronic', { value: formatLoad(reference, unit, t) })
            }
          />
        );
      })}
    </ul>
  );
}

function DailyLoad({ pack }: Load) {
  const t = useTranslate();
  const acute = buildAcuteSeries(pack);
  // Chart and day strip depend on different data. Without an acute series only the chart is left
  // out, and nothing at all is drawn only if there are no days either.
  if (!acute && pack.days.length === 0) return null;
  // The usual range is added to the caption only when there is a lower bound. With 410 today and
  // bounds of 300 and 450 it reads "Today 410 AU · usual range 300–450".
  const { acuteAu, bandLower, bandUpper } = pack;
  return (
    <div className="flex flex-col gap-6">
      {acute && (
        <Card title={t('belastung.acute.title')} hint={t('belastung.acute.hint')}>
          <PillarChart
            chart={BandDotChart}
            series={acute}
            label={t('belastung.acute.title')}
            ticks={4}
          />
          <Caption>
            {t('belastung.acute.today', { value: n0(acuteAu) })}
            {bandLower !== null &&
              ` · ${t('belastung.acute.range', { lower: n0(bandLower), upper: n0(bandUpper) })}`}
          </Caption>
        </Card>
      )}
      <Card title={t('belastung.strip.title')} hint={t('days', { count: pack.days.length })}>
        <LoadStatusStrip pack={pack} ariaLabel={t('belastung.strip.title')} />
      </Card>
    </div>
  );
}

function WeeklyLoad({ pack }: Load) {
  const t = useTranslate();
  const series = buildWeekSeries(pack);
  // Without a series the table goes as well, even if the pack has weeks.
  if (!series) return null;
  const title = t('belastung.weeks.title');
  // The table lists the weeks in the reverse of the pack's order. `toReversed` returns a copy,
  // whereas `reverse` would reorder the payload that the query shares with other readers.
  return (
    <Card title={title} hint={t('belastung.unit.au')}>
      <PillarChart chart={DayBarChart} series={series} label={title} height={130} ticks={4} />
      <FigureTable
        rows={pack.weeks.toReversed()}
        rowKey={(week) => week.weekStart}
        empty={null}
        maxHeightClass="max-h-[16rem]"
        columns={({ date, figure }) => [
          date('week', t('col.week'), (week) => formatDayMonth(week.weekStart)),
          figure('strength', t('belastung.row.kraft_au'), (week) => n0(week.strengthAu)),
          figure('cardio', t('belastung.row.cardio_au'), (week) => n0(week.cardioAu)),
          figure('total', t('belastung.weeks.total'), (week) => (
            <b className="font-medium">{n0(week.totalAu)}</b>
          )),
        ]}
      />
    </Card>
  );
}

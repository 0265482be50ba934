/*
 * Renders the supplement figures of a pack as two cards. The totals feed a percentage gauge, the
 * time-of-day rows feed both a bar list and a table, and the item rows feed a table of their own.
 * Apart from the taken share, which is worked out here, the numbers arrive ready-made in the pack
 * and are just worded and formatted. No state is kept and nothing is loaded.
 */
import { percentOf } from '@shared/core/numbers';
import type { DoseTimeBucket, InsightsAdherencePayload } from '@shared/insights/dose-timing';
import { PercentGauge } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { useTranslate } from '../hooks/use-translate';
import { n0, percent } from '../lib/pack-format';
import { codeName } from '../lib/translate';
import { BarList, Card, CardGrid, Figures } from './insights-chrome';

/** How the scheduled supplement doses were taken: in all, by time of day and by item. */
export function InsightsAdherenceDomain({ pack }: { pack: InsightsAdherencePayload }) {
  const t = useTranslate();
  // Taken against scheduled gives the gauge its share, so 7 of 9 doses read as 78%. `buckets` is
  // mapped directly below and must be an array by now; when it is empty, the bar list renders
  // nothing.
  const { total_taken: taken, total_scheduled: scheduled, buckets, items } = pack.supplements;
  // Shared by the bars and the first table column, so that a bucket carries the same name in both.
  const nameOf = ({ bucket }: DoseTimeBucket) => codeName(t, 'adherence.bucket', bucket);
  // The gauge detail passes the scheduled doses as `count`, so they decide between singular and
  // plural. An item with an empty or missing name is listed under its `plan_item_id`.
  return (
    <CardGrid>
      <Card title={t('adherence.title')} hint={t('adherence.hint')}>
        <Figures>
          <PercentGauge
            pct={percentOf(taken, scheduled)}
            label={t('adherence.takenGauge')}
            detail={t('adherence.gaugeDetail', { taken, count: scheduled })}
            emptyDetail={t('adherence.noSchedule')}
          />
          <BarList
            caption={t('adherence.missRate')}
            bars={buckets.map((row) => ({
              id: row.bucket,
              label: nameOf(row),
              value: row.miss_rate_pct,
            }))}
          />
        </Figures>
        <FigureTable
          rows={buckets}
          rowKey={(row) => row.bucket}
          empty={t('adherence.noSchedule')}
          columns={({ text, figure }) => [
            text('bucket', t('col.bucket'), nameOf),
            figure('scheduled', t('adherence.scheduled'), (row) => n0(row.scheduled)),
            figure('taken', t('adherence.taken'), (row) => n0(row.taken)),
            figure('missed', t('adherence.missed'), (row) => n0(row.missed)),
            figure('rate', t('adherence.missRate'), (row) => percent(row.miss_rate_pct)),
          ]}
        />
      </Card>
      <Card title={t('adherence.itemsTitle')}>
        <FigureTable
          rows={items}
          rowKey={(row) => row.plan_item_id}
          empty={t('adherence.noSchedule')}
          maxHeightClass="max-h-[18rem]"
          columns={({ text, figure }) => [
            text('name', t('adherence.supplement'), (row) => row.name || row.plan_item_id),
            figure('scheduled', t('adherence.scheduled'), (row) => n0(row.scheduled)),
            figure('taken', t('adherence.taken'), (row) => n0(row.taken)),
            figure('rate', t('adherence.missRate'), (row) => percent(row.miss_rate_pct)),
          ]}
        />
      </Card>
    </CardGrid>
  );
}

/*
 * Lays out the three cards for patterns across domains. The sleep card takes the whole pack
 * because it needs the consent state as well as the sleep figures, while the other two get only
 * their own part.
 */
import type { InsightsCrossDomainPayload, ResponseTimes } from '@shared/insights/cross-domain';
import { FigureTable } from '@/components/ui/figure-table';
import { useTranslate } from '../../hooks/use-translate';
import { mins, n0 } from '../../lib/pack-format';
import { Drift } from '../drift';
import { Card, CardGrid } from '../insights-chrome';
import { DayAnalysisCard } from './day-analysis-card';
import { SleepCard } from './sleep-card';

export function InsightsCrossDomainDomain({ pack }: { pack: InsightsCrossDomainPayload }) {
  return (
    <CardGrid>
      <SleepCard pack={pack} />
      <ResponseCard times={pack.response_times} />
      <DayAnalysisCard analysis={pack.day_analysis} />
    </CardGrid>
  );
}

/** The median comes first: one reply after a night's sleep pulls the mean far off. */
function ResponseCard({ times }: { times: ResponseTimes }) {
  // The rows are just the two side names, and each cell builds its field name from them: 'staff'
  // reads `staff_median_min`, 'client' reads `client_median_min`. The explicit type argument keeps
  // the names as literals, without which these built keys would not type-check.
  const t = useTranslate();
  return (
    <Card title={t('cross.responseTitle')} hint={t('cross.responseHint')}>
      <FigureTable<'staff' | 'client'>
        rows={['staff', 'client']}
        rowKey={(side) => side}
        empty={null}
        columns={({ text, figure }) => [
          text('side', t('cross.side'), (side) => t(`cross.${side}Side`)),
          figure('samples', t('col.samples'), (side) => n0(times[`${side}_samples`])),
          figure('median', t('cross.median'), (side) => mins(times[`${side}_median_min`])),
          figure('mean', t('cross.mean'), (side) => mins(times[`${side}_avg_min`])),
          figure('trend', t('cross.perDay'), (side) => (
            <Drift value={times[`${side}_trend_min_per_day`]} decimals={2} />
          )),
        ]}
      />
    </Card>
  );
}

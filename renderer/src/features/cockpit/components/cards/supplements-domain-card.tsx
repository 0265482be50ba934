/*
 * Shows how many of the scheduled supplement doses a client took, as a gauge with a trend line and
 * as a table by period. All data comes in through props: the adherence card feeds the gauge and
 * the sufficiency check, the period groups feed the rows. Period titles gain a year once there are
 * enough groups for week numbers to repeat.
 */
import type { AdherenceComparisonCard } from '@shared/activity/comparison-rail';
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { addDays, isoMonday } from '@shared/days/civil-day';
import { joinFacts } from '@shared/text/join-facts';
import { useTranslation } from 'react-i18next';
import { dataSufficiency } from '../../lib/domain-summary';
import { groupTitle } from '../../lib/feed-groups';
import { AdherenceGauge, AdherenceSparkline, Note, Rate } from '../figures';
import { DomainCard, type DomainFrameProps, DomainTable, GaugeBand } from './domain-card';

/**
 * Counts scheduled doses of the current window, whether taken or not.
 */
const MIN_SCHEDULED_DOSES = 7;

/** That of the week's Thursday. */
const isoYear = ({ start }: FeedPeriodGroup) => addDays(isoMonday(start), 3).slice(0, 4);

interface SupplementsDomainCardProps extends DomainFrameProps {
  /**
   * When absent, the gauge gives way to a note that nothing was scheduled, and the trend line is
   * left out.
   */
  adherence: AdherenceComparisonCard | undefined;
  groups: readonly FeedPeriodGroup[];
}

export function SupplementsDomainCard({ adherence, groups, ...frame }: SupplementsDomainCardProps) {
  const { t, i18n } = useTranslation();
  // A missing card counts as 0 scheduled doses, so it falls short of the minimum.
  const state = dataSufficiency(adherence?.current.denominator ?? 0, MIN_SCHEDULED_DOSES);
  const gauge = adherence ? (
    <AdherenceGauge card={adherence} size={52} />
  ) : (
    <Note>{t('clients.cockpit.nothingScheduled')}</Note>
  );
  // In a period longer than a year, the number of a week comes twice.
  const namesYears = groups.length > 52;
  // The year comes from the Thursday because an ISO week belongs to the year that holds it: a
  // group starting on Monday 2024-12-30 has its Thursday on 2025-01-02 and is named 2025. Taken
  // and scheduled must switch on the same `null` test. If today is the group's sole day, with 1 of
  // 2 doses taken so far, the row reads 1 and 2 beside an empty rate.
  return (
    <DomainCard
      {...frame}
      icon="flask"
      title={t('clients.domains.supplements.title')}
      links={['supplementHistory', 'supplementPlan']}
      sufficiency={{
        state,
        label: t('clients.domains.supplements.needsDoses', { count: state.missing }),
      }}
      visual={
        <GaugeBand gauge={gauge}>
          <Note>{t('clients.domains.supplements.denominatorNote')}</Note>
          {adherence && (
            <AdherenceSparkline card={adherence} width={180} height={16} className="w-full" />
          )}
        </GaugeBand>
      }
    >
      <DomainTable
        rows={groups}
        rowKey={({ key }) => key}
        empty={t('clients.domains.supplements.noPeriods')}
        columns={({ text, figure }) => [
          text('period', t('clients.domains.periodCol'), (group) =>
            joinFacts(groupTitle(group, t, i18n.language), namesYears && isoYear(group)),
          ),
          // The running day counts only where no other day makes a rate, so that pair and rate agree.
          figure('taken', t('clients.domains.supplements.takenCol'), (group) =>
            group.supplementPct === null
              ? group.supplementTakenIncludingToday
              : group.supplementTaken,
          ),
          figure('scheduled', t('clients.domains.supplements.scheduledCol'), (group) =>
            group.supplementPct === null
              ? group.supplementScheduledIncludingToday
              : group.supplementScheduled,
          ),
          figure('pct', t('clients.domains.supplements.rateCol'), (group) => (
            <Rate pct={group.supplementPct} />
          )),
        ]}
      />
    </DomainCard>
  );
}

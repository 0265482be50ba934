/*
 * Lays out the digest of one client as a grid of four cards: correlations, intake against target,
 * recent records and records on machines. The summary arrives complete as `pack`; the hooks here
 * add what it lacks, namely exercise names, the start of the contract, the client's time zone and
 * the unit for weights. Both record cards are the same component with different texts and rows,
 * and share one name lookup and one time zone. Each card deals with its own empty case, so the
 * grid keeps its four places.
 */
import type { InsightsSummary, RecentPR } from '@shared/insights/summary';
import { Sparkline } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { useExerciseNameLookup } from '@/features/exercises/hooks/use-exercise-name-lookup';
import { useClientContractId } from '@/hooks/use-client-contract-id';
import { useClientDay } from '@/hooks/use-client-day';
import { formatDate, NO_VALUE } from '@/lib/format';
import { usePackWeights } from '../../hooks/use-pack-weights';
import { useTranslate } from '../../hooks/use-translate';
import { n0, n1, n2, percent } from '../../lib/pack-format';
import { Caption, Card, CardGrid, Figures, Stat } from '../insights-chrome';
import { CorrelationDigest } from './correlation-digest';

/** The nightly rollups. They end today, whatever period is selected. */
export function InsightsDigestDomain({
  pack,
  clientId,
}: {
  pack: InsightsSummary;
  clientId: string;
}) {
  const t = useTranslate();
  // Needed by the correlation card alone, which uses it to judge whether enough time has passed
  // for a result.
  const { contractStart } = useClientContractId(clientId);
  // The ids of both record lists go into a single lookup, so one function can name the exercises
  // in either card. A further list of records would have to be added here as well, or its names
  // would not be asked for.
  const nameOf = useExerciseNameLookup(
    [...pack.recent_prs, ...pack.recent_pr_machines].map(({ exercise_id }) => exercise_id),
  );
  // Spread into both record cards below. The spread comes last and carries only these two props,
  // so it does not overwrite the rows passed as `records`.
  const records = { nameOf, timezone: useClientDay(clientId).timezone };
  // Comparing with true makes the withheld flag a plain boolean: a summary without the field
  // counts as nothing withheld.
  return (
    <CardGrid>
      <CorrelationDigest
        rows={pack.top_correlations}
        contractStart={contractStart}
        withheld={pack.correlations_withheld === true}
      />
      <AdherenceStripCard adherence={pack.adherence} />
      <RecordsCard
        title={t('digest.recordsTitle')}
        hint={t('digest.recordsHint')}
        empty={t('pr.empty')}
        records={pack.recent_prs}
        {...records}
      />
      <RecordsCard
        title={t('digest.machineRecordsTitle')}
        hint={t('digest.machineRecordsHint')}
        empty={t('digest.noMachineRecords')}
        records={pack.recent_pr_machines}
        {...records}
      />
    </CardGrid>
  );
}

/**
 * Shows the same days three ways: as means, as a line of calorie percentages and as a table. The
 * means are taken from the summary as they are and not recalculated from the rows.
 */
function AdherenceStripCard({ adherence }: Pick<InsightsSummary, 'adherence'>) {
  const t = useTranslate();
  const title = t('digest.adherenceTitle');
  // Covers a missing adherence block as well as one with an empty list of days. Everything below
  // relies on this return: there is at least one day, and the table can do without a text for the
  // empty case.
  if (!adherence?.days.length)
    return (
      <Card title={title} source="rollup">
        <Caption>{t('digest.noAdherence')}</Caption>
      </Card>
    );

  // The days must arrive oldest first, since nothing sorts them here. The first and the last
  // become the “from” and “to” of the hint, and the sparkline and table keep the same order.
  const { days } = adherence;
  // Also picks the plural form in both texts that use it: 1 gives “1 day”, 14 gives “14 days”.
  const count = days.length;
  return (
    <Card
      title={title}
      source="rollup"
      hint={t('digest.trailing', {
        from: formatDate(days[0]?.day),
        to: formatDate(days.at(-1)?.day),
        count,
      })}
    >
      <Figures>
        <Stat label={t('digest.avgPctKcal')} value={percent(adherence.avg_pct_calories)} />
        <Stat label={t('digest.avgPctProtein')} value={percent(adherence.avg_pct_protein)} />
        <div>
          <Caption>{t('digest.pctKcal')}</Caption>
          <Sparkline
            values={days.map((day) => day.adherence_pct_calories)}
            width={120}
            height={22}
            label={t('digest.sparkLabel', { count })}
          />
        </div>
      </Figures>
      <FigureTable
        rows={days}
        rowKey={(row) => row.day}
        empty={null}
        maxHeightClass="max-h-[16rem]"
        columns={({ date, figure }) => [
          date('day', t('col.day'), (row) => formatDate(row.day)),
          figure('targetKcal', t('digest.targetKcal'), (row) => n0(row.target_calories)),
          figure('kcal', t('digest.actualKcal'), (row) => n0(row.actual_calories)),
          figure('pctKcal', t('digest.pctKcal'), (row) => percent(row.adherence_pct_calories)),
          figure('targetProtein', t('digest.targetProtein'), (row) => n0(row.target_protein_g)),
          figure('protein', t('digest.actualProtein'), (row) => n0(row.actual_protein_g)),
          figure('pctProtein', t('digest.pctProtein'), (row) => percent(row.adherence_pct_protein)),
        ]}
      />
    </Card>
  );
}

/**
 * What the two record cards differ in, plus the lookup and time zone they share.
 */
interface RecordsCardProps {
  title: string;
  hint: string;
  /**
   * Shown in place of the rows when there are no records.
   */
  empty: string;
  records: readonly RecentPR[];
  nameOf: (exerciseId: string) => string;
  /**
   * The client's zone, not that of the computer in use. It decides the calendar day of a record:
   * 23:30 UTC is already the next day in Berlin.
   */
  timezone: string;
}

/**
 * Rows keep the order in which they arrive, and `row.id` must be unique within the list, as it
 * identifies the row in the table.
 */
function RecordsCard({ title, hint, empty, records, nameOf, timezone }: RecordsCardProps) {
  const t = useTranslate();
  // The unit stands in the column headers, so the cells hold bare numbers and must be converted to
  // that same unit. The lifted weight goes through `load` and the estimated maximum through
  // `weight`; they are separate conversions, so one should not be swapped for the other. Rounding
  // comes after the conversion, to one and two decimals.
  const { unit, weight, load } = usePackWeights();
  return (
    <Card title={title} hint={hint} source="rollup">
      <FigureTable
        rows={records}
        rowKey={(row) => row.id}
        empty={empty}
        maxHeightClass="max-h-[16rem]"
        columns={({ text, date, figure }) => [
          date('day', t('col.day'), (row) => formatDate(row.achieved_at, NO_VALUE, timezone)),
          text('exercise', t('col.exercise'), (row) => nameOf(row.exercise_id)),
          figure('weight', t('pr.weight', { unit }), (row) => n1(load(row.max_weight_kg))),
          figure('reps', t('pr.reps'), (row) => n0(row.reps_at_max)),
          figure('e1rm', t('pr.e1rm', { unit }), (row) => n2(weight(row.estimated_one_rep_max))),
        ]}
      />
    </Card>
  );
}

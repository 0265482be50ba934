/*
 * Lists personal records for the whole portfolio or a narrower scope. The chosen scope feeds
 * usePRRollup, and ReadView hands its data to Records, which derives the tiles, rankings and lists
 * from two separate sets: aggregate records and machine records. The rankings and the first tiles
 * count aggregate records only, and machine records have their own tile and card. Both lists end
 * in RecordList, which differs between them only in the label it is given.
 */
import { groupBy } from '@shared/core/group-by';
import { localDay } from '@shared/days/client-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import {
  CardNote,
  CardRow,
  CutText,
  ReportPage,
  RowButton,
  TileRow,
} from '@/components/report/report-layout';
import { CutBadge } from '@/components/ui/badge';
import { Card } from '@/components/ui/card';
import { KpiTile } from '@/components/ui/kpi-tile';
import { AnalyticsScopePicker } from '@/features/analytics/components/analytics-scope-picker';
import { usePRRollup } from '@/features/analytics/hooks/use-portfolio-analytics';
import { PORTFOLIO } from '@/features/analytics/lib/analytics-scope';
import type { NamedRecord } from '@/features/analytics/lib/portfolio-rollups';
import { ShortList } from '@/features/dashboards/components/short-list';
import { openClient } from '@/features/dashboards/lib/open-client';
import { useEquipmentMachineLabels } from '@/features/exercises/hooks/use-equipment-variants';
import { useExerciseNameLookup } from '@/features/exercises/hooks/use-exercise-name-lookup';
import { useClientTimezones } from '@/hooks/use-client-day';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { rankBy } from '@/lib/figures';
import { formatPastDay } from '@/lib/format/dates';
import { NO_VALUE } from '@/lib/format/numbers';
import { formatLift } from '@/lib/format/units';

const PREFIX = { keyPrefix: 'analytics.prTracker' } as const;

/**
 * Sorts a copy, since sort works in place and the records belong to the caller. The comparison is
 * textual, so it gives time order only while all the stamps share one ISO form; 2027-05-10 then
 * comes before 2027-05-09.
 */
const latestFirst = (records: readonly NamedRecord[]) =>
  [...records].sort((a, b) => b.achievedAt.localeCompare(a.achievedAt));

/**
 * Gives pairs of an id and its own records, ranked by how many there are. Callers read the first
 * pair as the highest count: of records for a, b and a, the pair for a holds two and leads.
 */
const countedBy = (records: readonly NamedRecord[], field: 'exerciseId' | 'clientId') =>
  rankBy(
    groupBy(records, (record) => record[field]),
    ([, own]) => own.length,
  );

export function PRTrackerPage() {
  const { t } = useTranslation(undefined, PREFIX);
  const [scope, setScope] = useState(PORTFOLIO);
  const rollup = usePRRollup(scope);
  return (
    <ReportPage
      title={t('title')}
      subtitle={t('subtitle')}
      actions={<AnalyticsScopePicker scope={scope} onChange={setScope} />}
    >
      <ReadView read={rollup}>{(records) => <Records {...records} />}</ReadView>
    </ReportPage>
  );
}

function Records({
  aggregateRecords: records,
  machineRecords,
}: Record<'aggregateRecords' | 'machineRecords', readonly NamedRecord[]>) {
  const { t } = useTranslation(undefined, PREFIX);
  // One lookup covers both sets, because the recent list, the ranking and the machine list all ask
  // it for names. An id missing from this call would have no name requested for it.
  const exerciseName = useExerciseNameLookup(
    [...records, ...machineRecords].map(({ exerciseId }) => exerciseId),
  );
  const machines = useEquipmentMachineLabels();
  // Kept whole, because the clients tile shows its length; only the card below cuts it to eight
  // rows.
  const byClient = countedBy(records, 'clientId');
  // Cut to ten for the bar chart. The top exercise tile reads the first entry, which is absent
  // when there are no records, and then shows NO_VALUE.
  const byExercise = countedBy(records, 'exerciseId')
    .slice(0, 10)
    .map(([id, own]) => ({ label: exerciseName(id), value: own.length }));

  return (
    <>
      <TileRow>
        <KpiTile icon="medal" tone="accent" label={t('records')} value={records.length} />
        <KpiTile icon="users" label={t('clients')} value={byClient.length} />
        <KpiTile icon="gear" label={t('machineRecords')} value={machineRecords.length} />
        <KpiTile
          icon="dumbbell"
          label={t('topExercise')}
          value={byExercise[0]?.label ?? NO_VALUE}
        />
      </TileRow>
      <CardRow columns="halves">
        <Card icon="clock" title={t('recent')}>
          {records.length === 0 && <CardNote>{t('noRecords')}</CardNote>}
          <RecordList
            records={latestFirst(records).slice(0, 15)}
            labelOf={(record) => exerciseName(record.exerciseId)}
          />
        </Card>
        {records.length > 0 && (
          <div className="space-y-3">
            <Card icon="chart-bar" title={t('byExercise')}>
              <BarChart color="var(--color-info-ink)" items={byExercise} />
            </Card>
            <Card icon="users" title={t('byClient')}>
              {byClient.slice(0, 8).map(([clientId, own]) => {
                // All records in a group share one clientId, so the first of them supplies the
                // name.
                const name = own[0]?.clientName ?? '';
                return (
                  <RowButton key={clientId} onClick={() => openClient(clientId, name)}>
                    <CutText text={name} />
                    <span className="figures">{own.length}</span>
                  </RowButton>
                );
              })}
            </Card>
          </div>
        )}
      </CardRow>
      <CardRow>
        <Card icon="gear" title={t('machineRecords')}>
          {machineRecords.length === 0 && <CardNote>{t('noMachineRecords')}</CardNote>}
          <ShortList items={latestFirst(machineRecords)} limit={15}>
            {(shown) => (
              <RecordList
                records={shown}
                labelOf={(record) =>
                  `${exerciseName(record.exerciseId)} · ${machines.nameOf(record.equipmentVariantId)}`
                }
              />
            )}
          </ShortList>
        </Card>
      </CardRow>
    </>
  );
}

function RecordList({
  records,
  labelOf,
}: {
  records: readonly NamedRecord[];
  labelOf: (record: NamedRecord) => string;
}) {
  const system = useUnitSystem();
  // The day of a record depends on where the client lives: one set at 02:00 UTC still belongs to
  // the evening before for a client in Denver. The zones are therefore fetched for the clients of
  // the rows shown.
  const zones = useClientTimezones(records.map(({ clientId }) => clientId));
  // The key needs all three ids, since one client can hold records for the same exercise on
  // several machines. join writes a missing variant as an empty part, so such a record still
  // differs from one with a variant.
  return records.map((record) => (
    <RowButton
      key={[record.clientId, record.exerciseId, record.equipmentVariantId].join()}
      onClick={() => openClient(record.clientId, record.clientName)}
      className="min-h-8"
    >
      <CutText text={record.clientName} />
      <CutBadge text={labelOf(record)} className="max-w-1/3" />
      <span className="figures w-28 text-right font-medium">
        {formatLift(record.maxWeightKg, record.repsAtMax, system)}
      </span>
      <span className="figures text-2xs text-foreground-subtle">
        {formatPastDay(localDay(record.achievedAt, zones.get(record.clientId)), NO_VALUE)}
      </span>
    </RowButton>
  ));
}

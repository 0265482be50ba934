/** How the sessions were carried out, against what was prescribed. */
import {
  type InsightsTrainingPayload,
  PRESCRIPTION_REPS_BAND,
  PRESCRIPTION_WEIGHT_BAND,
} from '@shared/insights/training';
import { EM_DASH, PercentGauge } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { useExerciseNames } from '../../hooks/use-exercise-names';
import { useTranslate } from '../../hooks/use-translate';
import { n0, n1, orDash, percent, secs, signed } from '../../lib/pack-format';
import { codeName } from '../../lib/translate';
import { Drift } from '../drift';
import { BarList, Card, Figures, Stat } from '../insights-chrome';

/**
 * Narrows the payload to the named section, so each card states the one part it depends on and can
 * be rendered without the rest.
 */
type Block<Name extends keyof InsightsTrainingPayload> = Pick<InsightsTrainingPayload, Name>;

/**
 * Limits the bars only; the table under them lists every exercise.
 */
const REST_BARS = 6;

/**
 * Compares the sets done with the prescription, for weight and for repetitions. Weight drift is a
 * percentage and repetition drift a plain number, so they carry different units and can't be
 * compared directly. The percent sign is added inside the orDash callback, which ties it to the
 * number instead of appending it to whatever comes back. A missing direction is shown as a dash.
 */
export function PrescriptionCard({ prescription: p }: Block<'prescription'>) {
  const t = useTranslate();
  // One list feeds both the gauges and the table, which keeps their figures in step. The id is
  // also part of a translation key: weight leads to prescription.weightGauge. With as const the
  // ids stay literal types instead of widening to string, so renaming one means renaming its text
  // too.
  const rows = [
    {
      id: 'weight',
      name: t('prescription.rowWeight'),
      sets: p.weight_basis_sets,
      inBand: p.weight_in_band_pct,
      drift: p.weight_drift_pct,
      unit: ' %',
    },
    {
      id: 'reps',
      name: t('prescription.rowReps'),
      sets: p.reps_basis_sets,
      inBand: p.reps_in_band_pct,
      drift: p.reps_drift,
      unit: '',
    },
  ] as const;
  // The weight band is stored as a fraction and shown as a percentage, so 0.05 becomes 5. The
  // repetition band is already in repetitions and goes through unchanged.
  const bands = { weight: n1(PRESCRIPTION_WEIGHT_BAND * 100), reps: PRESCRIPTION_REPS_BAND };
  return (
    <Card title={t('prescription.title')} hint={t('prescription.bands', bands)}>
      <Figures>
        {rows.map(({ id, inBand, sets }) => (
          <PercentGauge
            key={id}
            pct={inBand}
            label={t(`prescription.${id}Gauge`)}
            detail={t('prescription.basis', { count: sets })}
            emptyDetail={t('prescription.noBasis')}
          />
        ))}
      </Figures>
      <Figures>
        <Stat
          label={t('prescription.weightDrift')}
          value={orDash(p.weight_drift_pct, (pct) => `${signed(pct)} %`)}
        />
        <Stat label={t('prescription.repsDrift')} value={signed(p.reps_drift)} />
        <Stat
          label={t('prescription.direction')}
          value={p.drift_direction ? codeName(t, 'prescription.dir', p.drift_direction) : EM_DASH}
        />
      </Figures>
      <FigureTable<(typeof rows)[number]>
        rows={rows}
        rowKey={(row) => row.id}
        empty={t('prescription.noBasis')}
        columns={({ text, figure }) => [
          text('metric', t('col.metric'), (row) => row.name),
          figure('sets', t('col.sets'), (row) => n0(row.sets)),
          figure('inBand', t('col.inBand'), (row) => percent(row.inBand)),
          figure('drift', t('col.drift'), (row) => <Drift value={row.drift} unit={row.unit} />),
        ]}
      />
    </Card>
  );
}

/**
 * Shows how rest times drift, then the averages per exercise. The two drift figures have different
 * bases: one is seconds per set within a session, the other seconds per day across the window.
 * Each names the number of sessions or days it was fitted on. The bars take the first rows in the
 * order of the payload, without sorting them here.
 */
export function RestCard({ rest: { note, creep, by_exercise: rows } }: Block<'rest'>) {
  const t = useTranslate();
  // The lookup may find no name. The bars need a string and fall back to an empty one, while the
  // table passes the result on as it is.
  const exerciseName = useExerciseNames(rows);
  // The scale covers all rows, not just those with a bar, so no bar may reach full length if the
  // longest rest is further down the list. Averages of 90, null and 150 give 150. The floor of 1
  // keeps the maximum above zero when there are no rows or no averages.
  const longest = Math.max(1, ...rows.map((row) => row.avg_seconds ?? 0));
  return (
    <Card title={t('rest.title')} hint={note}>
      <Figures>
        <Stat
          label={t('rest.withinSession')}
          value={orDash(creep.within_session_sec_per_set, (s) =>
            t('rest.secPerSet', { value: signed(s) }),
          )}
          basis={t('rest.sessionsFitted', { count: creep.sessions_fitted })}
        />
        <Stat
          label={t('rest.acrossWindow')}
          value={orDash(creep.across_window_sec_per_day, (s) =>
            t('rest.secPerDay', { value: signed(s) }),
          )}
          basis={t('rest.daysFitted', { count: creep.days_fitted })}
        />
      </Figures>
      <BarList
        bars={rows.slice(0, REST_BARS).map((row) => ({
          id: row.exercise_id,
          label: exerciseName(row) ?? '',
          value: row.avg_seconds,
        }))}
        max={longest}
        format={secs}
      />
      <FigureTable
        rows={rows}
        rowKey={(row) => row.exercise_id}
        empty={t('rest.empty')}
        maxHeightClass="max-h-[14rem]"
        columns={({ text, figure }) => [
          text('exercise', t('col.exercise'), (row) => exerciseName(row)),
          figure('samples', t('col.samples'), (row) => n0(row.sample_count)),
          figure('mean', t('rest.avg'), (row) => secs(row.avg_seconds)),
          figure('median', t('rest.median'), (row) => secs(row.median_seconds)),
          figure('prescribed', t('rest.prescribed'), (row) => secs(row.avg_prescribed_seconds)),
          figure('delta', t('col.delta'), (row) => (
            <Drift value={row.avg_delta_seconds} decimals={0} />
          )),
        ]}
      />
    </Card>
  );
}

/**
 * Sets prescribed effort against reported effort, overall and per exercise. The daily trend passes
 * 3 to signed, while the gap keeps the default. Row keys fall back from the id to the name and
 * then to a fixed word, using || so that an empty string is skipped as well; two rows lacking both
 * would share a key.
 */
export function RpeCard({ rpe: { overall, by_exercise } }: Block<'rpe'>) {
  const t = useTranslate();
  const exerciseName = useExerciseNames(by_exercise);
  return (
    <Card title={t('rpe.title')}>
      <Figures>
        <Stat
          label={t('rpe.prescribed')}
          value={n1(overall.avg_prescribed_rpe)}
          basis={t('col.samplesN', { count: overall.sample_count })}
        />
        <Stat label={t('rpe.reported')} value={n1(overall.avg_reported_rpe)} />
        <Stat label={t('rpe.gap')} value={signed(overall.avg_gap)} />
        <Stat
          label={t('rpe.perDay')}
          value={signed(overall.trend_per_day, 3)}
          basis={t('rpe.daysFitted', { count: overall.days_fitted })}
        />
      </Figures>
      <FigureTable
        rows={by_exercise}
        rowKey={(row) => row.exercise_id || row.exercise_name || 'overall'}
        empty={t('rpe.empty')}
        maxHeightClass="max-h-[14rem]"
        columns={({ text, figure }) => [
          text('exercise', t('col.exercise'), (row) => exerciseName(row)),
          figure('samples', t('col.samples'), (row) => n0(row.sample_count)),
          figure('prescribed', t('rpe.prescribed'), (row) => n1(row.avg_prescribed_rpe)),
          figure('reported', t('rpe.reported'), (row) => n1(row.avg_reported_rpe)),
          figure('gap', t('rpe.gap'), (row) => <Drift value={row.avg_gap} />),
          figure('trend', t('rpe.perDay'), (row) => signed(row.trend_per_day, 3)),
        ]}
      />
    </Card>
  );
}

/**
 * Shows the average active minutes and how session length drifts per week. The basis under the
 * drift borrows its text from the rest card, so rewording rest.daysFitted changes both cards.
 */
export function DensityCard({ density }: Block<'density'>) {
  const t = useTranslate();
  // The code says what the active minutes are based on. It is translated only if present, since
  // the card shows it as its hint.
  const basis = density.active_minutes_basis;
  return (
    <Card title={t('density.title')} hint={basis && codeName(t, 'density.basis', basis)}>
      <Figures>
        <Stat label={t('density.activeMinutes')} value={n0(density.avg_active_minutes)} />
        <Stat
          label={t('density.durationDrift')}
          value={signed(density.duration_drift_min_per_week, 2)}
          basis={t('rest.daysFitted', { count: density.days_fitted })}
        />
      </Figures>
    </Card>
  );
}

/** What the training has led to: maxima, volume and records. */
import type { E1RMTrend, MuscleVolumeRow, PREntry } from '@shared/insights/training';
import { muscleGroupLabel } from '@shared/training/muscle-taxonomy';
import { useTranslation } from 'react-i18next';
import { Badge, EM_DASH, Sparkline } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { formatDate } from '@/lib/format';
import { keyedBy } from '@/lib/keyed-by';
import { useExerciseNames } from '../../hooks/use-exercise-names';
import { usePackWeights } from '../../hooks/use-pack-weights';
import { useTranslate } from '../../hooks/use-translate';
import { n0, n1, n2 } from '../../lib/pack-format';
import { codeName } from '../../lib/translate';
import { Drift } from '../drift';
import { BarList, Caption, Card } from '../insights-chrome';

/**
 * Limits the bars only. With ten measured groups the card draws eight bars, and the table below
 * still lists all ten.
 */
const VOLUME_BARS = 8;

/**
 * Has three outcomes: a badge with the weeks covered when the plateau fired, the translated reason
 * when it did not, and a dash when there is no plateau data or no reason.
 */
function Plateau({ plateau }: { plateau: E1RMTrend['plateau'] }) {
  const t = useTranslate();
  if (plateau?.fired)
    return (
      <Badge variant="warning" size="sm">
        {t('e1rm.plateauFired', { weeks: plateau.weeks_covered })}
      </Badge>
    );
  const reason = plateau?.not_fired_reason;
  return <Caption>{reason ? codeName(t, 'e1rm.reason', reason) : EM_DASH}</Caption>;
}

/**
 * The first, last and best values are converted from kilograms and shown to one decimal. The
 * weekly slope goes through change and keeps two decimals, because a trend of 0.04 kg a week would
 * vanish at one. The sparkline takes the unconverted points, and its label states only how many
 * days they cover.
 */
export function E1rmCard({ trends, filter }: { trends: readonly E1RMTrend[]; filter: string }) {
  const t = useTranslate();
  // The lookup collects its ids from the rows passed here, so it needs the same rows as the table.
  const exerciseName = useExerciseNames(trends);
  const { unit, weight, change } = usePackWeights();
  return (
    <Card wide title={t('e1rm.title', { unit })} hint={filter}>
      <FigureTable
        rows={trends}
        rowKey={(row) => row.exercise_id}
        empty={t('e1rm.empty')}
        maxHeightClass="max-h-[18rem]"
        columns={({ text, figure }) => [
          text('exercise', t('col.exercise'), (row) => exerciseName(row)),
          text('series', t('e1rm.series'), ({ points }) => (
            <Sparkline
              values={points.map(({ e1rm }) => e1rm)}
              width={72}
              height={16}
              label={t('e1rm.seriesLabel', { count: points.length })}
            />
          )),
          figure('first', t('e1rm.first'), (row) => n1(weight(row.first_e1rm))),
          figure('last', t('e1rm.last'), (row) => n1(weight(row.last_e1rm))),
          figure('best', t('e1rm.best'), (row) => n1(weight(row.best_e1rm))),
          figure('slope', t('e1rm.perWeek'), (row) => (
            <Drift value={change(row.slope_per_week)} decimals={2} />
          )),
          text('plateau', t('e1rm.plateau'), (row) => <Plateau plateau={row.plateau} />),
        ]}
      />
    </Card>
  );
}

export function MuscleVolumeCard({ rows }: { rows: readonly MuscleVolumeRow[] }) {
  const t = useTranslate();
  // The title lies outside the prefix that useTranslate adds, so it needs the unprefixed function.
  // The language goes to the muscle group label.
  const { t: translate, i18n } = useTranslation();
  // An empty display name becomes undefined, so the label helper is told there is none instead of
  // receiving an empty text.
  const nameOf = (row: MuscleVolumeRow) =>
    muscleGroupLabel(row.group_id, i18n.language, row.display_name || undefined);
  // Null means the group has no count and gets no bar, while a count of zero stays in. The table
  // below keeps both.
  const measured = rows.filter((row) => row.set_count !== null);
  // The floor of 1 keeps the scale above zero when the list is empty or all counts are zero. The
  // maximum covers all measured rows, not just those drawn: if the first eight peak at 15 and a
  // ninth has 20, the longest bar is 15 on a scale of 20.
  const most = Math.max(1, ...measured.map((row) => row.set_count ?? 0));
  return (
    <Card title={translate('analytics.trainingVolume.setsByMuscleGroup')}>
      <BarList
        bars={measured
          .slice(0, VOLUME_BARS)
          .map((row) => ({ id: row.group_id, label: nameOf(row), value: row.set_count }))}
        max={most}
        format={n0}
      />
      <FigureTable
        rows={rows}
        rowKey={(row) => row.group_id}
        empty={t('volume.empty')}
        maxHeightClass="max-h-[14rem]"
        columns={({ text, figure }) => [
          text('group', t('col.group'), nameOf),
          figure('sets', t('col.sets'), (row) => n0(row.set_count)),
        ]}
      />
    </Card>
  );
}

/**
 * Exercise and day together may not be unique, so the rows pass through keyedBy and the table
 * reads the resulting key. An empty quality short-circuits to an empty string, which React renders
 * as nothing, so no blank badge appears.
 */
export function PrFeedCard({ records }: { records: readonly PREntry[] }) {
  const t = useTranslate();
  const exerciseName = useExerciseNames(records);
  // The lifted weight uses load and the estimated maximum uses weight, because the two round
  // differently: in pounds, 65 kg reads 143.5 as a load and 143.3 as a weight.
  const { unit, weight, load } = usePackWeights();
  return (
    <Card title={t('pr.title')}>
      <FigureTable
        rows={keyedBy(records, (row) => `${row.exercise_id}:${row.day}`)}
        rowKey={(row) => row.key}
        empty={t('pr.empty')}
        maxHeightClass="max-h-[18rem]"
        columns={({ text, date, figure }) => [
          date('day', t('col.day'), (row) => formatDate(row.day)),
          text('exercise', t('col.exercise'), (row) => exerciseName(row)),
          figure('weight', t('pr.weight', { unit }), (row) => n1(load(row.weight_kg))),
          figure('reps', t('pr.reps'), (row) => n0(row.reps)),
          figure('e1rm', t('pr.e1rm', { unit }), (row) => n2(weight(row.e1rm))),
          text(
            'quality',
            t('pr.quality'),
            ({ quality }) =>
              quality && (
                <Badge size="sm" variant={quality === 'grinder' ? 'warning' : 'muted'}>
                  {codeName(t, 'pr.q', quality)}
                </Badge>
              ),
          ),
        ]}
      />
    </Card>
  );
}

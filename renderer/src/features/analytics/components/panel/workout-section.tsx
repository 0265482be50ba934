/*
 * Shows a client's training figures: session counts, the latest personal records, machine records,
 * and the usual duration and rest. The figures come from the `workout` prop; exercise names are
 * looked up in the catalogue, and MachineRecords works from the client's id. Where a number would
 * mean nothing, as with a duration of 0, the tile shows NO_VALUE.
 */
import type { WorkoutAnalytics } from '@shared/analytics/client-analytics';
import { useTranslation } from 'react-i18next';
import { Mini } from '@/components/ui/card';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { shortDays } from '@/lib/figures';
import { formatMetricValue, formatNumber, formatWeight, NO_VALUE } from '@/lib/format';
import { completionTile } from '../../lib/figures';
import { FigureRow, Group, Stack, Tiles } from '../parts';
import { MachineRecords } from './machine-records';

/**
 * Limits the rows but not the heading: with seven records the heading counts 7 and five are
 * listed.
 */
const MAX_RECORDS = 5;

export function WorkoutSection({
  workout,
  clientId,
}: {
  workout: WorkoutAnalytics;
  clientId: string;
}) {
  const { t } = useTranslation();
  // Used for the records here and handed to MachineRecords, so both lists show weights in the same
  // system.
  const unitSystem = useUnitSystem();
  // The rest tile depends on both: `patterns.restDayPattern` is shown only when
  // `summary.totalSessions` is at least 2.
  const { summary, patterns } = workout;
  const { recentPRs } = workout.intensity;
  // Cut before the name lookup, so names are requested only for the rows that will be drawn.
  const records = recentPRs.slice(0, MAX_RECORDS);
  // Called even when there are no records, because a hook can't depend on a condition. A record
  // whose id has no name in the result falls back to its own `exercise` text.
  const names = useExerciseCatalogNames(records.map(({ exerciseId }) => exerciseId));
  return (
    <Stack>
      <Tiles>
        <Mini
          label={t('analytics.clientPanel.workout.totalSessions')}
          value={summary.totalSessions}
        />
        <Mini label={t('analytics.clientPanel.workout.last30d')} value={summary.totalSessions30d} />
        <Mini
          label={t('analytics.clientPanel.shared.avgWeek')}
          value={formatNumber(summary.avgSessionsPerWeek.current, 1)}
          comparison={summary.avgSessionsPerWeek}
        />
        <Mini {...completionTile(t, workout)} />
      </Tiles>
      {recentPRs.length > 0 && (
        <Group title={t('analytics.clientPanel.workout.recentPRs', { count: recentPRs.length })}>
          {records.map(({ exercise, exerciseId, weight, reps, date }) => (
            <FigureRow
              key={`${exercise}/${weight}/${date}`}
              label={names.get(exerciseId ?? '') ?? exercise}
              className="text-accent-ink"
            >
              {formatWeight(weight, 1, NO_VALUE, unitSystem)} × {reps}
            </FigureRow>
          ))}
        </Group>
      )}
      <MachineRecords clientId={clientId} unitSystem={unitSystem} />
      <Tiles>
        <Mini
          label={t('analytics.clientPanel.workout.avgDuration')}
          value={
            patterns.avgSessionDuration > 0
              ? formatMetricValue(patterns.avgSessionDuration, 'min', 0)
              : NO_VALUE
          }
        />
        <Mini
          label={t('analytics.clientPanel.workout.restDays')}
          // There is no rest between fewer than two sessions.
          value={
            summary.totalSessions > 1
              ? shortDays(formatNumber(patterns.restDayPattern, 1))
              : NO_VALUE
          }
        />
      </Tiles>
    </Stack>
  );
}

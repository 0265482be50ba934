/*
 * Lists the sets of one session entry beside what the plan asks for, and lets the trainer add
 * another. It first finds the plan row that still fits the entry, then the prescription for the
 * session's day, and from these the metrics that decide the columns. The resulting schema goes to
 * the column heads and the set rows alike, so that they line up. Notes from the day, the plan and
 * the entry stand above the list.
 */
import { workoutDayKey } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';
import { activityMetricsSchema } from '@shared/training/activity-catalogue';
import { entryMetricsSchema } from '@shared/training/metric-schema';
import { parsePrescription } from '@shared/training/prescription';
import { planSetForSetNumber } from '@shared/training/session-sets';
import { toSessionExerciseView } from '@shared/training/session-views';
import { workoutPrescriptionsForDate } from '@shared/training/workout-occurrence';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useLoadUnit } from '@/features/exercises/hooks/use-equipment-variants';
import { useClientTimezone } from '@/hooks/use-client-day';
import { useEntityDetail } from '@/hooks/use-entity';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { useEntryMetrics } from '../hooks/use-entry-metrics';
import type { SetRowContext } from '../hooks/use-session-set';
import { bestEstimateOf } from '../lib/best-estimate';
import { outdatedTargets } from '../lib/replaced-targets';
import { addSet, isOpenSet, type SessionEntry, type SetRow } from '../lib/session-writes';
import { setFields } from '../lib/set-fields';
import { fieldWidth, setRowRoom } from '../lib/set-row-room';
import { SessionSetRow } from './session-set-row';

/**
 * The schema is left out of the props because it is worked out here.
 */
interface SessionEntrySetsProps extends Omit<SetRowContext, 'metricsSchema'> {
  session: TableRow<'workout_sessions'>;
  entry: SessionEntry;
}

export function SessionEntrySets({
  session: { user_id, workout_id, scheduled_date, started_at },
  entry: { row, isReplaced, sets: rows },
  baseline,
  ...shared
}: SessionEntrySetsProps) {
  const { t } = useTranslation();
  const units = useUnitSystem();
  const { sessionId, isActivity, isFinished, write } = shared;
  // While the plan row is loading its exercise counts as null, so an entry that has an exercise
  // gets no plan yet.
  const planned = useEntityDetail('workoutExercises', row.planned_exercise_id);
  // Either may have got another exercise since.
  const plan =
    (planned.data?.exercise_id ?? null) === (row.exercise_id ?? null) ? planned.data : null;
  const loadUnit = useLoadUnit(row.equipment_variant_id);
  // Applies to replaced entries alone; the others get an empty object, which changes nothing when
  // it is spread over the set.
  const outdatedOf = (set: SetRow) => (isReplaced ? outdatedTargets(set, loadUnit) : {});
  const sets = rows.map((set) => ({ ...set, ...outdatedOf(set) }));
  const day = workoutDayKey(scheduled_date, started_at, useClientTimezone(user_id)) ?? '';
  const exception = useDayOverrides({ userId: user_id }).lookup('workout', day);
  const dated = workoutPrescriptionsForDate(exception?.payload, workout_id ?? '');
  // The day's own prescription for this plan row goes before the general one. Without a fitting
  // plan row neither is used, even if the day has an exception.
  const prescription = parsePrescription(plan && (dated?.[plan.id] ?? plan.prescription));
  // The last argument holds back until the plan row has loaded, as the prescription is not settled
  // before that.
  const { keys, schema } = useEntryMetrics(
    user_id,
    row.exercise_id,
    prescription,
    !planned.isLoading,
  );
  const metricsSchema = isActivity
    ? activityMetricsSchema(toSessionExerciseView(row, []).activityType)
    : entryMetricsSchema(keys, prescription, schema);
  // The first open set in list order. The rows compare it by identity, which works because both
  // come from the same sets array.
  const next = sets.find(isOpenSet);
  // The heads are taken from the first set and stand for the whole list. With no sets there are
  // none, and the hint about missing sets is shown instead.
  const heads = sets[0] ? setFields(sets[0], metricsSchema, isActivity, units) : [];
  // Passing the notes through a Set shows a repeated note once and keeps the keys unique. For each
  // row the baseline is raised to the best estimate among the sets before it: with a baseline of
  // 100 and an earlier set at 105, the next set is measured against 105. A baseline of null or 0
  // is passed on as it is.
  return (
    <div className="@container">
      {[...new Set([exception?.note, plan?.notes, row.notes])].map(
        (note) =>
          note && (
            <p key={note} className="whitespace-pre-line pb-2 text-foreground-muted">
              {note}
            </p>
          ),
      )}
      {heads.length > 0 ? (
        <div
          aria-hidden
          className={cn(
            'flex gap-2 pr-42 pb-1 pl-8 text-2xs text-foreground-subtle uppercase',
            setRowRoom(heads).head,
          )}
        >
          <span className="mr-auto">{t('workouts.session.planned')}</span>
          {heads.map((field) => (
            <span key={field.key} className={cn('truncate text-right', fieldWidth(field))}>
              {enumLabel(t, 'metricField', field.key, field.label)}
            </span>
          ))}
        </div>
      ) : (
        <p className="text-foreground-subtle">{t('workouts.session.noSets')}</p>
      )}
      <ul>
        {sets.map((set, index) => (
          <SessionSetRow
            key={set.id}
            row={set}
            outdated={outdatedOf(set)}
            planSet={planSetForSetNumber(prescription, set.set_number ?? 0)}
            isNext={set === next}
            metricsSchema={metricsSchema}
            {...shared}
            baseline={baseline && Math.max(baseline, bestEstimateOf(sets.slice(0, index)))}
          />
        ))}
      </ul>
      {!isFinished && (
        <Button
          variant="ghost"
          size="sm"
          className="-ml-2 mt-1"
          onClick={() => write(() => addSet(sessionId, row.id))}
        >
          <UIcon name="plus" size={14} />
          {t(`workouts.setEditor.${isActivity ? 'interval' : 'set'}.add`)}
        </Button>
      )}
    </div>
  );
}

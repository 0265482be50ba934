/*
 * Shows one exercise of a planned workout day with its notes and an inline editor for its sets.
 * The prescription comes from the parent and goes back to it on a change, so no copy is held here.
 * Which columns the editor offers follows from the kind of row: an activity takes them from its
 * activity type, another exercise from its metric keys and catalogue schema.
 */
import { activityMetricsSchema, canonicalActivityType } from '@shared/training/activity-catalogue';
import { entryMetricsSchema, resolveEffectiveMetricKeys } from '@shared/training/metric-schema';
import type { ExercisePrescription } from '@shared/training/prescription';
import type { WorkoutOccurrenceTarget } from '@shared/training/workout-occurrence';
import { useTranslation } from 'react-i18next';
import { useLoadUnit } from '@/features/exercises/hooks/use-equipment-variants';
import { SetEditorInline } from '@/features/workouts/components/sets/set-editor-inline';
import { useClientMetricOverride } from '@/features/workouts/hooks/use-client-metric-override';
import { exerciseName } from '../lib/exercise-name';

interface OccurrenceExerciseProps {
  exercise: WorkoutOccurrenceTarget['exercises'][number];
  /** From 1. */
  position: number;
  prescription: ExercisePrescription;
  /** Names the day and account; the editor is remounted for another one. */
  sourceId: string;
  unavailable: boolean;
  readOnly: boolean;
  /**
   * Receives the whole prescription, in which the sets alone have been replaced.
   */
  onChange: (prescription: ExercisePrescription) => void;
}

export function OccurrenceExercise({
  exercise,
  position,
  prescription,
  sourceId,
  unavailable,
  readOnly,
  onChange,
}: OccurrenceExerciseProps) {
  const { t, i18n } = useTranslation();
  const { row, catalog } = exercise;
  const isActivity = row.kind === 'activity';
  const name = exerciseName(t, exercise, prescription, i18n.language);
  const schema = catalog?.j_metrics_schema;
  const ownMetrics = useClientMetricOverride(row.user_id, row.exercise_id).data;
  // The keys are worked out from the prescription, the client's own override and the catalogue. An
  // activity does not use them.
  const keys = resolveEffectiveMetricKeys(prescription.metricKeys, ownMetrics, schema);
  // The row id is added to sourceId so that two exercises of the same day have separate draft ids.
  // useLoadUnit is a hook although it is called inside the markup, so no early return may be put
  // before it.
  return (
    <article aria-label={name} className="space-y-1">
      <h2 className="font-semibold">
        {position}. {name}
      </h2>
      {row.notes && <p className="text-foreground-muted">{row.notes}</p>}
      <SetEditorInline
        sets={prescription.sets}
        semantics={isActivity ? 'interval' : 'set'}
        metricsSchema={
          isActivity
            ? activityMetricsSchema(canonicalActivityType(row.activity_type))
            : entryMetricsSchema(keys, prescription, schema)
        }
        loadUnit={useLoadUnit(row.equipment_variant_id)}
        readOnly={readOnly}
        draftRecovery={{ sourceId: `${sourceId}:${row.id}`, unavailable, isCurrent: () => true }}
        onChange={(sets) => onChange({ ...prescription, sets })}
      />
    </article>
  );
}

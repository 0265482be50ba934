import { toExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import {
  activityMetricsSchema,
  activityTypeLabel,
  canonicalActivityType,
  catalogLanguage,
} from '@shared/training/activity-catalogue';
import { entryMetricsSchema, resolveEffectiveMetricKeys } from '@shared/training/metric-schema';
import type { ExercisePrescription } from '@shared/training/prescription';
import type { WorkoutOccurrenceTarget } from '@shared/training/workout-occurrence';
import { useTranslation } from 'react-i18next';
import { useLoadUnit } from '@/features/exercises/hooks/use-equipment-variants';
import { SetEditorInline } from '@/features/workouts/components/sets/set-editor-inline';
import { useClientMetricOverride } from '@/features/workouts/hooks/use-client-metric-override';

interface OccurrenceExerciseProps {
  exercise: WorkoutOccurrenceTarget['exercises'][number];
  /** From 1. */
  position: number;
  prescription: ExercisePrescription;
  /** Names the day and account; the editor is remounted for another one. */
  sourceId: string;
  unavailable: boolean;
  readOnly: boolean;
  onChange: (prescription: ExercisePrescription) => void;
}

export function OccurrenceExercise({
  exercise: { row, catalog },
  position,
  prescription,
  sourceId,
  unavailable,
  readOnly,
  onChange,
}: OccurrenceExerciseProps) {
  const { t, i18n } = useTranslation();
  const isActivity = row.kind === 'activity';
  const activityType = canonicalActivityType(row.activity_type);
  const ownName = isActivity
    ? activityTypeLabel(activityType, catalogLanguage(i18n.language))
    : catalog && exerciseDisplayName(toExerciseListItem(catalog), i18n.language);
  const name =
    prescription.customName || row.display_name || ownName || t('workouts.occurrence.exercise');
  const schema = catalog?.j_metrics_schema;
  const ownMetrics = useClientMetricOverride(row.user_id, row.exercise_id).data;
  const keys = resolveEffectiveMetricKeys(prescription.metricKeys, ownMetrics, schema);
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
            ? activityMetricsSchema(activityType)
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

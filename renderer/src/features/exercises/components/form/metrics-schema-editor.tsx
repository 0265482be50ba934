/*
 * Lets the trainer choose which metrics an exercise tracks, and saves that choice separately from
 * the other form fields. The draft hook holds the selected keys, the dirty and saving flags and
 * the problem text, while this component only draws them. Saving can start from the section's own
 * button or from the surrounding form through the ref, and both call the same `save`.
 */
import { listAvailableMetricFields, metricFieldDef } from '@shared/training/metric-fields';
import { resolveMetricFields } from '@shared/training/metric-schema';
import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import {
  type StoredMetricsSchema,
  useMetricsSchemaDraft,
} from '../../hooks/use-metrics-schema-draft';
import { ExerciseFilterChips } from '../filter/exercise-filter-chips';
import { FormSection } from './form-section';

export interface MetricsSchemaEditorHandle {
  /** Saves a changed selection. It rejects after the failure has been shown. */
  save(): Promise<void>;
}

/**
 * The stored schema comes in as props together with the exercise's id and `updatedAt`, and all
 * three go to the draft hook.
 */
interface MetricsSchemaEditorProps extends StoredMetricsSchema {
  ref: Ref<MetricsSchemaEditorHandle>;
}

/** Writes straight to the server, apart from the form around it. */
export function MetricsSchemaEditor({
  ref,
  exerciseId,
  updatedAt,
  schema,
}: MetricsSchemaEditorProps) {
  const { t } = useTranslation();
  const draft = useMetricsSchemaDraft({ exerciseId, updatedAt, schema });
  const { keys, isDirty, isSaving, problem, save } = draft;
  // Without a dependency list the handle is renewed after each render, so the parent calls the
  // current `save` and not one with an old selection.
  useImperativeHandle(ref, () => ({ save }));

  // The form's save button stays in view and fails with this section, which may be scrolled away.
  const problemRef = useRef<HTMLDivElement>(null);
  // Runs when the problem changes, after its element has been mounted. The same text twice in a
  // row doesn't scroll again.
  useEffect(() => {
    if (problem) problemRef.current?.scrollIntoView({ block: 'center' });
  }, [problem]);

  // Fields of the stored schema that have no built-in definition. They are appended to the
  // built-in ones, as they would otherwise have no chip and couldn't be switched off.
  const custom = resolveMetricFields(schema).filter(({ key }) => !metricFieldDef(key));
  return (
    <FormSection title={t('workouts.exerciseForm.metrics')}>
      <ExerciseFilterChips
        selected={keys}
        onToggle={draft.toggle}
        options={[...listAvailableMetricFields(), ...custom].map(({ key, label }) => ({
          value: key,
          label: enumLabel(t, 'metricField', key, label),
        }))}
      />
      {problem && (
        <div ref={problemRef}>
          <ErrorState variant="compact" message={problem} />
        </div>
      )}
      <div className="flex items-center gap-3">
        <Button
          type="button"
          variant="secondary"
          size="sm"
          loading={isSaving}
          disabled={!isDirty}
          onClick={() => save().catch(() => {})}
        >
          {t('workouts.exerciseForm.saveMetrics')}
        </Button>
        <p className="text-2xs text-foreground-subtle">{t('workouts.exerciseForm.metricsHint')}</p>
      </div>
    </FormSection>
  );
}

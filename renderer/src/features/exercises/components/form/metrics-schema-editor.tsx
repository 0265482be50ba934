import { listAvailableMetricFields } from '@shared/training/metric-fields';
import { buildMetricsSchema, extractMetricKeys } from '@shared/training/metric-schema';
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState } from '@/components/ui';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { enumLabel } from '@/lib/enum-label';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { toggled } from '@/lib/toggled';
import { ExerciseFilterChips } from '../filter/exercise-filter-chips';
import { FormSection } from './form-section';

export interface MetricsSchemaEditorHandle {
  /** Saves a changed selection. It rejects after the failure has been shown. */
  save(): Promise<void>;
}

interface MetricsSchemaEditorProps {
  ref: Ref<MetricsSchemaEditorHandle>;
  exerciseId: string;
  /** As the mirror has it now. */
  updatedAt: string | undefined;
  schema: unknown;
}

/** Writes straight to the server, apart from the form around it. */
export function MetricsSchemaEditor({
  ref,
  exerciseId,
  updatedAt,
  schema,
}: MetricsSchemaEditorProps) {
  const { t } = useTranslation();
  // After a conflict there is no version: the trainer has been told, and may save over the latest.
  const [saved, setSaved] = useState({ keys: extractMetricKeys(schema), version: updatedAt });
  const [keys, setKeys] = useState(saved.keys);
  const [isSaving, setIsSaving] = useState(false);
  const [problem, setProblem] = useState<string>();
  const isDirty = keys.join() !== saved.keys.join();

  // The form's save button stays in view and fails with this section, which may be scrolled away.
  const problemRef = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (problem) problemRef.current?.scrollIntoView({ block: 'center' });
  }, [problem]);

  async function patch() {
    setIsSaving(true);
    setProblem(undefined);
    const result = await ipc.exercises
      .patchMetricsSchema({
        exerciseId,
        metricsSchema: buildMetricsSchema(keys),
        expectedUpdatedAt: saved.version ?? updatedAt ?? '',
      })
      .finally(() => setIsSaving(false));
    if (result.success) {
      setSaved({ keys, version: result.newUpdatedAt });
      showSuccessToast(t('workouts.exerciseForm.metricsSaved'));
      return;
    }
    const isConflict = 'conflict' in result;
    if (isConflict) setSaved({ ...saved, version: undefined });
    const sentence = isConflict
      ? t('workouts.exerciseForm.metricsConflict')
      : friendlyError(result.error);
    setProblem(sentence);
    throw new Error(sentence);
  }

  const running = useRef<Promise<void>>(null);
  async function save() {
    if (!isDirty) return;
    running.current ??= patch().finally(() => {
      running.current = null;
    });
    await running.current;
  }
  useImperativeHandle(ref, () => ({ save }));
  useWindowCloseSave(() => isDirty, save, {
    getDraft: () => keys.join(', '),
    discard() {
      setKeys(saved.keys);
      return true;
    },
  });

  return (
    <FormSection title={t('workouts.exerciseForm.metrics')}>
      <ExerciseFilterChips
        selected={keys}
        onToggle={(key) => setKeys(toggled(keys, key))}
        options={listAvailableMetricFields().map(({ key, label }) => ({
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

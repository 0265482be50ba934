import { buildMetricsSchema, resolveEffectiveMetricKeys } from '@shared/training/metric-schema';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { showSuccessToast } from '@/lib/feedback';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { toggled } from '@/lib/toggled';

/** As the form was opened on it. */
export interface StoredMetricsSchema {
  exerciseId: string;
  updatedAt: string | undefined;
  schema: unknown;
}

/** Adding a metric to an exercise that names none must not take away those it tracks by default. */
const trackedKeys = (schema: unknown) => resolveEffectiveMetricKeys(null, null, schema);

/** The metrics chosen for an exercise, until they are saved. */
export function useMetricsSchemaDraft({ exerciseId, updatedAt, schema }: StoredMetricsSchema) {
  const { t } = useTranslation();
  // After a conflict there is no version: the trainer has been told, and may save over the latest.
  const [saved, setSaved] = useState({ keys: trackedKeys(schema), version: updatedAt });
  const [keys, setKeys] = useState(saved.keys);
  const [isSaving, setIsSaving] = useState(false);
  const [problem, sayProblem] = useSentence();
  const isDirty = keys.join() !== saved.keys.join();

  /** A newer exercise with the same metrics is no conflict, such as one that was only renamed. */
  async function expectedVersion(): Promise<string> {
    const { version = '' } = saved;
    const latest = await ipc.entity('exercises').get(exerciseId);
    if (!latest.success || !latest.data?.updated_at) return version;
    const isSame = trackedKeys(latest.data.j_metrics_schema).join() === saved.keys.join();
    return isSame || !version ? latest.data.updated_at : version;
  }

  async function patch() {
    setIsSaving(true);
    sayProblem();
    const metricsSchema = buildMetricsSchema(keys, schema);
    const result = await expectedVersion()
      .then((expectedUpdatedAt) =>
        ipc.exercises.patchMetricsSchema({ exerciseId, metricsSchema, expectedUpdatedAt }),
      )
      .finally(() => setIsSaving(false));
    if (result.success) {
      setSaved({ keys, version: result.newUpdatedAt });
      showSuccessToast(t('workouts.exerciseForm.metricsSaved'));
      return;
    }
    const isConflict = 'conflict' in result;
    if (isConflict) setSaved({ ...saved, version: undefined });
    const sentence: Sentence = (t) =>
      isConflict ? t('workouts.exerciseForm.metricsConflict') : friendlyError(result.error, t);
    sayProblem(sentence);
    throw new Error(sentence(t));
  }

  const running = useRef<Promise<void>>(null);
  async function save() {
    if (!isDirty) return;
    running.current ??= patch().finally(() => {
      running.current = null;
    });
    await running.current;
  }
  useWindowCloseSave(() => isDirty, save, {
    getDraft: () => keys.join(', '),
    discard() {
      setKeys(saved.keys);
      return true;
    },
  });

  return {
    keys,
    toggle: (key: string) => setKeys(toggled(keys, key)),
    isDirty,
    isSaving,
    problem,
    save,
  };
}

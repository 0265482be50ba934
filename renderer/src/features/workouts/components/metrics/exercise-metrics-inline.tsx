/*
 * Lets a user choose the metrics of a single entry in a section that opens below its sets. It
 * holds no draft and saves nothing: each change goes straight to `onChange`, and the new list
 * comes back through the props. Only the open state is its own.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { EntryAction, EntrySection } from '../entry-action';
import { MetricKeyPicker, type MetricKeyPickerProps } from './metric-key-picker';

interface ExerciseMetricsInlineProps {
  /** The prescription's own list; empty while it follows `defaultKeys`. */
  metricKeys: readonly string[];
  /**
   * Shown as the selection while the entry has no list of its own. After the first change the
   * entry's list replaces them entirely; the two are not merged.
   */
  defaultKeys: readonly string[];
  /**
   * Also called with an empty list to reset, so the parent must take that as following the
   * default.
   */
  onChange: MetricKeyPickerProps['onChange'];
  exerciseName?: string;
  metricsSchema?: unknown;
}

/** The metrics of one entry. A child of `SetEditorInline`. */
export function ExerciseMetricsInline({
  metricKeys,
  defaultKeys,
  onChange,
  exerciseName,
  metricsSchema,
}: ExerciseMetricsInlineProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // The length alone decides: an empty list shows `defaultKeys` and no badge, while a list with
  // one key shows just that key, the badge and the reset button.
  const isCustomized = metricKeys.length > 0;
  return (
    <EntrySection
      title={t('workouts.exerciseMetrics.title')}
      label={
        exerciseName && t('workouts.exerciseMetrics.titleForExercise', { exercise: exerciseName })
      }
      tooltip={t('workouts.exerciseMetrics.toggleTooltip')}
      badge={isCustomized && <Badge>{t('workouts.exerciseMetrics.customized')}</Badge>}
      open={open}
      onToggle={setOpen}
    >
      <p className="flex min-h-6 items-center justify-between gap-2 text-2xs text-foreground-subtle">
        {t(
          isCustomized
            ? 'workouts.exerciseMetrics.helpCustomized'
            : 'workouts.exerciseMetrics.helpDefault',
        )}
        {isCustomized && (
          <EntryAction icon="rotate" onClick={() => onChange([])}>
            {t('workouts.exerciseMetrics.reset')}
          </EntryAction>
        )}
      </p>
      <MetricKeyPicker
        selected={isCustomized ? metricKeys : defaultKeys}
        onChange={onChange}
        schema={metricsSchema}
      />
    </EntrySection>
  );
}

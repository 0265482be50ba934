/*
 * Gathers the metrics that can be chosen for one client into a single labelled list. The shared
 * catalogue comes first, with repeats of the same name and unit removed, followed by exercise
 * volumes, supplement plan items and the metrics found only in the display names. Each source
 * becomes a ref with a key and a fallback name, which the label resolver turns into the shown
 * text. Reads without data contribute nothing, so the list can grow while they load.
 */
import { countEach } from '@shared/core/count-each';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { STATIC_METRICS } from '@shared/metrics/static-metrics';
import { useTranslation } from 'react-i18next';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { whereEquals } from '@/lib/query/filters';
import { useAuthStore } from '@/stores/auth-store';
import { usePortfolioExercises } from './use-portfolio-metrics';

/**
 * The keys built in `useMetricChoices` start with `exercise`, `supplement` and `progress`, so a
 * group renamed here must be renamed there too.
 */
export const METRIC_GROUPS = [
  'workout',
  'nutrition',
  'health',
  'supplement',
  'cycle',
  'exercise',
  'progress',
] as const;

export interface MetricChoice {
  /** Begins with its group. */
  readonly key: string;
  readonly label: string;
}

/** Apps also send what the food diary holds, under the same names: the diary's come first. */
const DISTINCT_METRICS = STATIC_METRICS.filter(
  ({ nameEn, unit }, index) =>
    STATIC_METRICS.findIndex((other) => other.nameEn === nameEn && other.unit === unit) === index,
);
/**
 * Made from the full catalogue, not from `DISTINCT_METRICS`: a repeat that was dropped there must
 * not return as one of the `ownMetrics`.
 */
const STATIC_KEYS = new Set(STATIC_METRICS.map(({ key }) => key));

/** The fixed catalogue, and what the data adds: exercises, supplements, the company's metrics. */
export function useMetricChoices(clientId: string): readonly MetricChoice[] {
  const { t } = useTranslation();
  const { userId, companyId } = useAuthStore();
  const metricLabel = useMetricLabel();
  const exercises = usePortfolioExercises(userId, companyId).data ?? [];
  const names = useExerciseCatalogNames(exercises.map(({ exerciseId }) => exerciseId));
  const supplements = useEntityPageAdvanced(
    'supplementPlanItems',
    { offset: 0, limit: 200, filters: [whereEquals('user_id', clientId)] },
    { allPages: true },
  ).data;
  // Only the comparison uses the canonical key; the choice itself keeps the key as the map has it.
  const ownMetrics = [...useMetricDisplayNames().map].filter(
    ([key]) => !STATIC_KEYS.has(canonicalMetricKey(key)),
  );
  const refs: readonly { key: string; fallback: string; unit?: string | null }[] = [
    ...DISTINCT_METRICS.map(({ key, nameEn, unit }) => ({ key, fallback: nameEn, unit })),
    ...exercises.map(({ exerciseId, name }) => ({
      key: `exercise.${exerciseId}.volume`,
      fallback: t('analytics.presetForm.exerciseVolume', { name: names.get(exerciseId) ?? name }),
    })),
    ...(supplements?.items ?? []).map(({ id, name }) => ({
      key: `supplement.${id}.taken`,
      fallback: name ?? '',
    })),
    ...ownMetrics.map(([key, { name, unit }]) => ({
      key: `progress.${key}`,
      fallback: name,
      unit,
    })),
  ];
  const choices = refs.map((ref) => ({ ...ref, label: metricLabel(ref) }));
  // Counted after labelling, since different refs can end up with the same label. Two called
  // "Weight" in kg and lb become "Weight (kg)" and "Weight (lb)"; one without a unit stays as it
  // is.
  const called = countEach(choices.map(({ label }) => label));
  return choices.map(({ key, unit, label }) => ({
    key,
    label: unit && Number(called.get(label)) > 1 ? `${label} (${unit})` : label,
  }));
}

/** Results carry keys and numbers. The sentences are made when they are shown. */
import type { Achievement } from '@shared/analytics/client-analytics';
import { CORRELATION_INSIGHT_KEYS, type CorrelationInsight } from '@shared/analytics/job-results';
import { isOneOf } from '@shared/core/guards';
import type { TFunction } from 'i18next';
import { formatWeight, NO_VALUE, type UnitSystem } from '@/lib/format';
import type { InsightMetricRef, MetricLabelResolver } from '@/lib/labels/metric-label';
import { streakDays } from './figures';

/**
 * Finished text in the current language, made on display and not meant to be stored.
 */
export interface InsightText {
  readonly title: string;
  readonly description: string;
}

export function formatCorrelationInsight(
  { key, variant, params, metricRefs, lagDays, title, description }: CorrelationInsight,
  t: TFunction,
  metricLabel: MetricLabelResolver,
): InsightText {
  // A key without sentences of its own falls back to the title and description that came with the
  // result.
  if (!isOneOf(CORRELATION_INSIGHT_KEYS, key)) return { title, description };
  // `||` also replaces an empty label, so no sentence is left with a gap where the name belongs.
  const nameOf = (ref: InsightMetricRef | undefined) =>
    (ref && metricLabel(ref)) || t('common.metric');
  // One set of values serves every correlation; each sentence picks the placeholders it needs.
  const values = {
    pct: params.pct ?? NO_VALUE,
    // A coefficient has a point in either language.
    r: String(params.r ?? NO_VALUE),
    points: params.points ?? NO_VALUE,
    metric: nameOf(metricRefs.metric),
    metricA: nameOf(metricRefs.metricA),
    metricB: nameOf(metricRefs.metricB),
  };
  // Without a variant there is no sentence to choose, and the description ends up empty. A lag
  // above 0 adds a second sentence, so 2 gives the finding followed by "The effect shows up 2 days
  // later."
  const sentences = variant && [
    t(`analytics.insights.correlation.${key}.desc_${variant}`, values),
    ...(lagDays > 0 ? [t('analytics.insights.lagNote', { count: lagDays })] : []),
  ];
  return {
    title: t(`analytics.insights.correlation.${key}.title`, values),
    description: sentences?.join(' ') ?? '',
  };
}

/** How the reader is told of things that a result names by their keys and ids. */
interface AchievementReader {
  readonly metricLabel: MetricLabelResolver;
  readonly unitSystem: UnitSystem;
  /**
   * Keyed by exercise id; an exercise missing here is shown by the name stored in the achievement.
   */
  readonly exerciseNames: ReadonlyMap<string, string>;
}

export function formatAchievement(
  achievement: Achievement,
  t: TFunction,
  { metricLabel, unitSystem, exerciseNames }: AchievementReader,
): InsightText {
  const title = t(`analytics.insights.achievement.${achievement.key}.title`);
  // There is no default case: under strict checks the declared return type makes the compiler
  // object when a new key is not handled.
  switch (achievement.key) {
    case 'personalRecord': {
      const { exercise, exerciseId, reps, weightKg } = achievement.params;
      const values = {
        exercise: exerciseNames.get(exerciseId ?? '') ?? exercise,
        reps,
        weight: formatWeight(weightKg, 1, NO_VALUE, unitSystem),
      };
      return {
        title,
        description: t('analytics.insights.achievement.personalRecord.desc', values),
      };
    }
    // Goals and milestones bring their own wording, so their text is passed through untranslated.
    case 'goalCompleted':
      return { title, description: achievement.params.goal };
    case 'milestoneReached':
      return { title, description: achievement.params.milestone };
    case 'streak': {
      const { count, streakType } = achievement.params;
      // `streakDays` caps long runs and marks them with a plus, as elsewhere in the figures.
      const values = {
        days: streakDays(count),
        type: t(`analytics.clientPage.streakType.${streakType}`),
      };
      return { title, description: t('analytics.insights.achievement.streak.desc', values) };
    }
    case 'metricImproved': {
      const { metricKey: key, percent } = achievement.params;
      // The key doubles as the fallback, as the achievement carries no name for the metric.
      const values = { percent, metric: metricLabel({ key, fallback: key }) };
      const path =
        `analytics.insights.achievement.metricImproved.desc_${achievement.variant}` as const;
      return { title, description: t(path, values) };
    }
  }
}

/*
 * Builds the title and description of a survey insight from translation keys made of its `key` and
 * `variant`.
 */
import type { SurveyInsight } from '@shared/surveys/survey-metrics';
import type { TFunction } from 'i18next';
import type { MetricLabelResolver } from '@/lib/labels/metric-label';

export function formatSurveyInsight(
  insight: SurveyInsight,
  t: TFunction,
  metricLabel: MetricLabelResolver,
) {
  const { key, variant, params, metricRefs } = insight;
  // A numeric `count` is also passed at the top level, where i18next picks the plural form; the
  // empty default keeps lookup keys off the screen.
  const values = {
    replace: { ...params, metric: metricRefs ? metricLabel(metricRefs.metric) : '' },
    ...(typeof params.count === 'number' && { count: params.count }),
    defaultValue: '',
  };
  const text = (name: string): string => t(`analytics.insights.survey.${key}.${name}`, values);
  return { title: text('title'), description: text(`desc_${variant}`) };
}

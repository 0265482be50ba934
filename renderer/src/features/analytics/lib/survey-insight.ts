/*
 * Turns a survey insight into a title and a description, translated by its key where that works
 * and otherwise taken from the insight's own texts.
 */
import type { SurveyInsight } from '@shared/surveys/survey-metrics';
import type { TFunction } from 'i18next';
import { formatFixed } from '@/lib/format';
import type { MetricLabelResolver } from '@/lib/labels/metric-label';

/** The older form of an insight brings its texts in place of a key. */
type Worded = Partial<Omit<SurveyInsight, 'key'> & Record<'key' | 'title' | 'description', string>>;

export function formatSurveyInsight(
  insight: Worded,
  t: TFunction,
  metricLabel: MetricLabelResolver,
) {
  const { key, variant = 'plain', params = {}, metricRefs } = insight;
  // Interpolation values sit in `replace`, so no param can act as an i18next option. A numeric
  // `count` is repeated outside to choose the plural, and the empty default lets a missing title
  // fall through.
  const values = {
    replace: {
      ...params,
      change: formatFixed(params.change, 1),
      metric: metricRefs ? metricLabel(metricRefs.metric) : '',
    },
    ...(typeof params.count === 'number' && { count: params.count }),
    defaultValue: '',
  };
  const text = (name: string): string => t(`analytics.insights.survey.${key}.${name}`, values);
  const title = key && text('title');
  return title
    ? { title, description: text(`desc_${variant}`) }
    : { title: insight.title ?? '', description: insight.description ?? '' };
}

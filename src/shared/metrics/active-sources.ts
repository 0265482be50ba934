/** Source types of values that a person measured or a formula derived. The rest are imports. */
export const ACTIVE_METRIC_SOURCES = ['manual', 'trainer', 'formula'] as const;

/** Source types of what people logged by hand. */
export const HUMAN_SOURCE_TYPES: readonly string[] = ['manual', 'trainer', 'survey', 'habit'];

/** A trainer picks only a day: the stored time means nothing. */
export const hasMeasuredTime = (sourceType: string | null | undefined): boolean =>
  sourceType !== 'trainer';

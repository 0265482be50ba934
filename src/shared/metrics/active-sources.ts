/** Source types of values that a person measured or a formula derived. The rest are imports. */
export const ACTIVE_METRIC_SOURCES = ['manual', 'trainer', 'formula'] as const;

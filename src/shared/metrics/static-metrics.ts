import { METRICS } from './definitions';
import type { MetricDefinition } from './metric-definition';

const ANALYSABLE_DOMAINS = ['workout', 'nutrition', 'health', 'supplement', 'cycle'];

/** The metrics that an analysis can be run on for any client, by domain. */
export const STATIC_METRICS: readonly MetricDefinition[] = ANALYSABLE_DOMAINS.flatMap((domain) =>
  METRICS.filter(({ key }) => key.startsWith(`${domain}.`)),
);

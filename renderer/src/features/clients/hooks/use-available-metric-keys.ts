import { useEntityPageAdvanced } from '@/hooks/use-entity';

/** The company's metrics that a goal can follow. */
export const useAvailableMetricKeys = () =>
  useEntityPageAdvanced(
    'progressMetrics',
    { orderBy: 'display_order', orderDir: 'ASC' },
    { allPages: true },
  ).data?.items ?? [];

/*
 * Joins a company's metric definitions with one client's settings. Both lists are read page by
 * page to their end and cached separately, then matched by the definition's id and sorted. The
 * joined list exists only once both reads have data, so no metric appears without its setting
 * merely because the settings are late.
 */
import { canonicalMetricKey } from '@shared/metrics/keys';
import type { PageFilter } from '@shared/mirror/page-query';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { ipc, unwrap } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { readAllLibraryPages } from '@/lib/query/library-pages';
import { combineReads } from '@/lib/query/read-state';
import { useQuery } from '@/lib/query/view-query';
import {
  type MetricSetting,
  type ProgressMetric,
  selectMetricSettingRow,
} from '../lib/metric-settings';

const PAGE_SIZE = 500;

type MetadataEntity = 'progressMetrics' | 'clientMetricSettings';

export interface ClientMetric {
  readonly definition: ProgressMetric;
  /** Canonical. Empty for a metric that was only named, and so can't have entries. */
  readonly key: string;
  readonly name: string;
  /**
   * Undefined if the client has no row for this metric.
   */
  readonly setting: MetricSetting | undefined;
}

/** Every matching row, or an error: a missing settings row would read as "switched off". */
export async function readClientProgressMetadata<E extends MetadataEntity>(
  entity: E,
  filters: readonly PageFilter[],
) {
  const { items } = await readAllLibraryPages(async (offset, limit) => {
    // Offsets need a fixed order: without one, a row could be skipped or read twice between two
    // pages.
    const query = { filters, orderBy: 'id', orderDir: 'ASC', offset, limit } as const;
    const page = unwrap(await ipc.entity(entity).getPageAdvanced(query));
    // With 700 rows in total, an empty page at offset 500 would otherwise pass for the end of the
    // list and lose 200 rows.
    if (page.items.length === 0 && offset < page.total) {
      throw new Error(`Incomplete ${entity} metadata page`);
    }
    return page;
  }, PAGE_SIZE);
  return items;
}

const useMetadata = <E extends MetadataEntity>(entity: E, filters: readonly PageFilter[]) =>
  useQuery({
    queryKey: queryKeys.entity.library(entity, { filters, metadata: true }, true),
    queryFn: () => readClientProgressMetadata(entity, filters),
  });

/** The company's metrics in their display order, each with this client's setting. */
export function useProgressMetadata(clientId: string) {
  const label = useMetricLabel();
  const definitions = useMetadata('progressMetrics', []);
  const settings = useMetadata('clientMetricSettings', [whereEquals('client_id', clientId)]);

  function toMetric(definition: ProgressMetric): ClientMetric {
    const key = canonicalMetricKey(definition.metric_key ?? '');
    const name = label({ key, fallback: definition.name ?? '' });
    return { definition, key, name, setting: selectMetricSettingRow(settings.data, definition.id) };
  }
  // Metrics without a display order come last, and equal places are sorted by name: orders 2, none
  // and 1 become 1, 2, none. The sort works on the new array from `map`, so the cached definitions
  // keep their order.
  const place = ({ definition }: ClientMetric) => definition.display_order ?? Number.MAX_VALUE;
  return {
    ...combineReads(definitions, settings),
    isFetching: definitions.isFetching || settings.isFetching,
    data:
      settings.data &&
      definitions.data
        ?.map(toMetric)
        .sort((a, b) => place(a) - place(b) || a.name.localeCompare(b.name)),
  };
}

import { useCompanyId } from '@/hooks/use-company-id';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';

type Entity = Parameters<typeof useEntityPageAdvanced>[0];

/** Every row whose `field` is `id`. Without an id, nothing is queried. */
export const useRowsWhere = <E extends Entity>(
  entity: E,
  field: string,
  id: string | null | undefined,
  orderBy = 'created_at',
  orderDir: 'ASC' | 'DESC' = 'ASC',
) =>
  useEntityPageAdvanced(
    entity,
    { filters: [whereEquals(field, id)], orderBy, orderDir, offset: 0, limit: 500 },
    { allPages: true, enabled: Boolean(id), select: (page) => page.items },
  );

export const useCompanyRows = <E extends Entity>(entity: E, orderBy?: string) =>
  useRowsWhere(entity, 'company_id', useCompanyId(), orderBy);

/** What a list hook passes on about its query, beside the items. */
export interface QueryState {
  readonly hasData: boolean;
  readonly isLoading: boolean;
  readonly isFetching: boolean;
  readonly error: Error | null;
  refetch(): unknown;
}

export const queryState = (query: Omit<QueryState, 'hasData'> & { data: unknown }): QueryState => ({
  hasData: query.data !== undefined,
  isLoading: query.isLoading,
  isFetching: query.isFetching,
  error: query.error,
  refetch: query.refetch,
});

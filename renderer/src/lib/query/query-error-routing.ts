import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { isText, isUuid } from '@shared/core/guards';
import type { MutationCacheConfig, QueryCacheConfig, QueryKey } from '@tanstack/react-query';
import { showErrorToast } from '../feedback';
import { isHealthConsentRequired } from '../friendly-error';
import { captureException } from '../telemetry';

declare module '@tanstack/react-query' {
  interface Register {
    queryMeta: {
      /** Nobody waits for this query: its failure is reported, not shown. */
      background?: boolean;
      /** Too much work for a page that is only drawn ahead, which leaves it out. */
      isCostly?: boolean;
      /** The screen itself shows that the client has not shared the data. */
      handledHealthConsentForbidden?: boolean;
    };
    mutationMeta: {
      /** The screen itself shows the failure. */
      silent?: boolean;
    };
  }
}

const COMPONENT = 'query-cache';

/** The first two parts name the query. Those after them may be what somebody typed into a search. */
const reportedKey = (key: QueryKey) =>
  key.map((part, index) => (isUuid(part) || (index < 2 && isText(part)) ? part : '…'));

/** Where every failed query of a page ends up. */
export const reportQueryError: NonNullable<QueryCacheConfig['onError']> = (error, query) => {
  if (error instanceof AnalyticsReadSupersededError) return;
  const { queryKey, meta } = query;
  console.error('[Query]', queryKey, error);
  captureException(error, {
    tags: { component: COMPONENT, kind: 'query' },
    extra: { queryKey: reportedKey(queryKey) },
  });
  const expected = meta?.handledHealthConsentForbidden === true && isHealthConsentRequired(error);
  if (!meta?.background && !expected) showErrorToast(error);
};

/** Where every failed write of a page ends up. */
export const reportMutationError: NonNullable<MutationCacheConfig['onError']> = (
  error,
  _variables,
  _prepared,
  mutation,
) => {
  if (error instanceof AnalyticsReadSupersededError) return;
  const { mutationKey, meta } = mutation.options;
  console.error('[Mutation]', mutationKey, error);
  captureException(error, {
    tags: { component: COMPONENT, kind: 'mutation' },
    extra: { mutationKey },
  });
  if (!meta?.silent) showErrorToast(error);
};

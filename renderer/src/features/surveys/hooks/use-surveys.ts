/*
 * Reads surveys for the template library, for a single survey, for its answers and for a client,
 * and turns the rows into list items or details. The library list joins the folder scope with
 * search, type and status filters and loads one page at a time, while the reads of deleted and
 * client surveys load all pages. `useAnsweredSurvey` builds on `useSurveyDetail` and falls back to
 * deleted rows.
 */
import { isPastRow, isSameRow } from '@shared/days/past-rows';
import type { PageFilter } from '@shared/mirror/page-query';
import { useMemo } from 'react';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import { type LibraryListOptions, useLibraryPageScope } from '@/hooks/use-library-page-scope';
import { usePagedEntity } from '@/hooks/use-paged-entity';
import { unreadableDocument } from '@/lib/editors/unreadable-document';
import { libraryConditions } from '@/lib/library/library-kinds';
import { whereDeleted, whereEquals, whereFormOf, whereIn } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { joinedRead } from '@/lib/query/read-state';
import { useAuthStore } from '@/stores/auth-store';
import {
  type SurveyStatus,
  type SurveyType,
  toSurveyDetail,
  toSurveyListItem,
} from '../lib/survey-records';

/**
 * Published and draft differ in `is_active`, the column that `usePublishSurvey` writes. Archived
 * means deleted, not unpublished.
 */
const STATUS_FILTERS: Record<SurveyStatus, PageFilter> = {
  published: { field: 'is_active', type: 'boolean', op: 'eq', value: true },
  draft: { field: 'is_active', type: 'boolean', op: 'neq', value: true },
  archived: whereDeleted,
};

interface SurveyListOptions extends LibraryListOptions {
  readonly search?: string;
  readonly surveyType?: SurveyType | null;
  readonly status?: SurveyStatus | null;
}

/** One page of the company's templates: of the selected folder, or of all when filtered. */
export function useSurveys({
  search = '',
  surveyType,
  status,
  followNavigation,
  folderId,
  enabled = true,
}: SurveyListOptions = {}) {
  const { userId, companyId } = useAuthStore();
  // A type or status filter without search text must widen the list beyond the folder as well, so
  // '*' takes the place of the text. It goes to the scope alone and not into the name filter
  // below.
  const scope = useLibraryPageScope(
    'survey',
    search || (surveyType || status ? '*' : ''),
    followNavigation,
    folderId,
  );
  // A new array, so that the pushes below don't alter the filters held by the scope.
  const filters = [...scope.filters, ...libraryConditions('survey', userId, companyId)];
  if (search) filters.push({ field: 'name', type: 'text', op: 'contains', value: search });
  if (surveyType) filters.push(whereEquals('survey_type', surveyType));
  if (status) filters.push(STATUS_FILTERS[status]);
  // Held back until the scope is ready, because its filters are part of the query.
  const { data, paging, isFetching, error, refetch } = usePagedEntity(
    'surveys',
    { filters, orderBy: 'name', orderDir: 'ASC' },
    { enabled: enabled && scope.ready },
  );
  return {
    data: useMemo(() => data?.items.map(toSurveyDetail), [data]),
    paging,
    isFetching,
    error,
    refetch,
  };
}

/** `data` is null for a survey that doesn't exist. */
export function useSurveyDetail(id: string | null | undefined) {
  const { data: row, dataUpdatedAt, isFetching, error, refetch } = useEntityDetail('surveys', id);
  // Null without an id or when the row itself is null; undefined while the row isn't known yet.
  const data = useMemo(() => (id ? row && toSurveyDetail(row) : null), [id, row]);
  // Set when the stored configuration can't be read; `useSurveyDraft` turns it into a read error.
  const unreadable = unreadableDocument(row?.configuration);
  return { data, dataUpdatedAt, isFetching, error, refetch, unreadable };
}

/** A survey even after its deletion, and its past: responses need the form that they answered. */
export function useAnsweredSurvey(id: string) {
  const live = useSurveyDetail(id).data;
  const { data: deleted } = useEntityPageAdvanced(
    'surveys',
    {
      filters: [whereFormOf(id), whereDeleted],
      withPast: true,
    },
    {
      allPages: true,
      // Narrows the rows to this survey. Past versions pass too, which is why `survey` below
      // compares the plain id.
      select: ({ items }) => items.filter((row) => isSameRow(row.id, id)).map(toSurveyDetail),
    },
  );
  // The live row wins, and a deleted one with exactly this id stands in when there is none.
  // `pasts` is undefined until the deleted rows have loaded.
  return {
    survey: live ?? deleted?.find((row) => row.id === id),
    pasts: deleted?.filter(isPastRow),
  };
}

/** The surveys of all contracts of a client, newest first. */
export function useClientSurveys(clientId: Id) {
  const contracts = useClientContracts(clientId);
  // Empty while the contracts load, and the query below waits for them. A client known to have no
  // contracts still runs it, with an empty list.
  const contractIds = contracts.data?.map(({ id }) => id) ?? [];
  const surveys = useEntityPageAdvanced(
    'surveys',
    {
      filters: [whereIn('client_contract_id', contractIds)],
      orderBy: 'created_at',
      orderDir: 'DESC',
    },
    {
      enabled: contracts.data !== undefined,
      allPages: true,
      select: ({ items }) => items.map(toSurveyListItem),
    },
  );
  // Takes in both reads because the surveys can't load before the contracts have.
  return joinedRead([contracts, surveys], surveys.data);
}

/*
 * Declares the typed calls through which a page reads the exercise catalogue, sets thumbnails and
 * keeps a client's own metrics for an exercise. Each member ties an argument tuple and a result
 * type to a channel name; the work itself happens behind that channel. A thumbnail needs steps in
 * order, since `setExerciseThumbnail` wants a context id and a media id that must exist before the
 * call.
 */
import type { IpcFailure } from '../../core/ipc-response';
import type {
  ExerciseAlternative,
  ExerciseCatalogDetailsRequest,
  ExerciseCatalogDuplicatesRequest,
  ExerciseCatalogGlobalSearchRequest,
  ExerciseCatalogNamesRequest,
  ExerciseCatalogPage,
  ExerciseCatalogPageRequest,
  ExerciseSearchRow,
} from '../../exercises/catalog-requests';
import type { ExerciseListItem } from '../../exercises/list-item';
import type { DuplicateCheckResult, ExerciseCandidate } from '../../matching/duplicates';
import type { CompanyChange } from '../company-change';
import { bareRequest, event, request } from '../member';

/** One client's own metrics for one exercise. */
export interface ClientExerciseMetricOverride {
  readonly id: string;
  /**
   * Typed `unknown`, so a reader has to check its shape before using it.
   */
  readonly j_metrics_schema: unknown;
  /**
   * Further columns pass through untyped. A misspelt column name therefore still compiles and
   * reads as `unknown`.
   */
  readonly [column: string]: unknown;
}

/**
 * Reads go by the client's user id, whereas `MetricOverrideInput` goes by the contract id. Both
 * are plain strings, so the compiler doesn't notice when one is passed for the other.
 */
export interface MetricOverrideQuery {
  readonly clientUserId: string;
  readonly exerciseId: string;
}

export interface MetricOverrideInput {
  readonly clientContractId: string;
  readonly exerciseId: string;
  /**
   * A list of strings goes in, but the row that comes back holds `j_metrics_schema`, so the input
   * can't stand in for the stored row.
   */
  readonly metrics: readonly string[];
}

export interface MetricsSchemaPatch {
  readonly exerciseId: string;
  readonly metricsSchema: unknown;
  /** The exercise's `updated_at` when the editor opened. */
  readonly expectedUpdatedAt: string;
}

/**
 * Check `success` first, then `conflict`, which only the failure branch has. After a success,
 * `newUpdatedAt`, if present, is the `expectedUpdatedAt` for the next patch: an editor opened at
 * T1 that saves and gets T2 must send T2 next, as T1 describes the row before its own save.
 */
export type MetricsSchemaPatchResult =
  | { readonly success: true; readonly newUpdatedAt?: string }
  | (IpcFailure & { readonly conflict?: true });

/**
 * The schema patch is a `bareRequest` whose result type includes the failure, so its caller has to
 * handle that as a value. An absent override is `null` when read, while the upsert may give
 * `undefined`; a test for `null` alone misses the second.
 */
export const exerciseMembers = {
  getExerciseAlternatives: request<
    [exerciseId: string, limit?: number, equipment?: readonly string[]],
    readonly ExerciseAlternative[]
  >('exercises:alternatives'),
  patchExerciseMetricsSchema: bareRequest<[patch: MetricsSchemaPatch], MetricsSchemaPatchResult>(
    'exercises:patchMetricsSchema',
  ),
  exerciseCatalogPage: request<[query: ExerciseCatalogPageRequest], ExerciseCatalogPage>(
    'exercise-catalog:page',
  ),
  exerciseCatalogDetails: request<
    [query: ExerciseCatalogDetailsRequest],
    readonly ExerciseListItem[]
  >('exercise-catalog:details'),
  exerciseCatalogNames: request<
    [query: ExerciseCatalogNamesRequest],
    Readonly<Record<string, string>>
  >('exercise-catalog:names'),
  exerciseCatalogDuplicates: request<
    [query: ExerciseCatalogDuplicatesRequest],
    DuplicateCheckResult<ExerciseCandidate>
  >('exercise-catalog:duplicates'),
  exerciseCatalogGlobalSearch: request<
    [query: ExerciseCatalogGlobalSearchRequest],
    readonly ExerciseSearchRow[]
  >('exercise-catalog:global-search'),

  exerciseThumbnailCapabilities: request<[], { readonly catalog_media_editable: boolean }>(
    'exerciseThumbnail:capabilities',
  ),
  readCachedExerciseMedia: request<[cachedUrl: string], Uint8Array<ArrayBuffer>>(
    'exerciseThumbnail:readCachedMedia',
  ),
  openExerciseThumbnailContext: request<[], string>('exerciseThumbnail:openContext'),
  setExerciseThumbnail:
    request<[exerciseId: string, mediaId: string, contextId: string]>('exerciseThumbnail:set'),

  getExerciseMetricOverride: request<[MetricOverrideQuery], ClientExerciseMetricOverride | null>(
    'exerciseMetricOverrides:getForClientExercise',
  ),
  onExerciseMetricOverridesChanged: event<CompanyChange>('exerciseMetricOverrides:changed'),
  listExerciseMetricOverrides: request<[clientUserId: string], ClientExerciseMetricOverride[]>(
    'exerciseMetricOverrides:listForClient',
  ),
  upsertExerciseMetricOverride: request<
    [MetricOverrideInput],
    ClientExerciseMetricOverride | undefined
  >('exerciseMetricOverrides:upsertForClient'),
};

import type { DuplicateCheckResult, ExerciseCandidate } from '../../matching/duplicates';
import { request } from '../member';

/** One client's own metrics for one exercise. */
export interface ClientExerciseMetricOverride {
  readonly id: string;
  readonly j_metrics_schema: unknown;
  readonly [column: string]: unknown;
}

/** The exercise catalogue, its pictures and metrics. */
export const exerciseMembers = {
  getExerciseAlternatives: request<
    [exerciseId: string, limit?: number, equipment?: readonly string[]],
    readonly unknown[]
  >('exercises:alternatives'),
  patchExerciseMetricsSchema: request<[input: unknown], unknown>('exercises:patchMetricsSchema'),
  exerciseCatalogPage: request<[query: unknown], unknown>('exercise-catalog:page'),
  exerciseCatalogDetails: request<[query: unknown], unknown>('exercise-catalog:details'),
  exerciseCatalogNames: request<[query: unknown], unknown>('exercise-catalog:names'),
  exerciseCatalogDuplicates: request<[query: unknown], DuplicateCheckResult<ExerciseCandidate>>(
    'exercise-catalog:duplicates',
  ),
  exerciseCatalogGlobalSearch: request<[query: unknown], unknown>('exercise-catalog:global-search'),

  exerciseThumbnailCapabilities: request<[], { readonly catalog_media_editable: boolean }>(
    'exerciseThumbnail:capabilities',
  ),
  readCachedExerciseMedia: request<[cachedUrl: string], Uint8Array<ArrayBuffer>>(
    'exerciseThumbnail:readCachedMedia',
  ),
  openExerciseThumbnailContext: request<[], string>('exerciseThumbnail:openContext'),
  setExerciseThumbnail: request<[exerciseId: string, media: unknown], unknown>(
    'exerciseThumbnail:set',
  ),

  getExerciseMetricOverride: request<
    [{ readonly clientUserId: string; readonly exerciseId: string }],
    ClientExerciseMetricOverride | null
  >('exerciseMetricOverrides:getForClientExercise'),
  upsertExerciseMetricOverride: request<
    [
      {
        readonly clientContractId: string;
        readonly exerciseId: string;
        readonly metrics: readonly string[];
      },
    ],
    ClientExerciseMetricOverride
  >('exerciseMetricOverrides:upsertForClient'),
};

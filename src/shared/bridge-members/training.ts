/*
 * Pairs each training-related request with its channel, its argument tuple and its result type, so
 * that callers get a checked signature for a plain channel string. Nothing is sent from here: each
 * entry is only what `request` or `bareRequest` returns. The three day override entries use
 * `bareRequest`, because their answer types carry `success` and `error` themselves. Where the
 * result is `unknown`, the caller has to narrow it before use.
 */
import type { DuplicateCheckResult, ExerciseCandidate } from '../duplicates';
import { bareRequest, request } from './member';

/**
 * A single override names one of these, while a bulk skip takes a list, so workout and nutrition
 * can be skipped over the same dates in one call.
 */
export type DayOverrideFeature = 'workout' | 'nutrition' | 'supplement' | 'survey';
/**
 * The compiler does not tie the mode to `payload`, which is optional in all three modes, so a
 * caller that picks `replace` has to remember to supply it.
 */
export type DayOverrideMode = 'skip' | 'replace' | 'note';

export interface DayOverrideUpsertInput {
  /**
   * Required even for a new override, so the caller must have an id before the first write.
   */
  readonly id: string;
  readonly feature: DayOverrideFeature;
  /** `YYYY-MM-DD` */
  readonly override_date: string;
  readonly mode: DayOverrideMode;
  /** What stands in place of the planned day, for `replace`. */
  readonly payload?: unknown;
  readonly note?: string;
  /** Required when staff write for a client. */
  readonly client_contract_id?: string;
}

/**
 * Field names are in camel case here but in snake case in `DayOverrideUpsertInput`. Spreading one
 * input into the other loses the contract without a compile error, since `clientContractId` and
 * `client_contract_id` are both optional.
 */
export interface DayOverrideBulkSkipInput {
  readonly features: readonly DayOverrideFeature[];
  /**
   * Both ends are plain strings, so the compiler checks neither their format nor that the start
   * comes before the end.
   */
  readonly startDate: string;
  readonly endDate: string;
  readonly note?: string;
  readonly clientContractId?: string;
}

/** The service's own record, which bears the envelope's `success` and `error` itself. */
export interface DayOverrideAnswer {
  /**
   * A call can resolve and still carry false here, so a caller has to test this field and not only
   * catch a rejected promise.
   */
  readonly success: boolean;
  /**
   * Optional even beside `success: false`, so its absence does not prove that the write succeeded.
   */
  readonly error?: string;
  /** The write waits in the main process; the mirror already shows it. */
  readonly queued?: boolean;
  /** The server kept a newer edit of that day. */
  readonly superseded?: boolean;
}

/**
 * `created` and `errors` are both required, so one answer can report a mixed outcome, such as
 * `created: 5` beside two error texts.
 */
export interface DayOverrideBulkSkipAnswer {
  readonly success: boolean;
  readonly created: number;
  readonly errors: readonly string[];
  readonly error?: string;
  readonly queued?: boolean;
}

/** One client's own metrics for one exercise. */
export interface ClientExerciseMetricOverride {
  readonly id: string;
  /**
   * Named apart from the index signature so that it must be present; its shape is left open and
   * needs a check before use.
   */
  readonly j_metrics_schema: unknown;
  /**
   * Lets other columns be read without listing them, but a misspelt column name also compiles and
   * reads as `unknown`.
   */
  readonly [column: string]: unknown;
}

/** Sessions, occurrences, the exercise catalogue, day overrides and progression. */
export const trainingMembers = {
  getWorkoutSessionById: request<[sessionId: string], unknown>('workout-session:get-by-id'),
  getWorkoutSessionsByContract: request<[contractId: string], readonly unknown[]>(
    'workout-session:get-by-contract',
  ),
  getWorkoutComplianceStats: request<[contractId: string, start: string, end: string], unknown>(
    'workout-session:get-compliance-stats',
  ),
  getWorkoutProgressReport: request<[contractId: string, exerciseId?: string], readonly unknown[]>(
    'workout-session:get-progress-report',
  ),
  swapSessionExercise: request<
    [sessionId: string, sessionExerciseId: string, newExerciseId: string, reasonNote?: string],
    unknown
  >('workout-session:swap-exercise'),
  getSessionPrescriptionTarget: request<[sessionId: string, sessionExerciseId: string], unknown>(
    'workout-session:prescription-target',
  ),
  updateSessionPrescription: request<[input: unknown], unknown>(
    'workout-session:update-prescription',
  ),
  getWorkoutOccurrenceTarget: request<[identity: unknown], unknown>(
    'workout-occurrence:get-target',
  ),
  saveWorkoutOccurrence: request<[input: unknown], unknown>('workout-occurrence:save'),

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
        /**
         * Writing takes the contract's id, whereas `getExerciseMetricOverride` takes
         * `clientUserId`. Both are strings, so the compiler cannot notice one passed as the value
         * of the other.
         */
        readonly clientContractId: string;
        readonly exerciseId: string;
        readonly metrics: readonly string[];
      },
    ],
    ClientExerciseMetricOverride
  >('exerciseMetricOverrides:upsertForClient'),

  upsertDayOverride: bareRequest<[input: DayOverrideUpsertInput], DayOverrideAnswer>(
    'day-overrides:upsert',
  ),
  deleteDayOverride: bareRequest<[id: string], DayOverrideAnswer>('day-overrides:delete'),
  bulkSkipDays: bareRequest<[input: DayOverrideBulkSkipInput], DayOverrideBulkSkipAnswer>(
    'day-overrides:bulkSkip',
  ),

  acceptProgression: request<[suggestionId: string], unknown>('progression:accept'),
  dismissProgression: request<[suggestionId: string]>('progression:dismiss'),
  rolloverHabits:
    request<
      [
        {
          readonly clientId: string;
          /**
           * Null is accepted, but the key itself must be given: leaving it out does not compile.
           */
          readonly fromPhaseId: string | null;
          readonly toPhaseId: string;
          readonly habitIds: readonly string[];
        },
      ]
    >('phases:rolloverHabits'),
};

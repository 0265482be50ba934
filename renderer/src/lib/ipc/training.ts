/*
 * Binds the calls for the exercise catalog, workouts, thumbnails, metric overrides, day overrides,
 * phases and progression to bridge members by name. Three workout reads, the sessions of a
 * contract, the progress report and the exercise alternatives, come back as successful empty lists
 * when their member is missing. The other requests fail then, so a lost write or a missing target
 * is noticed.
 */
import { empty, event, request } from './bridge-calls';

export const exerciseCatalog = {
  duplicates: request('exerciseCatalogDuplicates'),
  globalSearch: request('exerciseCatalogGlobalSearch'),
  page: request('exerciseCatalogPage'),
  details: request('exerciseCatalogDetails'),
  names: request('exerciseCatalogNames'),
};

/** A session row's id is meant, never the exercise's: one exercise can appear there twice. */
export const workouts = {
  getSessionById: request('getWorkoutSessionById'),
  getSessionsByContract: request('getWorkoutSessionsByContract', empty([])),
  getComplianceStats: request('getWorkoutComplianceStats'),
  getProgressReport: request('getWorkoutProgressReport', empty([])),
  getWorkoutOccurrenceTarget: request('getWorkoutOccurrenceTarget'),
  saveWorkoutOccurrence: request('saveWorkoutOccurrence'),
  getSessionPrescriptionTarget: request('getSessionPrescriptionTarget'),
  updateSessionPrescription: request('updateSessionPrescription'),
  swapSessionExercise: request('swapSessionExercise'),
  getExerciseAlternatives: request('getExerciseAlternatives', empty([])),
};

export const exercises = {
  patchMetricsSchema: request('patchExerciseMetricsSchema'),
};

export const exerciseThumbnail = {
  capabilities: request('exerciseThumbnailCapabilities'),
  readCachedMedia: request('readCachedExerciseMedia'),
  openContext: request('openExerciseThumbnailContext'),
  set: request('setExerciseThumbnail'),
};

/**
 * `onChanged` is a subscription among requests: it returns the function that ends it, which a page
 * should call when it goes away.
 */
export const exerciseMetricOverrides = {
  getForClientExercise: request('getExerciseMetricOverride'),
  listForClient: request('listExerciseMetricOverrides'),
  onChanged: event('onExerciseMetricOverridesChanged'),
  upsertForClient: request('upsertExerciseMetricOverride'),
};

/**
 * `bulkSkip` spells out its failure because its response carries `created` and `errors` beside
 * `success`. With 0 and `[]` in place, code that reads the count or walks the errors works on the
 * fallback too.
 */
export const dayOverrides = {
  upsert: request('upsertDayOverride'),
  delete: request('deleteDayOverride'),
  bulkSkip: request('bulkSkipDays', {
    success: false,
    error: 'Not available',
    created: 0,
    errors: [],
  }),
};

export const phases = {
  rolloverHabits: request('rolloverHabits'),
};

export const progression = {
  accept: request('acceptProgression'),
  dismiss: request('dismissProgression'),
};

/*
 * Connects workout requests from the pages to the training services: occurrences, prescriptions,
 * exercise swaps and alternatives, and the reads of sessions, compliance and progress. An entry
 * checks its arguments with a Zod tuple or a hand-written parser, then spreads or passes the
 * parsed values to one service function. Occurrences and prescriptions also need the account from
 * the request's context, and three of the reads are given `mirrorReader`. All entries share
 * `failure`, which combines the error with the entry's label.
 */
import { isFiniteNumber, isUuid, textOrNull } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { isEquipmentClass, normalizeEquipmentClasses } from '@shared/exercises/equipment-classes';
import { z } from 'zod';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import {
  fetchExerciseAlternatives,
  swapSessionExercise,
} from '../../training/sessions/exercise-swap';
import {
  getSessionPrescriptionTarget,
  updateSessionPrescription,
} from '../../training/sessions/session-prescription';
import {
  readComplianceStats,
  readProgressReport,
  readSessionDetail,
  readSessionsOfContract,
} from '../../training/sessions/session-reads';
import {
  getWorkoutOccurrenceTarget,
  saveWorkoutOccurrence,
} from '../../training/sessions/workout-occurrence';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * The label goes into the bracketed prefix and is also passed beside the error, so one function
 * can serve every entry of the table.
 */
const failure = (error: unknown, label: string) =>
  unlabelled(`[WorkoutSessionIPC] ${label}:`)(error, label);

const DEFAULT_ALTERNATIVES = 10;
const MAX_ALTERNATIVES = 50;

function parseGearClasses(gear: unknown): string[] {
  if (gear === undefined || gear === null) return [];
  if (!Array.isArray(gear)) throw new Error('gear must be an array of equipment classes');
  // One unknown class rejects the whole request instead of being dropped, because a shortened list
  // would give alternatives for different gear than was asked for.
  for (const key of gear) {
    if (!isEquipmentClass(key)) throw new Error(`unknown equipment class: ${key}`);
  }
  return normalizeEquipmentClasses(gear);
}

/**
 * A bad id or gear list is rejected, but a bad limit is corrected.
 */
function alternativesArgs([id, limit, gear]: readonly unknown[]): [string, number, string[]] {
  if (!isUuid(id)) throw new Error('exerciseId must be a uuid');
  // Without a finite number the limit is 10. Otherwise the fraction is cut off first and the range
  // applied after: 7.9 gives 7, 0 gives 1 and 200 gives 50.
  const count = isFiniteNumber(limit) ? Math.trunc(limit) : DEFAULT_ALTERNATIVES;
  return [id, clamp(count, 1, MAX_ALTERNATIVES), parseGearClasses(gear)];
}

function swapArgs(raw: readonly unknown[]): [string, string, string, string?] {
  // The three ids must be non-empty text, so null and an empty string fail alike below. The reason
  // is optional: whether it was null or left out, it ends up as undefined.
  const [sessionId, sessionExerciseId, newExerciseId, reason] = raw.map(textOrNull);
  if (!sessionId || !sessionExerciseId || !newExerciseId) {
    throw new Error('sessionId, sessionExerciseId and newExerciseId are required');
  }
  return [sessionId, sessionExerciseId, newExerciseId, reason ?? undefined];
}

const sessionReference = z.string('Invalid session reference');
const occurrenceField = z.string('Invalid workout occurrence');
/**
 * Requires an object but puts no rule on its values. The message is a parameter because the same
 * shape is used for occurrences and for single sessions.
 */
const prescription = (invalid: string) => z.record(z.string(), z.unknown(), invalid);

const occurrence = z.object(
  { workoutId: occurrenceField, clientContractId: occurrenceField, date: occurrenceField },
  'Invalid workout occurrence',
);

const datedPrescriptions = z.record(z.string(), prescription('Invalid exercise prescription'));
/**
 * A source version may be null, but the record that holds it must be present. The optional fields
 * may be left out, though not sent as null. Unknown keys are dropped here, whereas
 * `prescriptionUpdate` rejects them.
 */
const occurrenceSave = occurrence.extend({
  exercisePrescriptions: datedPrescriptions,
  sourceVersions: z.record(z.string(), z.string().nullable()),
  expectedOverrideId: z.string().optional(),
  expectedUpdatedAt: z.string().optional(),
  unanswered: z.array(datedPrescriptions).optional(),
});

/**
 * A misspelt or additional key fails the parse. A missing `expectedUpdatedAt` is answered with the
 * advice to reopen the target, since the update then doesn't say which state of the exercise it
 * was based on.
 */
const prescriptionUpdate = z.strictObject({
  sessionId: sessionReference,
  sessionExerciseId: sessionReference,
  prescription: prescription('Invalid prescription'),
  expectedUpdatedAt: z.string('Plan exercise changed. Reopen the target before saving.'),
  expectedLoadDisplayUnit: z.string(),
});

/** Performed training, and the commands that change the plan behind it. */
export class WorkoutSessionIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getWorkoutOccurrenceTarget: {
      label: 'Unable to read workout occurrence',
      args: z.tuple([occurrence]),
      // The account comes from the context and not from the arguments, so a page can't choose it.
      run: ([identity], { account }) => getWorkoutOccurrenceTarget(account, identity),
      failure,
    },
    saveWorkoutOccurrence: {
      label: 'Unable to save workout occurrence',
      args: z.tuple([occurrenceSave]),
      run: ([input], { account }) => saveWorkoutOccurrence(account, input),
      failure,
    },
    getSessionPrescriptionTarget: {
      label: 'Unable to read plan target',
      args: z.tuple([sessionReference, sessionReference]),
      run: (ids, { account }) => getSessionPrescriptionTarget(account, ...ids),
      failure,
    },
    updateSessionPrescription: {
      label: 'Unable to save plan target',
      args: z.tuple([prescriptionUpdate]),
      run: ([update], { account }) => updateSessionPrescription(account, update),
      failure,
    },
    swapSessionExercise: {
      label: 'Failed to swap exercise',
      args: swapArgs,
      run: (args) => swapSessionExercise(...args),
      failure,
    },
    getExerciseAlternatives: {
      label: 'Failed to load alternatives',
      args: alternativesArgs,
      run: ([id, limit = DEFAULT_ALTERNATIVES, gear = []]) =>
        fetchExerciseAlternatives(id, limit, gear),
      failure,
    },
    getWorkoutSessionById: {
      label: 'Failed to get session by ID',
      args: z.tuple([z.string()]),
      run: ([sessionId]) => readSessionDetail(sessionId),
      failure,
    },
    getWorkoutSessionsByContract: {
      label: 'Failed to get sessions by client',
      args: z.tuple([z.string()]),
      run: ([contractId]) => readSessionsOfContract(mirrorReader, contractId),
      failure,
    },
    getWorkoutComplianceStats: {
      label: 'Failed to get compliance stats',
      args: z.tuple([z.string(), z.string(), z.string()]),
      // The strings are spread in the order of the tuple, so a change to that order must be made
      // in `readComplianceStats` and at the callers too.
      run: (args) => readComplianceStats(mirrorReader, ...args),
      failure,
    },
    getWorkoutProgressReport: {
      label: 'Failed to get exercise progress',
      args: z.tuple([z.string(), z.string().optional()]),
      run: (args) => readProgressReport(mirrorReader, ...args),
      failure,
    },
  };
}

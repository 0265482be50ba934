/** The targets of one workout on one day, which live in that day's override. */

import { isSameJson } from '@shared/core/canonical-json';
import { asRecord, isRecord, isUuid, textOrNull } from '@shared/core/guards';
import { isDayKey } from '@shared/days/civil-day';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import type { TableRow } from '@shared/sdk/table-row';
import { isAssignedPlan } from '@shared/training/planned-days';
import {
  type WorkoutOccurrenceIdentity,
  type WorkoutOccurrenceSaveInput,
  type WorkoutOccurrenceTarget,
  workoutPrescriptionsForDate,
} from '@shared/training/workout-occurrence';
import { inEntryOrder } from '@shared/training/workout-order';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint } from '../../sdk/call-endpoint';
import type { CapturedIdentity } from '../../sdk/identity-guard';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { storeCommittedRows } from '../../sync/server-commands';
import { dayOverridesService } from '../day-overrides/day-overrides-service';
import {
  clientOfPlan,
  flushPlanChanges,
  PLAN_STILL_SYNCING,
  readWorkoutWithPlan,
} from './plan-rows';

/**
 * readEntries asks for one row more than this, so that a workout with exactly 500 entries passes
 * and a longer one is refused instead of cut short.
 */
const MAX_ENTRIES = 500;

/**
 * The form is checked before the calendar: 2026-4-1 fails the pattern, while 2026-02-29 passes it
 * and is turned down by isDayKey.
 */
function assertIdentity({ workoutId, clientContractId, date }: WorkoutOccurrenceIdentity): void {
  if (!isUuid(workoutId) || !isUuid(clientContractId) || !/^\d{4}-\d\d-\d\d$/.test(date)) {
    throw new Error('Invalid workout occurrence');
  }
  if (!isDayKey(date)) throw new Error('Invalid occurrence date');
}

/** Whether the contract's client trains by this plan. */
const isClientsPlan = (
  plan: TableRow<'workout_plans'>,
  { client_id, company_id }: TableRow<'client_contracts'>,
): boolean =>
  clientOfPlan(plan) === client_id &&
  (!plan.company_id || plan.company_id === company_id) &&
  isAssignedPlan(plan, client_id ?? '');

function readEntries(workoutId: string): WorkoutOccurrenceTarget['exercises'] {
  const rows = mirrorReader.rows('workout_exercises', {
    where: { workout_id: workoutId },
    limit: MAX_ENTRIES + 1,
  });
  if (rows.length > MAX_ENTRIES) throw new Error('Workout exceeds the occurrence editor limit');
  const catalogue = mirrorReader.byIds(
    'exercises',
    rows.flatMap((row) => row.exercise_id ?? []),
    { includeDeleted: true },
  );
  // An entry whose exercise isn't in the mirror stays in the list with a null catalog.
  return inEntryOrder(rows).map((row) => ({
    row,
    catalog: catalogue.get(row.exercise_id ?? '') ?? null,
  }));
}

/**
 * Gives null when the day has no override, which is no error: a save can still create one. An
 * override that can't hold targets for this workout throws.
 */
function readOverride(
  { workoutId, date }: WorkoutOccurrenceIdentity,
  contract: TableRow<'client_contracts'>,
): TableRow<'day_overrides'> | null {
  // Two rows are enough to notice that the day's override isn't unique.
  const [override, another] = mirrorReader.rows('day_overrides', {
    where: { user_id: contract.client_id, override_date: date, feature: 'workout' },
    limit: 2,
  });
  if (!override) return null;
  const { override_date, client_contract_id, mode, payload } = override;
  if (another) throw new Error('Conflicting workout day overrides');
  if (override_date?.split('T')[0] !== date) throw new Error('Invalid saved occurrence date');
  // One from before a renewal stays.
  const made = client_contract_id
    ? mirrorReader.get('client_contracts', client_contract_id)
    : contract;
  // What counts is the company, not the contract itself. A contract that the mirror doesn't have
  // leaves made undefined and is refused as well.
  if (made?.company_id !== contract.company_id) {
    throw new Error('Occurrence belongs to another contract');
  }
  // A replacement by this very workout is accepted, as the workout still takes place on that day.
  if (mode === 'skip' || (mode === 'replace' && asRecord(payload).workout_id !== workoutId)) {
    throw new Error('The day has a different workout exception');
  }
  if (!workoutPrescriptionsForDate(payload, workoutId)) {
    throw new Error('Invalid saved occurrence targets');
  }
  // A stored 2026-03-02T00:00:00.000Z goes out as 2026-03-02, the form in which the caller names
  // the day.
  return { ...override, override_date: date };
}

export function getWorkoutOccurrenceTarget(
  { companyId }: CapturedIdentity,
  { workoutId, clientContractId, date }: WorkoutOccurrenceIdentity,
): WorkoutOccurrenceTarget {
  // Picked out anew because saveWorkoutOccurrence passes its whole input, whose other fields don't
  // belong in the target's identity.
  const identity = { workoutId, clientContractId, date };
  assertIdentity(identity);
  const contract = mirrorReader.get('client_contracts', clientContractId);
  const owners = readWorkoutWithPlan(workoutId);
  // The contract must have a client and belong to the company of the captured identity. The plan
  // is then checked against that contract, and a failure of either gives the same message.
  const isOurs = contract?.client_id && contract.company_id === companyId;
  if (!isOurs || !owners || !isClientsPlan(owners.plan, contract)) {
    throw new Error('Workout occurrence is unavailable');
  }
  return {
    identity,
    ...owners,
    exercises: readEntries(workoutId),
    override: readOverride(identity, contract),
    clientUserId: contract.client_id,
  };
}

function assertSaveable(input: WorkoutOccurrenceSaveInput, target: WorkoutOccurrenceTarget): void {
  const versions = new Map(target.exercises.map(({ row }) => [row.id, row.updated_at ?? null]));
  const changes = Object.entries(input.exercisePrescriptions);
  for (const [id, prescription] of changes) {
    // The has check is needed besides the comparison: an id that is missing on both sides would
    // compare undefined with undefined and pass. A row without updated_at counts as null, so its
    // version has to be sent as null and not left out.
    if (!versions.has(id) || versions.get(id) !== input.sourceVersions[id]) {
      throw new Error('The workout changed. Reopen the occurrence before saving.');
    }
    if (!isRecord(prescription)) throw new Error('Invalid exercise prescription');
  }
  if (changes.length === 0) throw new Error('No occurrence changes');
}

/** The day's override, if an earlier attempt of the same editor has stored it. */
async function ownOverride(identity: CapturedIdentity, input: WorkoutOccurrenceSaveInput) {
  const { unanswered = [], workoutId } = input;
  if (unanswered.length === 0) return null;
  // The reply that would have brought the override into the mirror was lost, so it has to be
  // pulled before it can be compared.
  await mainSdkService.getOfflineRepo('day_overrides').pullFromServer();
  identity.assertSame();
  const { override } = getWorkoutOccurrenceTarget(identity, input);
  const stored = workoutPrescriptionsForDate(override?.payload, workoutId);
  // Equal targets mark the stored override as the editor's own. If 6 reps were sent without an
  // answer and 6 are stored, its version may be built upon; if 7 are stored, the editor's expected
  // version stays in force.
  return unanswered.some((sent) => isSameJson(sent, stored)) ? override : null;
}

export async function saveWorkoutOccurrence(
  identity: CapturedIdentity,
  input: WorkoutOccurrenceSaveInput,
): Promise<TableRow<'day_overrides'>> {
  // Queued edits go out first, as they would change the versions that the checks below compare.
  // The target is read only once nothing remains and the identity is still the same.
  await flushPlanChanges();
  const { remaining } = await dayOverridesService.drainPendingOps();
  identity.assertSame();
  if (remaining > 0) throw new Error(PLAN_STILL_SYNCING);
  const target = getWorkoutOccurrenceTarget(identity, input);
  assertSaveable(input, target);

  const own = await ownOverride(identity, input);
  // The server makes the final decision on the version. The expected id and time come from the
  // override of an earlier attempt if there is one, otherwise from what the editor loaded.
  const committed = asRecord(
    await callEndpoint(ApiEndpoints.staffUpdateWorkoutOccurrence, {
      params: { workoutId: input.workoutId },
      body: {
        client_contract_id: input.clientContractId,
        override_date: input.date,
        exercise_prescriptions: input.exercisePrescriptions,
        expected_override_id: own?.id ?? input.expectedOverrideId,
        expected_updated_at: own?.updated_at ?? input.expectedUpdatedAt,
      },
    }),
  );
  const id = textOrNull(committed.id);
  // The reply is stored as a row of the mirror, so it must first prove to be the override of this
  // client, day and feature.
  const isThatDay =
    committed.user_id === target.clientUserId &&
    committed.override_date === input.date &&
    committed.feature === 'workout';
  if (!id || !isThatDay) throw new Error('Invalid committed occurrence');
  const override = { ...committed, id };
  // Stored before returning, so that the next read finds the new version without a pull.
  await storeCommittedRows('day_overrides', [override]);
  return override;
}

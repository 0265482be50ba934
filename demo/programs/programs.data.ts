/*
 * Fills the demo with studio templates and two clients in training. The catalogue program is
 * compiled once when the module loads, and `fill` then stores a published and a draft template,
 * gives one client an assigned program with a passed test, and gives another the compiled program
 * moved to a new start. Both clients go through `addProgram`, which keeps the shelf record and the
 * table rows in step.
 */
import { addDays, daysBetween, isDayKey } from '@shared/days/civil-day';
import { PROGRAM_EXERCISE_IDS } from '@shared/programs/catalog/program-exercises';
import { strengthFoundation } from '@shared/programs/catalog/strength-foundation';
import { compileAdoption } from '@shared/programs/program-adoption';
import { materializeProgramRows, PROGRAM_TABLES } from '@shared/programs/program-rows';
import type { ProgramInstance, ProgramSnapshot } from '@shared/programs/program-snapshot';
import type { StudioInstanceRecord } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import type { Client, DataContext } from '../data/demo-data';
import { Shelf } from './program-state';
import { runningSource, strengthSource } from './sample-programs';
import { studioLibrary } from './studio-library';
import { studioSnapshot } from './studio-snapshot';

/**
 * Used both for compiling and as the id of the stored program, as the adoption route does with its
 * operation id.
 */
const ADOPTION_ID = '5b0c7e1a-94d2-4f63-8a17-3c6e2d9b1f40';

/** The compiler is asynchronous and `fill` is not, so it runs once here and its days are moved. */
const COMPILED = await compileAdoption(
  strengthFoundation,
  {
    operation_id: ADOPTION_ID,
    template_id: strengthFoundation.id,
    content_version: strengthFoundation.content_version,
    locale: 'de',
    adopted_at: '2001-01-01T00:00:00Z',
    start_date: '2001-01-01',
  },
  Object.values(PROGRAM_EXERCISE_IDS).map((id) => ({ id })),
  null,
);

/**
 * Moves each day key in the snapshot by the same number of days, so the distances between them
 * stay. From 2001-01-01 to 2001-01-08 the shift is 7, and 2001-01-28 becomes 2001-02-04. Parsing
 * the text again also yields a separate object, so `COMPILED` keeps its own dates.
 */
function compiledFrom(startDate: string): ProgramSnapshot {
  const shift = daysBetween(COMPILED.start_date, startDate);
  return JSON.parse(JSON.stringify(COMPILED), (_, value) =>
    isDayKey(value) ? addDays(value, shift) : value,
  );
}

/** The studio's library, a client who trains by one of its programs, and one with a ready-made one. */
export function fill(context: DataContext): void {
  const { seed, documents, people } = context;
  const strength = strengthSource(seed.id('program', 'strength'));
  const running = runningSource(seed.id('program', 'running'));
  const library = studioLibrary(documents, people.companyId);
  const updated_at = seed.instant(-20);
  // Published status together with a published source is what `AssignedPrograms.assign` asks for;
  // the running program below has neither, so assigning it is refused.
  library.put({
    id: strength.id,
    source: strength,
    revision: 2,
    status: 'published',
    published_revision: 2,
    published_source: strength,
    updated_at,
  });
  library.put({
    id: running.id,
    source: running,
    revision: 1,
    status: 'draft',
    published_revision: null,
    published_source: null,
    updated_at,
  });

  // Passes over the first 14 clients, then takes the first two active ones of the first trainer
  // whose `since` lies below -7. If fewer match, the steps below are skipped for the missing ones.
  const [assigned, adopter] = people.clients
    .slice(14)
    .filter(
      ({ active, since, trainerId }) =>
        active && since < -7 && trainerId === people.trainers[0]?.id,
    );
  if (assigned) assign(context, assigned, strength);
  if (adopter) addProgram(context, adopter, 'programs', ADOPTION_ID, compiledFrom(seed.day(1)));
}

function addProgram(
  { seed, add, documents, people }: DataContext,
  client: Client,
  shelf: string,
  id: string,
  snapshot: ProgramSnapshot,
): void {
  const created_at = seed.instant(-3);
  const program = {
    id,
    user_id: client.id,
    company_id: people.companyId,
    client_contract_id: client.contractId,
    created_by: client.trainerId,
    created_at,
    snapshot,
  };
  // The contract id is the key that `ownerKey` gives for a client under contract; another key
  // would hide the program from the routes. The shelf name decides whether it counts as an adopted
  // program or a studio publication.
  new Shelf<ProgramInstance>(documents, shelf, client.contractId).put(program);
  const rows = materializeProgramRows(program);
  for (const table of PROGRAM_TABLES) for (const row of rows[table]) add(table, row, created_at);
}

function assign(context: DataContext, client: Client, source: StudioSource): void {
  const { seed, add, documents } = context;
  // Written straight to the shelf in the state that assigning and publishing would leave, with
  // equal revisions. The reference values lie 20 below the examples: 80 instead of 100 for the
  // squat, 60 instead of 80 for the bench press.
  const instance = new Shelf<StudioInstanceRecord>(
    documents,
    'program-instances',
    client.contractId,
  ).put({
    id: seed.id('program-instance', client.id),
    template_id: source.id,
    client_contract_id: client.contractId,
    revision: 2,
    status: 'published',
    published_revision: 2,
    start_date: seed.day(-1),
    source,
    reference_values: Object.fromEntries(
      source.references.map(({ key, example_value }) => [key, example_value - 20]),
    ),
    updated_at: seed.instant(-3),
  });
  const snapshot = studioSnapshot(instance.id, source, instance);
  // The publication shares the instance's id, which is how `publicationOf` finds it.
  addProgram(context, client, 'program-publications', instance.id, snapshot);

  // The first test was passed yesterday, which leaves a decision open.
  const workout = snapshot.phases[0]?.plans[0]?.workouts[0];
  const test = workout?.entries[0];
  if (!workout || !test) return;
  const completed_at = seed.instant(-1, 18);
  // Shared by the session, its exercise and the sets. The status matters on the sets, since
  // `fewestReps` counts a set that isn't completed as 0.
  const done = { user_id: client.id, status: 'completed', completed_at };
  const [sessionId, entryId] = [seed.id('session', instance.id), seed.id('test', instance.id)];
  const numbers = [1, 2, 3, 4];
  // The squat is planned at 0.7 of 80 kg, which is 56, and 55 is the nearest step of 2.5. Six reps
  // meet the rule's target of 6, so the proposal goes from 80 to 85. The session's volume is 4 × 6
  // × 55 = 1320 kg.
  const lifted = { actual_reps: 6, actual_weight_kg: 55 };
  add(
    'workout_sessions',
    {
      id: sessionId,
      client_contract_id: client.contractId,
      workout_id: workout.id,
      scheduled_date: seed.day(-1),
      started_at: seed.instant(-1, 17),
      duration_minutes: 60,
      total_volume_kg: numbers.length * lifted.actual_reps * lifted.actual_weight_kg,
      ...done,
    },
    completed_at,
  );
  // `planned_exercise_id` is the link by which `proposedDecisions` gets from the performed
  // exercise to the program and its test entry. Without it the passed test would yield no
  // proposal.
  add(
    'workout_session_exercises',
    {
      id: entryId,
      workout_session_id: sessionId,
      exercise_id: test.exercise_id,
      planned_exercise_id: test.id,
      order_index: 0,
      ...done,
    },
    completed_at,
  );
  for (const set_number of numbers) {
    add(
      'workout_session_sets',
      {
        id: seed.id('set', entryId, set_number),
        workout_session_exercise_id: entryId,
        set_number,
        ...lifted,
        is_warmup: false,
        ...done,
      },
      completed_at,
    );
  }
  add(
    'client_personal_records',
    {
      id: seed.id('record', entryId),
      user_id: client.id,
      exercise_id: test.exercise_id,
      max_weight_kg: lifted.actual_weight_kg,
      reps_at_max: lifted.actual_reps,
      achieved_at: completed_at,
    },
    completed_at,
  );
}

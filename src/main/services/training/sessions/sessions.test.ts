/*
 * Runs the training calls through a test app and checks the reply, the mirror and the server's
 * database. training() seeds a plan with a running session, and the cases change a few of its
 * columns, add rows or disturb the connection before they call. app.data gives the data of a
 * successful call, while app.call gives the whole reply, so that refusals can be checked by their
 * error or status. The last two cases concern totals that are recomputed after a delay, which is
 * why they poll the server.
 */
import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/schema/tables';
import { workoutPrescriptionsForDate } from '@shared/training/workout-occurrence';
import { describe, expect, it } from 'vitest';
import { trainingApp } from '../testing/training-app';

const app = trainingApp();
const HEAVIER = { sets: [{ reps: 5, weight_kg: 105 }] };

/**
 * The defaults make two exercises alike in muscle and gear unless a case says otherwise. The case
 * about alternatives relies on this: its dumbbell row differs from the cable row in gear alone.
 */
const exercise = (name: string, muscle_id = 'legs.quadriceps', gear = 'FREE_WEIGHTS') =>
  app.given('exercises', {
    name,
    equipment_classes: [gear],
    j_muscle_engagements: [{ muscle_id, role: 'primary' }],
  });

/** A published plan with one entry, and a running session of it with one set done and one open. */
async function training(changes: { readonly [T in TableName]?: UnknownRecord } = {}) {
  const client = { user_id: app.contract.clientId };
  const owned = { ...client, client_contract_id: app.contract.id };
  // The changes are spread last, so a case can replace any column given here, or clear a link with
  // null. They are looked up by table and apply to rows made through this helper, not to the
  // exercise.
  const given = (table: TableName, row: UnknownRecord) =>
    app.given(table, { ...client, ...row, ...changes[table] });
  const squat = await exercise('Squat');
  // Without a publication date the plan would be open only to a client who made it, as the case
  // about unpublished plans shows.
  const published_at = '2026-01-01T00:00:00Z';
  const plan = await given('workout_plans', { ...owned, name: 'Base', published_at });
  const workout = await given('workouts', { workout_plan_id: plan.id, name: 'Legs' });
  const planned = await given('workout_exercises', {
    workout_id: workout.id,
    exercise_id: squat.id,
    prescription: { sets: [{ reps: 5, weight_kg: 100 }] },
  });
  const session = await given('workout_sessions', { ...owned, status: 'in_progress' });
  const entry = await given('workout_session_exercises', {
    workout_session_id: session.id,
    planned_exercise_id: planned.id,
    exercise_id: squat.id,
  });
  const set = { ...client, workout_session_exercise_id: entry.id };
  // Made without the helper, so changes to workout_session_sets reach the open set alone. Its 500
  // kg are the base of the totals expected in the swap and in the last two cases.
  await app.given('workout_session_sets', { ...set, status: 'completed', volume_kg: 500 });
  await given('workout_session_sets', { ...set, status: 'pending' });
  return { squat, plan, workout, planned, session, entry };
}

/**
 * Gives undefined when the mirror has no such row, so a comparison with an expected row then fails
 * instead of passing by accident.
 */
const mirroredRow = async (table: string, id: unknown) =>
  (await app.mirrored(table)).find((row) => row.id === id);

describe("the plan's target of a session exercise", () => {
  const SAVE = 'PUT /api/v2/staff/workout-exercises/:id';

  type Trained = Pick<Awaited<ReturnType<typeof training>>, 'session' | 'entry' | 'planned'>;
  // The expected version is that of the row handed in. The same update sent again after a save is
  // therefore outdated, and a case that wants another entry as its target has to pass that entry
  // as planned.
  const updateOf = ({ session, entry, planned }: Trained) => ({
    sessionId: session.id,
    sessionExerciseId: entry.id,
    prescription: HEAVIER,
    expectedUpdatedAt: planned.updated_at,
    expectedLoadDisplayUnit: 'kg',
  });

  it('is saved into the mirror at once, and only from the current version', async () => {
    const rows = await training();
    const update = updateOf(rows);
    const saved = await app.data('updateSessionPrescription', update);
    expect(saved).toMatchObject({ planName: 'Base', workoutName: 'Legs', loadDisplayUnit: 'kg' });
    // The mirror is compared with the reply without a pull in between, so the save itself must
    // have stored the row.
    expect(await mirroredRow('workout_exercises', rows.planned.id)).toEqual(saved.exercise);
    expect(saved.exercise.prescription).toEqual(HEAVIER);

    // Drops the request of the first save. The empty journal below then proves that the second one
    // was refused from the mirror's version, before anything was sent.
    app.server.journal.clear();
    const outdated = await app.call('updateSessionPrescription', update);
    expect(outdated.error).toBe('Plan exercise changed. Reopen the target before saving.');
    expect(app.server.journal.of(SAVE)).toEqual([]);
  });

  it('passes on the conflict when only the server knows a newer version', async () => {
    const rows = await training();
    const { database } = app.server;
    // The newer version is put straight into the server's database and the mirror isn't told. The
    // check against the mirror therefore passes, and the refusal has to come from the server with
    // its status and code.
    database.seed('workout_exercises', { ...rows.planned, updated_at: database.clock.stamp() });
    expect(await app.call('updateSessionPrescription', updateOf(rows))).toMatchObject({
      status: 409,
      code: 'VERSION_CONFLICT',
    });
  });

  // Each case loosens one link between plan, contract and client. The session may belong to
  // another contract than the plan, and a plan may name just one of the two, yet the entry that
  // was trained is still found.
  it.each<[string, Parameters<typeof training>[0]]>([
    ['from before the renewal', { workout_sessions: { client_contract_id: randomUUID() } }],
    ['that names only its contract', { workout_plans: { user_id: null } }],
    ['that names only its client', { workout_plans: { client_contract_id: null } }],
  ])('is found in a plan %s', async (_, changes) => {
    const { session, entry, planned } = await training(changes);
    const target = await app.data('getSessionPrescriptionTarget', session.id, entry.id);
    expect(target.exercise.id).toBe(planned.id);
  });

  // The first four leave no entry to edit: an archived plan, a plan of somebody else, an entry
  // that is an activity, and a session exercise with an equipment variant. In the last one the
  // open set is shown in levels while the completed one has no such unit.
  it.each([
    [
      { workout_plans: { archived_at: '2026-02-01T00:00:00Z' } },
      'No editable linked plan exercise',
    ],
    [
      { workout_plans: { client_contract_id: null, user_id: randomUUID() } },
      'No editable linked plan exercise',
    ],
    [{ workout_exercises: { kind: 'activity' } }, 'No editable linked plan exercise'],
    [
      { workout_session_exercises: { equipment_variant_id: randomUUID() } },
      'No editable linked plan exercise',
    ],
    [{ workout_session_sets: { load_display_unit: 'level' } }, 'Conflicting load units'],
  ])('is refused with %j', async (changes, error) => {
    const { session, entry } = await training(changes);
    expect(await app.call('getSessionPrescriptionTarget', session.id, entry.id)).toEqual({
      success: false,
      error,
    });
  });

  // The session belongs to yesterday's workout in week 0. As long as the plan has no later date
  // the target is refused, even though the trained entry itself still exists.
  it('is that of the next week of a program, which plans each apart, and none after the last', async () => {
    const today = todayInZone(undefined);
    const dated = (days: number) => ({ specific_dates: [addDays(today, days)] });
    const week = (week_index: number, weight_kg: number) => ({
      prescription: {
        program_context: { program_id: 'p', week_index, source_entry_key: 'squat' },
        sets: [{ reps: 5, weight_kg }],
      },
    });
    // What is left in done still holds the session and its entry, so updateOf can later combine
    // them with the entry of another week.
    const { plan, squat, planned, ...done } = await training({
      workouts: dated(-1),
      workout_exercises: week(0, 100),
    });
    const read = [done.session.id, done.entry.id] as const;
    const over = await app.call('getSessionPrescriptionTarget', ...read);
    expect(over.error).toBe('The plan does not ask for this exercise again');

    const planWeek = async (index: number, days: number) => {
      const workout = await app.given('workouts', { workout_plan_id: plan.id, ...dated(days) });
      // The index also sets the weight: week 1 asks for 101 kg and week 2 for 102 kg, so the weeks
      // can be told apart.
      const entry = { workout_id: workout.id, exercise_id: squat.id, ...week(index, 100 + index) };
      return app.given('workout_exercises', entry);
    };
    // The later week is added first, so the expected answer can't come from the order of
    // insertion: the one in 6 days must win over the one in 13.
    await planWeek(2, 13);
    const next = await planWeek(1, 6);
    const target = await app.data('getSessionPrescriptionTarget', ...read);
    expect(target).toMatchObject({ exercise: { id: next.id }, day: addDays(today, 6) });
    await app.data('updateSessionPrescription', updateOf({ ...done, planned: next }));
    expect((await mirroredRow('workout_exercises', next.id))?.prescription).toEqual(HEAVIER);
    // Week 0 keeps its 100 kg, which shows that the save touched the next week alone.
    expect(await mirroredRow('workout_exercises', planned.id)).toMatchObject(week(0, 100));
  });

  // The trained workout is called Legs and has day index 1. In the first case the workout in 6
  // days shares the index and the nearer one shares the name, so the index must outweigh both name
  // and date. In the second neither shares the index, and the name decides.
  it.each([
    ['the same day of the next week, also where the week was copied', 1, 'Deload', 'Legs'],
    ['another day where the workout has been moved there', 2, 'Legs', 'Light legs'],
  ])('is that of %s', async (_, day_index, name, otherDay) => {
    const today = todayInZone(undefined);
    const dated = (days: number) => ({ day_index: 1, specific_dates: [addDays(today, days)] });
    // The keys differ on purpose, first against in 2 and in 6, so an equal source_entry_key can't
    // be what links the weeks here.
    const asPlaced = (source_entry_key: string) => ({
      prescription: { program_context: { program_id: 'p', source_entry_key }, sets: [] },
    });
    const { plan, squat, session, entry } = await training({
      workouts: dated(-1),
      workout_exercises: asPlaced('first'),
    });
    const week = async (days: number, fields: UnknownRecord) => {
      const workout = await app.given('workouts', {
        ...{ workout_plan_id: plan.id, ...dated(days) },
        ...fields,
      });
      const planned = { workout_id: workout.id, exercise_id: squat.id, ...asPlaced(`in ${days}`) };
      return app.given('workout_exercises', planned);
    };
    await week(2, { day_index: 3, name: otherDay });
    // Six days from today is seven days after yesterday's workout, the same weekday one week on.
    const next = await week(6, { day_index, name });
    const target = await app.data('getSessionPrescriptionTarget', session.id, entry.id);
    expect(target).toMatchObject({ exercise: { id: next.id }, day: addDays(today, 6) });
  });

  // Both dates lie on or after today, so going by date alone the workout being trained would count
  // as the next one. With 4 it is trained ahead of its day.
  it.each([0, 4])(
    'is not that of the workout in %i days that is being trained now',
    async (days) => {
      const today = todayInZone(undefined);
      const dated = (count: number) => ({ specific_dates: [addDays(today, count)] });
      const prescription = { program_context: { program_id: 'p', source_entry_key: 'squat' } };
      const { plan, squat, workout, session, entry } = await training({
        workouts: dated(days),
        workout_exercises: { prescription },
      });
      // The spread carries the id of the seeded session, so this is the same session, now tied to
      // its workout and day and marked as started. training() leaves that link out.
      await app.given('workout_sessions', {
        ...session,
        workout_id: workout.id,
        scheduled_date: addDays(today, days),
        started_at: new Date().toISOString(),
      });
      const later = await app.given('workouts', { workout_plan_id: plan.id, ...dated(9) });
      const next = await app.given('workout_exercises', {
        workout_id: later.id,
        exercise_id: squat.id,
        prescription,
      });
      const target = await app.data('getSessionPrescriptionTarget', session.id, entry.id);
      expect(target).toMatchObject({ exercise: { id: next.id }, day: addDays(today, 9) });
    },
  );

  it("waits for the trainer's own queued edits", async () => {
    const rows = await training();
    const workouts = (await app.modules()).mainSdkService.getOfflineRepo('workouts');
    // Cuts the batch request before it reaches the server, so the new name stays in the queue. The
    // call returns a function that lifts the fault, used below as online().
    const online = app.server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
    await workouts.update(rows.workout.id, { name: 'Heavy legs' });
    const early = await app.call('updateSessionPrescription', updateOf(rows));
    expect(early.error).toBe('Plan changes are still syncing. Please try again.');
    online();
    // The same update passes once the queue can be sent, and the reply already carries the new
    // name of the workout.
    expect((await app.data('updateSessionPrescription', updateOf(rows))).workoutName).toBe(
      'Heavy legs',
    );
  });
});

describe('a dated occurrence', () => {
  const on = (date: string, workoutId: string) => ({
    workoutId,
    clientContractId: app.contract.id,
    date,
  });
  // A plain note by default, which doesn't stand in the way of targets. The fields come last and
  // can turn it into a skip, a replacement or the override of another contract.
  const override = (override_date: string, fields: UnknownRecord) =>
    app.given('day_overrides', {
      user_id: app.contract.clientId,
      feature: 'workout',
      mode: 'note',
      override_date,
      ...fields,
    });

  it("is saved into the day's override, and an outdated editor changes nothing", async () => {
    const { workout, planned } = await training();
    const day = on('2026-03-02', workout.id);
    // Stored with a time of day, while the loaded target must show the bare day that was asked
    // for.
    await override('2026-03-02T00:00:00.000Z', { note: 'Knee' });
    const loaded = await app.data('getWorkoutOccurrenceTarget', day);
    expect(loaded).toMatchObject({
      override: { override_date: day.date },
      exercises: [{ catalog: { name: 'Squat' } }],
    });
    const input = {
      ...day,
      exercisePrescriptions: { [planned.id]: HEAVIER },
      sourceVersions: { [planned.id]: planned.updated_at },
      expectedOverrideId: loaded.override?.id,
      expectedUpdatedAt: loaded.override?.updated_at ?? undefined,
    };
    await app.data('saveWorkoutOccurrence', input);

    // Still carries the override version from before the save above, so the server answers with
    // 409. Without source versions, as in moved, the input fails the local check before the
    // override's version matters.
    const again = { ...input, exercisePrescriptions: { [planned.id]: { sets: [] } } };
    expect(await app.call('saveWorkoutOccurrence', again)).toMatchObject({ status: 409 });
    const moved = await app.call('saveWorkoutOccurrence', { ...again, sourceVersions: {} });
    expect(moved.error).toBe('The workout changed. Reopen the occurrence before saving.');

    // Both refused attempts asked for an empty list of sets. The heavier target and the note must
    // therefore still be there.
    const stored = (await app.data('getWorkoutOccurrenceTarget', day)).override;
    expect(stored?.note).toBe('Knee');
    expect(workoutPrescriptionsForDate(stored?.payload, workout.id)).toEqual({
      [planned.id]: HEAVIER,
    });
  });

  it('is saved on top of an earlier attempt whose response was lost', async () => {
    const { workout, planned } = await training();
    const inputOf = (reps: number) => ({
      ...on('2026-03-09', workout.id),
      exercisePrescriptions: { [planned.id]: { sets: [{ reps }] } },
      sourceVersions: { [planned.id]: planned.updated_at },
    });
    const [first, second] = [inputOf(6), inputOf(7)];
    // The fault strikes after the server has handled the request: 6 reps are stored, but the
    // caller sees a failure and doesn't learn the new version.
    app.server.faults.next('PUT /api/v2/staff/workouts/:workoutId/occurrence', { after: 'cut' });
    expect(await app.call('saveWorkoutOccurrence', first)).toMatchObject({ success: false });
    // By sending along what went unanswered, the editor lets the service recognise the stored 6
    // reps as its own and build on their version with 7.
    const unanswered = [first.exercisePrescriptions];
    const stored = await app.data('saveWorkoutOccurrence', { ...second, unanswered });
    expect(workoutPrescriptionsForDate(stored.payload, workout.id)).toEqual(
      second.exercisePrescriptions,
    );
    // The override now holds 7 reps, which no longer equals the unanswered 6. It isn't taken as
    // the editor's own, and without an expected version the save ends in a conflict.
    expect(await app.call('saveWorkoutOccurrence', { ...inputOf(8), unanswered })).toMatchObject({
      status: 409,
    });
  });

  // The first date has the right form, but 2026 is no leap year; the second fails on its form
  // already. The others seed overrides that can't carry targets for this workout: two on one day,
  // a skip, a replacement by another workout, an unknown contract and a target that isn't
  // readable.
  it.each<[string, (workoutId: string) => UnknownRecord[], string]>([
    ['2026-02-29', () => [], 'Invalid occurrence date'],
    ['2026-4-1', () => [], 'Invalid workout occurrence'],
    ['2026-04-02', () => [{}, {}], 'Conflicting workout day overrides'],
    ['2026-04-03', () => [{ mode: 'skip' }], 'The day has a different workout exception'],
    [
      '2026-04-04',
      () => [{ mode: 'replace', payload: { workout_id: randomUUID() } }],
      'The day has a different workout exception',
    ],
    [
      '2026-04-05',
      () => [{ client_contract_id: randomUUID() }],
      'Occurrence belongs to another contract',
    ],
    [
      '2026-04-06',
      (id) => [{ payload: { workout_prescriptions: { [id]: { first: {} } } } }],
      'Invalid saved occurrence targets',
    ],
  ])('on %s is refused', async (date, overrides, error) => {
    const { workout } = await training();
    for (const fields of overrides(workout.id)) await override(date, fields);
    expect((await app.call('getWorkoutOccurrenceTarget', on(date, workout.id))).error).toBe(error);
  });

  it('of a plan that runs on after a renewal is saved, also over a note from before', async () => {
    const { clientId: client_id, id } = app.contract;
    const company_id = app.server.database.live('client_contracts', id)?.company_id;
    // Both contracts get the company of the original one, so the stranger is refused because of
    // the client and not because of the company.
    const contractOf = (client: unknown) =>
      app.given('client_contracts', { client_id: client, company_id });
    const [renewed, stranger] = [await contractOf(client_id), await contractOf(randomUUID())];
    const { workout, planned } = await training();
    // The note names the old contract while the day below names the renewed one. They share a
    // company, which is enough for the note to be loaded and saved over.
    await override('2026-04-07', { client_contract_id: id, note: 'Knee' });
    const day = { ...on('2026-04-07', workout.id), clientContractId: renewed.id };
    const loaded = await app.data('getWorkoutOccurrenceTarget', day);
    const saved = await app.data('saveWorkoutOccurrence', {
      ...day,
      exercisePrescriptions: { [planned.id]: HEAVIER },
      sourceVersions: { [planned.id]: planned.updated_at },
      expectedOverrideId: loaded.override?.id,
      expectedUpdatedAt: loaded.override?.updated_at ?? undefined,
    });
    expect(saved).toMatchObject({ note: 'Knee' });
    const theirs = { ...day, clientContractId: stranger.id };
    expect((await app.call('getWorkoutOccurrenceTarget', theirs)).error).toBe(
      'Workout occurrence is unavailable',
    );
  });

  // The plan has no publication date in either case; only its maker differs. An undefined error
  // means that the call succeeded.
  it('of an unpublished plan is available only if the client made the plan', async () => {
    const read = async (created_by: string) => {
      const { workout } = await training({ workout_plans: { published_at: null, created_by } });
      return (await app.call('getWorkoutOccurrenceTarget', on('2026-05-01', workout.id))).error;
    };
    expect(await read(app.contract.clientId)).toBeUndefined();
    expect(await read(randomUUID())).toBe('Workout occurrence is unavailable');
  });
});

describe('a swap', () => {
  it.each(['told', 'pulled'])('splits off the completed sets; its rows are %s', async (way) => {
    const { session, entry } = await training();
    const press = await exercise('Leg press');
    // With an empty set the server leaves nothing out of the rows it sends along. With 'all' it
    // leaves them out, and the app has to fetch them itself. The outcome must be the same.
    app.server.syncRows.leaveOut = way === 'told' ? new Set() : 'all';
    const swap = await app.data('swapSessionExercise', session.id, entry.id, press.id, ' Knee ');

    const { exercises } = await app.data('getWorkoutSessionById', session.id);
    // The entry keeps its id and its open set under the new exercise. The completed set moves to a
    // new entry that stays with the squat and takes the 500 kg along.
    expect(exercises).toMatchObject([
      { id: entry.id, exerciseDetails: { name: 'Leg press' }, sets: [{ status: 'pending' }] },
      {
        id: swap.completed_sets_workout_session_exercise_id,
        exerciseDetails: { name: 'Squat' },
        total_volume_kg: 500,
        sets: [{ status: 'completed' }],
      },
    ]);
    expect(await mirroredRow('exercise_swap_logs', swap.swap_log_id)).toMatchObject({
      reason_note: 'Knee',
    });
  });

  it("names the server's status when it is refused", async () => {
    const { session, entry, squat } = await training();
    expect((await app.call('swapSessionExercise', session.id, entry.id, squat.id)).error).toBe(
      'API 400: That is the current exercise',
    );
  });

  it('is offered alternatives by muscle and gear', async () => {
    const row = await exercise('Barbell row', 'back.rhomboids');
    const cable = await exercise('Cable row', 'back.rhomboids', 'CABLE');
    await exercise('Dumbbell row', 'back.rhomboids');
    await exercise('Cable curl', 'arms.brachialis', 'CABLE');
    // Just the cable row fits both muscle and gear. The limit of 120 goes out as 50 and the
    // repeated gear once, as the address below shows.
    const found = await app.data('getExerciseAlternatives', row.id, 120, ['CABLE', 'CABLE']);
    expect(found).toMatchObject([{ exercise_id: cable.id }]);
    expect(app.server.journal.of('GET /api/v2/exercises/:id/alternatives')[0]?.target).toMatch(
      /\?limit=50&gear%5B%5D=CABLE$/,
    );
    expect((await app.call('getExerciseAlternatives', row.id, 1, ['ROPE'])).error).toBe(
      'unknown equipment class: ROPE',
    );
  });
});

// Both sides start from the seeded 500 kg. The trainer adds 300 offline and writes 800, the client
// adds 250 and writes 750. Neither total knows the other's set; together they make 500 + 300 + 250
// = 1050.
it('adds up all sets of a session that trainer and client have both logged, once they are together', async () => {
  const { session, entry } = await training();
  const { database } = app.server;
  const { mainSdkService } = await app.modules();
  const [repo, sets] = ['workout_sessions', 'workout_session_sets'].map((table) =>
    mainSdkService.getOfflineRepo(table),
  );
  await app.server.goOffline();
  const logged = { workout_session_exercise_id: entry.id, status: 'completed' };
  await sets?.create({ ...logged, user_id: app.contract.clientId, volume_kg: 300 });
  await repo?.update(session.id, { total_volume_kg: 800 });
  const owner = { user_id: app.contract.clientId, company_id: app.server.companyId };
  // Written straight to the server while the app is offline, in the place of the client's phone.
  database.write('workout_session_sets', { ...owner, ...logged, volume_kg: 250 });
  database.write('workout_sessions', { id: session.id, total_volume_kg: 750 });
  await app.server.goOnline();
  await mainSdkService.drainOutbox('test');
  // The recomputation starts about two seconds after its trigger and then syncs two tables, so the
  // total can't be expected right away.
  await expect
    .poll(() => database.get('workout_sessions', session.id)?.total_volume_kg, { timeout: 20_000 })
    .toBe(1050);
});

// One set of 75 kg is changed on both sides: to 6 reps, 450 kg, in the offline app and to 7 reps,
// 525 kg, on the server.
it('keeps the total of a session in step with the version of a set that its trainer has chosen', async () => {
  const { session, entry, squat } = await training();
  const { database } = app.server;
  const { mainSdkService } = await app.modules();
  const repo = mainSdkService.getOfflineRepo('workout_session_sets');
  const total = () => database.get('workout_sessions', session.id)?.total_volume_kg;
  const performed = {
    set_number: 3,
    status: 'completed',
    actual_reps: 5,
    actual_weight_kg: 75,
    volume_kg: 375,
  };
  const of = { user_id: app.contract.clientId, workout_session_exercise_id: entry.id };
  const { id } = await app.given('workout_session_sets', { ...of, ...performed });
  await app.server.goOffline();
  await repo.update(id, { actual_reps: 6, volume_kg: 450 });
  database.write('workout_session_sets', { id, actual_reps: 7, volume_kg: 525 });
  await app.server.goOnline();
  await mainSdkService.drainOutbox('test');
  // The server's version stands at first: 500 + 525 = 1025. This must be seen before the resend
  // below, which replaces that version and with it the total.
  await expect.poll(total, { timeout: 20_000 }).toBe(1025);
  const [clash] = await app.data('listUnsentChanges');
  expect(clash).toMatchObject({ rowId: id, exerciseId: squat.id, setNumber: 3 });
  expect(await repo.resendUnsent(id)).toBe(true);
  // The trainer's version has now been sent again, so the total follows: 500 + 450 = 950.
  await expect.poll(total, { timeout: 20_000 }).toBe(950);
});

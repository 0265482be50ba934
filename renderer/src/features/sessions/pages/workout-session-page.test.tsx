/*
 * Drives the whole session page through its keyboard and buttons against an in-memory store, and
 * checks what ends up stored. openSession builds the rows of one session, serves them through
 * storeOf, renders the page and leaves the focus in the first open set's weight. The rows it
 * returns are the very objects that the store updates, so a test can read the page's writes from
 * them. A test can also change those rows directly and invalidate the cache, which stands for the
 * client logging on the phone. Writes finish late, so results are awaited with vi.waitFor.
 */
import type { PageFilter } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { WorkoutSessionPage } from './workout-session-page';

signedIn();
vi.mock('@/features/exercises/components/picker/exercise-picker-modal', () => ({
  ExercisePickerModal: ({ onSelect }: { onSelect: (pick: { exerciseId: string }) => void }) => (
    <button type="button" onClick={() => onSelect({ exerciseId: 'curl' })}>
      Curl
    </button>
  ),
}));
// The tests find fields and buttons by their English texts, such as 'Weight' and 'Log set'.
beforeAll(() => showLanguage('en'));

/**
 * Each table is optional; storeOf serves one that is left out as empty.
 */
type Rows = { readonly [E in EntityName]?: EntityRows[E][] };

/**
 * A filter's value may be one value or a list: 'entry' becomes ['entry'], and ['a', 'b'] stays as
 * it is. Only equality is checked, so a filter with another operator would be treated as equality,
 * too.
 */
const matches = (row: object, { field, value }: PageFilter) =>
  [value].flat().includes(Reflect.get(row, field));

/** A mirror that takes a moment for each write, as on a busy machine. */
function storeOf(tables: Rows) {
  const entity = (name: EntityName) => {
    // These are the caller's own arrays, not copies, which is what lets a test watch the writes. A
    // table that was not given gets a new empty array on each call of entity, so a row created
    // there is gone at the next call.
    const rows: { id: string }[] = tables[name] ?? [];
    const find = (id: string) => rows.find((row) => row.id === id);
    return {
      get: async (id: string) => ok(find(id) ?? null),
      // Rows have to pass each filter. The copy keeps a later update, which changes the stored row
      // in place, from also changing what the page already holds; the page sees the change when it
      // reads again. There is no paging, so total is the number of rows returned.
      getPageAdvanced: async ({ filters = [] }: { filters?: PageFilter[] }) => {
        const items = rows.filter((row) => filters.every((filter) => matches(row, filter)));
        return ok({ items: structuredClone(items), total: items.length });
      },
      // The id counts the rows before the new one, so with three sets the fourth becomes 'new-3'.
      // An id within the row itself would win, as the row is spread last.
      create: async (row: object) => {
        const created = { id: `new-${rows.length}`, ...row };
        rows.push(created);
        return ok(created);
      },
      update: async (id: string, updates: object) => {
        // The delay lets a test type on while the write before is still open, which is where input
        // could get lost or land in the wrong set.
        await new Promise((resolve) => setTimeout(resolve, 20));
        // Changes the stored row in place and answers with a copy. On a frozen row Object.assign
        // throws, so the promise rejects; a test uses this to make a write fail. An unknown id
        // changes a throwaway object and still counts as success.
        return ok({ ...Object.assign(find(id) ?? {}, updates) });
      },
    };
  };
  vi.stubGlobal('api', { entity });
}

/**
 * The same id links the session's entries, the plan's exercise and the key of the day's targets.
 * If one of them differed, the page could not bring the three together.
 */
const PLANNED = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';

/**
 * By default the session is in progress, with two pending sets in 'entry' and one in 'next-entry'.
 * `later` appends sets to these. Of `asked`, `set` is merged into both sets of 'entry', `exercise`
 * into the plan's row, `onItsDay` becomes the day's targets, and `swappedFrom` adds a log that
 * 'entry' replaced that exercise.
 */
async function openSession(
  session: Partial<EntityRows['workoutSessions']> = {},
  clientPersonalRecords: EntityRows['clientPersonalRecords'][] = [],
  later: EntityRows['workoutSessionSets'][] = [],
  asked: { set?: object; exercise?: object; swappedFrom?: string; onItsDay?: object } = {},
) {
  // The given fields are spread last and so replace the defaults. The second session, of the same
  // user, lies in 2099, so that it comes after the opened one whenever the tests run.
  const workoutSessions = [
    { id: 'session', status: 'in_progress', started_at: new Date().toISOString(), ...session },
    { id: 'later', user_id: session.user_id, started_at: '2099-01-01T12:00:00Z' },
  ];
  // Builds the id from entry and number, so the second set of 'entry' is 'entry-2'.
  const setOf = (workout_session_exercise_id: string, set_number: number) => ({
    id: `${workout_session_exercise_id}-${set_number}`,
    workout_session_exercise_id,
    set_number,
    status: 'pending' as const,
  });
  // The order matters to the tests: index 0 and 1 are the sets of 'entry', index 2 is that of
  // 'next-entry', and the rows of `later` follow as the same objects that the test passed in.
  const workoutSessionSets: EntityRows['workoutSessionSets'][] = [
    { ...setOf('entry', 1), ...asked.set },
    { ...setOf('entry', 2), ...asked.set },
    setOf('next-entry', 1),
    ...later,
  ];
  const entry = {
    ...{ id: 'entry', workout_session_id: 'session', exercise_id: 'squat' },
    ...{ planned_exercise_id: PLANNED, notes: 'Felt a sting' },
  };
  // The 28,000 metres are what the page is expected to show as '28 km'.
  const recording = { recording_count: 1, distance_m: 28_000, elevation_gain_m: null };
  const summary = { workout_name: 'Push' };
  const detail = { kind: 'workout_session', exercises: [], summary, recording };
  // The answer to a swap never arrives here, so a replacement stays under way until a test puts in
  // a stub that answers.
  stubBridge({
    clientActivityDetail: async () => ok(detail),
    // A server that takes its time.
    swapSessionExercise: () => new Promise(() => {}),
  });
  // Both entries of the session and the one of the later session share exercise and plan row, and
  // differ in id, session and position. The day's note and targets belong to 'kim' on 2026-03-02,
  // so a test that wants them has to give its session that user and date.
  storeOf({
    workoutSessions,
    workoutSessionExercises: [
      entry,
      { ...entry, id: 'next-entry', order_index: 1 },
      { ...entry, id: 'later-entry', workout_session_id: 'later' },
    ],
    workoutSessionSets,
    clientPersonalRecords,
    workoutExercises: [
      { id: PLANNED, exercise_id: 'squat', notes: 'Stop at a pain of 3', ...asked.exercise },
    ],
    dayOverrides: [
      {
        ...{ id: 'day', user_id: 'kim', override_date: '2026-03-02' },
        ...{ feature: 'workout', mode: 'note', note: 'Nothing overhead' },
        payload: { workout_prescriptions: { workout: { [PLANNED]: asked.onItsDay } } },
      },
    ],
    exerciseSwapLogs: asked.swappedFrom
      ? [
          {
            id: 'swap',
            workout_session_id: 'session',
            workout_session_exercise_id: 'entry',
            previous_exercise_id: asked.swappedFrom,
          },
        ]
      : [],
  });
  const { cache, wrapper } = withCache();
  render(<WorkoutSessionPage params={{ sessionId: 'session' }} />, { wrapper });
  // Once this row is there, the session, its entries and their sets have been read.
  const set = await screen.findByRole('listitem', { name: 'Set 1' });
  const weight = within(set).getByLabelText('Weight');
  // The focus is now in the weight of 'Set 1', so the tests can type with userEvent.keyboard
  // without naming a field.
  await userEvent.click(weight);
  return { sets: workoutSessionSets, weight, cache, session: workoutSessions[0] };
}

// Three sets are typed without a pause, while each write takes at least 20 ms. The third one, 40 ×
// 8, has to land in 'next-entry', as 'entry' has just two sets.
it('takes what is typed right after Enter as the next set, also of the next exercise', async () => {
  const { sets } = await openSession();
  await userEvent.keyboard('60{Tab}5{Enter}62{Tab}4{Enter}40{Tab}8{Enter}');
  const logged = (actual_weight_kg: number, actual_reps: number) =>
    expect.objectContaining({ status: 'completed', actual_weight_kg, actual_reps });
  // Comparing the whole array also proves that no set was added and that each pair of numbers
  // reached its own set.
  await vi.waitFor(() => expect(sets).toEqual([logged(60, 5), logged(62, 4), logged(40, 8)]));
});

// Set 3 is completed and set 4 pending. After the correction of set 3 to 61, the typed 62 must go
// nowhere. After sets 1 and 2 are logged, the focus has to skip set 3, so that 64 lands in set 4.
it('goes on with the next open set, but with none after a correction', async () => {
  const set = { workout_session_exercise_id: 'entry' };
  const done = { ...set, id: 'done', set_number: 3, status: 'completed' };
  const open = { ...set, id: 'open', set_number: 4, status: 'pending' };
  const { weight } = await openSession({}, [], [done, open]);
  const row = within(screen.getByRole('listitem', { name: 'Set 3' }));
  await userEvent.type(row.getByLabelText('Weight'), '61{Enter}62{Enter}');
  await userEvent.click(weight);
  await userEvent.keyboard('60{Tab}5{Enter}62{Tab}4{Enter}64{Tab}3{Enter}');
  await vi.waitFor(() => expect(open).toMatchObject({ status: 'completed', actual_weight_kg: 64 }));
  expect(done).toMatchObject({ actual_weight_kg: 61 });
});

// The row is changed behind the page's back and then read again, as when the phone has synced. The
// focus is still in the weight, but nothing was typed there yet, so the typing that follows must
// not alter the client's set.
it('leaves a set alone that the client logs before anything is typed there, until it is clicked', async () => {
  const { sets, weight, cache } = await openSession();
  Object.assign(sets[0] ?? {}, { status: 'completed', actual_weight_kg: 60 });
  await cache.invalidateQueries();
  await vi.waitFor(() => expect(weight).toHaveValue('60'));
  await userEvent.keyboard('42{ArrowUp}{Tab}5{Enter}');
  // userEvent.type clicks the field first, which makes it editable again: '60' loses its last
  // digit and gets a 1, giving 61. The missing actual_reps then shows that the 5 typed before the
  // click was dropped.
  await userEvent.type(weight, '{Backspace}1{Enter}');
  await vi.waitFor(() => expect(sets[0]).toMatchObject({ actual_weight_kg: 61 }));
  expect(sets[0]).not.toHaveProperty('actual_reps');
});

// Here 62 was typed before the client's 60 arrives, so the typed weight wins and the repetitions
// go to the same set, not to the next one.
it('takes the rest of a set that the client logs while its weight is being typed', async () => {
  const { sets, cache } = await openSession();
  await userEvent.keyboard('62');
  Object.assign(sets[0] ?? {}, { status: 'completed', actual_weight_kg: 60 });
  await cache.invalidateQueries();
  // Waits until the page shows the client's set as completed, so that the typing goes on after the
  // change has arrived and not before.
  await screen.findAllByText('Completed');
  await userEvent.keyboard('{Tab}5{Enter}');
  await vi.waitFor(() => expect(sets[0]).toMatchObject({ actual_weight_kg: 62, actual_reps: 5 }));
});

it('takes corrections by keyboard alone once the session is over', async () => {
  const set = { workout_session_exercise_id: 'entry', set_number: 3 };
  const done = { ...set, id: 'done', status: 'completed' };
  await openSession({ status: 'completed' }, [], [done]);
  const row = within(screen.getByRole('listitem', { name: 'Set 3' }));
  // Sets the focus without a click, since a click could itself open the field for corrections.
  row.getByLabelText('Weight').focus();
  await userEvent.keyboard('62{Tab}5{Enter}');
  await vi.waitFor(() => expect(done).toMatchObject({ actual_weight_kg: 62, actual_reps: 5 }));
});

// Each text comes from another place: 'Push' from the activity's summary, the two instructions
// from the plan's exercise and its set, 'Felt a sting' from the entry, 'Stopped early' from the
// session, and '28 km' from the recording.
it('tells the instructions, what the client noted of them and of the session, and how far they ran', async () => {
  const exercise = { prescription: { sets: [{ notes: 'With a spotter' }] } };
  await openSession({ notes: 'Stopped early' }, [], [], { exercise });
  const instructions = ['Stop at a pain of 3', 'With a spotter'];
  for (const told of ['Push', ...instructions, 'Felt a sting', 'Stopped early', '28 km'])
    await screen.findByText(told);
});

// User and date match the day's row, so its targets apply instead of the plan's: its note replaces
// 'Deep', and reps_min 6 with reps_max 8 is shown as '6–8' rather than the plain 8 of the stored
// set.
it('tells what the day asks of a set that is another than in the plan', async () => {
  const session = { user_id: 'kim', workout_id: 'workout', scheduled_date: '2026-03-02' };
  const exercise = { prescription: { sets: [{ notes: 'Deep' }] } };
  const onItsDay = { sets: [{ reps: 8, reps_min: 6, reps_max: 8, notes: 'Half way down' }] };
  await openSession(session, [], [], { set: { planned_reps: 8 }, exercise, onItsDay });
  await screen.findByText('Half way down');
  for (const told of ['6–8', 'Nothing overhead']) screen.getByText(told);
  expect(screen.queryByText('Deep')).toBeNull();
});

it("returns to an exercise's last set, with what was typed, when it could not be stored", async () => {
  const { sets } = await openSession();
  // Freezing the row makes the store's update reject for set 2 alone; set 1 is still stored.
  Object.freeze(sets[1]);
  await userEvent.keyboard('60{Tab}5{Enter}62{Tab}4{Enter}');
  // Enter on the last set moves on to 'next-entry', which has no second set. A row named 'Set 2'
  // therefore belongs to the exercise that could not be stored.
  const last = await screen.findByRole('listitem', { name: 'Set 2' });
  expect(within(last).getByLabelText('Weight')).toHaveValue('62');
  expect(within(last).getByLabelText('Reps')).toHaveValue('4');
  expect(within(last).getByLabelText('Reps')).toHaveFocus();
});

// '6o' holds the letter o, so the first Enter must not log the set. The 60 typed next replaces it
// in the weight, and the 5 that was already in the repetitions is kept. Set 2 stays empty, which
// shows that the focus did not move on.
it('takes what is typed after an invalid weight in its place', async () => {
  const { sets } = await openSession();
  await userEvent.keyboard('6o{Tab}5{Enter}60{Tab}{Enter}');
  const logged = { status: 'completed', actual_weight_kg: 60, actual_reps: 5 };
  await vi.waitFor(() => expect(sets[0]).toMatchObject(logged));
  expect(sets[1]).not.toHaveProperty('actual_weight_kg');
});

// A finished session still takes open sets. The volume is weight times repetitions: 60 × 5 = 300.
it('logs a set with Enter after the client has ended the session', async () => {
  const { sets } = await openSession({ status: 'completed' });
  await userEvent.keyboard('60{Tab}5{Enter}');
  await vi.waitFor(() => expect(sets[0]).toMatchObject({ status: 'completed', volume_kg: 300 }));
});

// 'next-entry' has its pending set and the completed one added here, so it reads 1/2 and still
// counts as completed, since the session is over. 'entry' has no completed set among its two and
// reads 'Not done'.
it('calls an exercise done of which a set was logged while a colleague ended the session', async () => {
  const set = { id: 'set', workout_session_exercise_id: 'next-entry', status: 'completed' };
  await openSession({ status: 'completed' }, [], [set]);
  screen.getByRole('button', { name: /0\/2 sets.*Not done$/ });
  screen.getByRole('button', { name: /1\/2 sets.*Completed$/ });
});

// The first set gives 60 × 5 = 300. The client's set adds 80 × 5 = 400, so the total has to become
// 700 without anything being typed.
it("corrects the session's volume when a set that the client logged meanwhile arrives", async () => {
  const { sets, session, cache } = await openSession();
  await userEvent.keyboard('60{Tab}5{Enter}');
  await vi.waitFor(() => expect(session).toMatchObject({ total_volume_kg: 300 }));
  Object.assign(sets[1] ?? {}, { status: 'completed', actual_weight_kg: 80, actual_reps: 5 });
  await cache.invalidateQueries();
  // The longer limit of 5 seconds leaves time for the reload and the write of the total after it.
  await vi.waitFor(() => expect(session).toMatchObject({ total_volume_kg: 700 }), 5000);
});

// In both cases the scheduled day and the start disagree on the session's place or one of them is
// missing. Either way it has to count as earlier than the session of 2099-01-01.
it.each([
  ['done ahead of its day', { scheduled_date: '2099-01-02' }],
  ['entered on a later day', { scheduled_date: '2026-03-02', started_at: null }],
])('calls the set a record that beats what was stored before a session %s', async (_, session) => {
  // The 90 kg were lifted in the later session and must not count; what has to be beaten is 60 kg
  // × 5 from 2020.
  const record = { user_id: 'kim', exercise_id: 'squat', reps_at_max: 5 };
  const set = { id: 'set', workout_session_exercise_id: 'later-entry', status: 'completed' };
  await openSession(
    { user_id: 'kim', ...session },
    [
      { ...record, id: 'older', max_weight_kg: 60, achieved_at: '2020-01-01T12:00:00Z' },
      { ...record, id: 'own', max_weight_kg: 90, achieved_at: '2099-01-01T12:00:00Z' },
    ],
    [{ ...set, actual_weight_kg: 90, actual_reps: 5 }],
  );
  // 60 × 5 just equals the older record and must not be called one. Replacing the 5 by a 6 beats
  // it at the same weight.
  await userEvent.keyboard('60{Tab}5');
  expect(screen.queryByText('Record')).toBeNull();
  await userEvent.keyboard('{Backspace}6');
  await screen.findByText('Record');
});

// The planned load of 9 in the unit 'level' was meant for 'leg-curl'. It is tried on a pending, a
// completed and a skipped set, and on a completed one that has already lost its unit.
it('neither shows nor logs the load of the exercise that another one replaces', async () => {
  const set = { planned_reps: 5, planned_weight_kg: 9, load_display_unit: 'level' };
  const entry = { id: 'phone', workout_session_exercise_id: 'entry', set_number: 3 };
  const doneOnPhone = { ...entry, ...set, load_display_unit: null, status: 'completed' };
  // The plan has followed meanwhile.
  const skipped = { ...entry, ...set, id: 'skipped', set_number: 4, status: 'skipped' };
  const others = [doneOnPhone, skipped];
  const { sets } = await openSession({}, [], others, { set, swappedFrom: 'leg-curl' });
  // The row's text is read without gaps: set number 4, planned repetitions 5, then the label and
  // unit of the weight field. A load that was still shown would stand between the 5 and 'Weight'.
  expect(screen.getByRole('listitem', { name: 'Set 4' })).toHaveTextContent(/^45Weightkg/);
  expect(screen.getByRole('listitem', { name: 'Set 1' })).toHaveTextContent(/^15Weightkg/);
  expect(screen.getByRole('listitem', { name: 'Set 3' })).toHaveTextContent(/^35Weightkg/);
  // Enter without any typing logs the plan's values: the 5 repetitions are taken over, but the
  // weight and its unit become null.
  await userEvent.keyboard('{Enter}');
  const logged = { status: 'completed', actual_reps: 5, actual_weight_kg: null };
  await vi.waitFor(() => expect(sets[0]).toMatchObject({ ...logged, load_display_unit: null }));
});

// Marking a set as a warm-up is a write that logs nothing, so the planned 90 kg must survive it,
// even though the exercise has been replaced.
it('keeps the load of a replaced exercise, which may come back, until another one is entered', async () => {
  const set = { planned_weight_kg: 90 };
  const { sets } = await openSession({}, [], [], { set, swappedFrom: 'leg-curl' });
  await userEvent.click(screen.getAllByRole('button', { name: 'Warm-up' })[0] ?? document.body);
  await vi.waitFor(() => expect(sets[0]).toMatchObject({ is_warmup: true, planned_weight_kg: 90 }));
});

// Set 1 is completed, set 2 skipped and then filled in. The swap must clear the weight of set 2
// while its repetitions stay, and must not touch the 60 kg that were lifted in set 1.
it('leaves a load that was typed, but never lifted, to the exercise it was typed for', async () => {
  const { sets } = await openSession();
  const row = screen.getByRole('listitem', { name: 'Set 2' });
  await userEvent.keyboard('60{Tab}5{Enter}');
  await userEvent.click(within(row).getByRole('button', { name: 'Skip' }));
  await userEvent.type(within(row).getByLabelText('Weight'), '62{Tab}4{Tab}');
  await vi.waitFor(() => expect(sets[1]).toMatchObject({ actual_weight_kg: 62, actual_reps: 4 }));
  // Lets the swap succeed, unlike the answer set up by openSession, which never comes.
  stubBridge({ swapSessionExercise: async () => ok({}) });
  await userEvent.click(screen.getByRole('button', { name: 'Replace exercise' }));
  await userEvent.click(screen.getByRole('button', { name: 'Curl' }));
  await vi.waitFor(() => expect(sets[1]).toMatchObject({ actual_weight_kg: null, actual_reps: 4 }));
  expect(sets[0]).toMatchObject({ actual_weight_kg: 60 });
});

// The swap stays unanswered, so the exercise remains locked for the rest of the test. The button
// is looked up anew each time, because choosing the other exercise shows another list of sets.
it('logs no set of an exercise while it is replaced, but those of the others', async () => {
  await openSession();
  const logButton = () => screen.getAllByRole('button', { name: 'Log set' })[0];
  await userEvent.click(screen.getByRole('button', { name: 'Replace exercise' }));
  await userEvent.click(screen.getByRole('button', { name: 'Curl' }));
  expect(logButton()).toBeDisabled();
  await userEvent.click(screen.getByRole('button', { name: /0\/1 set/ }));
  expect(logButton()).toBeEnabled();
});

// The plan's row now names 'leg-curl' while the entry still has 'squat', and no swap was logged.
// The 90 kg therefore still belong to the entry's exercise, but the notes in the plan are about
// the other one.
it('keeps the load of an exercise that the plan has replaced since, without its new notes', async () => {
  const set = { planned_reps: 5, planned_weight_kg: 90 };
  const { sets } = await openSession({}, [], [], { set, exercise: { exercise_id: 'leg-curl' } });
  expect(screen.queryByText('Stop at a pain of 3')).toBeNull();
  await userEvent.keyboard('{Enter}');
  const logged = { status: 'completed', actual_weight_kg: 90, planned_weight_kg: 90 };
  await vi.waitFor(() => expect(sets[0]).toMatchObject(logged));
});

// Both sets of 'entry' are completed while the entry itself carries no status, so the page has to
// judge by the sets. 'next-entry' with 0/1 must be the current one.
it('opens at the exercise that is still to be done, though the phone marks only sets as done', async () => {
  await openSession({}, [], [], { set: { status: 'completed' } });
  screen.getByRole('button', { name: /2\/2 sets.*Completed$/ });
  screen.getByRole('button', { name: /0\/1 set/, current: true });
});

// With a logged swap, 'level' belonged to the exercise that is gone, so the new set must carry no
// unit.
it.each([
  ['in the unit of the others', {}, 'level'],
  ['without the unit of the exercise that was replaced', { swappedFrom: 'leg-curl' }, undefined],
])('adds a set %s', async (_, swap, unit) => {
  const { sets } = await openSession({}, [], [], { set: { load_display_unit: 'level' }, ...swap });
  await userEvent.click(screen.getByRole('button', { name: 'Add set' }));
  // Ids starting with 'new' come from the store's create, so this waits until the added set has
  // arrived there.
  await vi.waitFor(() => expect(sets.at(-1)?.id).toMatch('new'));
  expect(sets.at(-1)?.load_display_unit).toBe(unit);
});

/*
 * Reads a client's activity through the bridge calls of a signed-in trainer's page and checks the
 * answers against rows in the test server's database, or against each other. The tests share one
 * workstation and its server, and most of them begin with the client returned by `aylin`. The
 * offline test reconnects when it finishes. The test that revokes consents does not grant them
 * again, so it stands last.
 */
import type { ActivityFeedRow, ActivityListArgs } from '@shared/activity/activity-feed';
import { sum } from '@shared/core/numbers';
import { expect, it, onTestFinished } from 'vitest';
import { ask, dataOf } from './support/bridge-calls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/**
 * Takes the first active contract found, because a client may also have rows with another status.
 * The database is read on each call, so the ids are those the server holds at that moment.
 */
function aboutClient(clientUserId: string) {
  const [contract] = trainer.server.database.find(
    'client_contracts',
    (row) => row.client_id === clientUserId && row.status === 'active',
  );
  return { clientUserId, clientContractId: String(contract?.id) };
}

const aylin = () => aboutClient(trainer.idOf('Aylin'));
/**
 * `as const` keeps 'rolling' and 28 as literal types instead of widening them to string and
 * number.
 */
const fourWeeks = () => ({ ...aylin(), period: { type: 'rolling', days: 28 } }) as const;

/**
 * Follows the cursor recursively until a page comes without one. The filters stay the same and
 * only the cursor changes, so three pages take three calls and are joined in the order they were
 * served.
 */
async function wholeFeed(args: ActivityListArgs): Promise<ActivityFeedRow[]> {
  const { rows, nextCursor: cursor } = await dataOf(trainer.page, 'clientActivityList', args);
  return [...rows, ...(cursor ? await wholeFeed({ ...args, cursor }) : [])];
}

const isEnded = (id: unknown) =>
  trainer.server.database.find(
    'workout_sessions',
    (row) => row.id === id && Boolean(row.completed_at),
  ).length > 0;

/**
 * Relies on the feed being newest first: the first ended session with at least one set done is the
 * latest one. Besides the detail it returns ready arguments for the pulse calls, with the
 * session's start and end in epoch milliseconds as the window.
 */
async function lastWorkout() {
  const rows = await wholeFeed({ ...aylin(), types: ['workout_session'] });
  const key =
    rows.find(
      (row) =>
        row.type === 'workout_session' &&
        row.payload.sets_done > 0 &&
        isEnded(row.deeplink.sessionId),
    )?.deeplink.sessionId ?? '';
  const detail = await dataOf(trainer.page, 'clientActivityDetail', {
    ...aylin(),
    type: 'workout_session',
    key,
  });
  // Narrows the union, so that the summary and exercises can be read below.
  if (detail.kind !== 'workout_session') throw new Error('No workout');
  const [fromMs, toMs] = [
    Date.parse(detail.summary?.started_at ?? ''),
    Date.parse(detail.summary?.completed_at ?? ''),
  ];
  return { detail, pulse: { ...aylin(), sessionId: key, fromMs, toMs } };
}

it('pages the feed to its end: every event once, newest first, in the language asked for', async () => {
  const rows = await wholeFeed({ ...aylin(), language: 'de' });
  // A row served on two neighbouring pages would make the set smaller than the list.
  expect(new Set(rows.map((row) => row.event_id)).size).toBe(rows.length);
  const times = rows.map((row) => row.sort_ts);
  // `toSorted` works on a copy, so `times` keeps the served order for the comparison. Events with
  // the same timestamp may stand in either order, since only the times are compared.
  expect(times).toEqual(times.toSorted().reverse());
  const diary = trainer.server.database.find(
    'nutrition_entries',
    (row) => row.user_id === aylin().clientUserId,
  );
  // A meal event bundles several diary entries: meals of 3 and 2 items must account for 5 rows. A
  // meal that is lost or counted twice breaks the sum.
  expect(sum(rows.map((row) => (row.type === 'nutrition_meal' ? row.payload.item_count : 0)))).toBe(
    diary.length,
  );
  expect(rows.map((row) => row.title)).toEqual(
    expect.arrayContaining(['Frühstück', 'Unterkörper (abgebrochen)', 'Supplemente']),
  );

  const english = await wholeFeed({ ...aylin(), language: 'en', limit: 200 });
  // Neither the language nor the page limit may change which events appear, or their order.
  expect(english.map((row) => row.event_id)).toEqual(rows.map((row) => row.event_id));
  expect(english.map((row) => row.title)).toContain('Breakfast');
  expect(english.some((row) => row.type === 'supplement_day' && row.payload.skipped > 0)).toBe(
    true,
  );
});

it("has groups that add up to the rail's figures", async () => {
  const { training, nutrition, metrics } = await dataOf(
    trainer.page,
    'clientActivityComparisonRail',
    fourWeeks(),
  );
  const { groups } = await dataOf(trainer.page, 'clientActivityPeriodGroups', fourWeeks());
  // Guards the sums below, which would also agree if everything were zero.
  expect(training.sessions.current).toBeGreaterThan(7);
  expect(sum(groups.map((group) => group.sessionsCompleted))).toBe(training.sessions.current);
  // Adding fractions in a different order can shift the last digits, so the volumes need only
  // agree closely.
  expect(sum(groups.map((group) => group.volumeKg))).toBeCloseTo(Number(training.volumeKg.current));
  expect(sum(groups.map((group) => group.kcalBasisDays))).toBe(nutrition.current.basisDays);
  // At least one group has to come from the rollup, so that the sums above cover that source too.
  expect(groups.map((group) => group.source)).toContain('weekly_rollup');
  expect(metrics[0]).toMatchObject({
    comparison: { value: { baseline: 'present' } },
    series: { length: 28 },
  });
});

it('shows what is planned and what is open', async () => {
  const { entries, consent } = await dataOf(trainer.page, 'clientActivityPlanned', aylin());
  expect(consent).toBe('granted');
  // All three cases must occur and no others; undefined stands for entries without a fulfilment.
  expect(new Set(entries.map((entry) => entry.fulfilment?.kind))).toEqual(
    new Set(['imported', 'ticked', undefined]),
  );
  const { openItems, currentPlans } = await dataOf(
    trainer.page,
    'clientActivityStatusRail',
    aylin(),
  );
  expect(openItems.unansweredSurveys).not.toEqual([]);
  expect(new Set(currentPlans.map(({ kind }) => kind)).size).toBe(4);
});

it("opens a workout with its rests, and its pulse inside the session's window", async () => {
  const { detail, pulse } = await lastWorkout();
  const rests = detail.exercises[0]?.sets.map((set) => set.derived_rest_seconds);
  // The first set has no derived rest and the next three have a number, so this passes only with
  // exactly four sets.
  expect(rests).toEqual([null, ...Array(3).fill(expect.any(Number))]);
  const curve = await dataOf(trainer.page, 'clientActivityHeartRate', pulse);
  expect(curve).toMatchObject({ availability: 'present', attribution: 'exact' });
  // The curve must start and end exactly on the session's window.
  expect([curve.readings[0]?.atMs, curve.readings.at(-1)?.atMs]).toEqual([
    pulse.fromMs,
    pulse.toMs,
  ]);
  // Asking for the moment 40 seconds after the start must give the same pulse as the second
  // reading of the curve.
  expect(
    await dataOf(trainer.page, 'clientActivityHeartRatePoint', pulse, pulse.fromMs + 40_000),
  ).toMatchObject({
    bpm: curve.readings[1]?.bpm,
  });
});

it('responds as before while offline, except for the pulse', async () => {
  const everything = () =>
    Promise.all([
      dataOf(trainer.page, 'clientActivityList', aylin()),
      dataOf(trainer.page, 'clientActivityStatusRail', aylin()),
      dataOf(trainer.page, 'clientActivityComparisonRail', fourWeeks()),
      dataOf(trainer.page, 'clientActivityMetricDetail', { ...aylin(), metricKey: 'body_weight' }),
    ]);
  // Both are fetched while still online: the answers to compare with, and the arguments for the
  // pulse call.
  const [before, { pulse }] = [await everything(), await lastWorkout()];
  // Makes sure that the offline comparison has real figures to compare.
  expect(before[3].keys[0]?.daily.length).toBeGreaterThan(10);
  await trainer.server.goOffline();
  onTestFinished(() => trainer.server.goOnline());
  expect(await everything()).toEqual(before);
  // `ask` gives the whole answer with its success flag, so the refusal itself can be compared.
  expect(await ask(trainer.page, 'clientActivityHeartRate', pulse)).toEqual({
    success: false,
    error: 'Pulse transport unavailable',
  });
});

it("withholds what a client withdraws, and keeps the other clients' figures", async () => {
  const { database } = trainer.server;
  const { clientUserId } = aylin();
  // Any session of somebody else will do; its owner becomes the client whose figures must not
  // change.
  const [session] = database.find('workout_sessions', (row) => row.user_id !== clientUserId);
  const other = () =>
    wholeFeed({
      ...aboutClient(String(session?.user_id)),
      types: ['workout_session', 'nutrition_meal'],
    });
  const steps = () =>
    dataOf(trainer.page, 'clientActivityMetricDetail', { clientUserId, metricKey: 'steps' });
  const bands = () =>
    dataOf(trainer.page, 'clientActivityMetricBands', {
      clientUserId,
      metricKeys: ['steps', 'body_weight'],
    });
  const [before, { pulse }] = [await other(), await lastWorkout()];
  expect(before.some((row) => row.type === 'workout_session' && row.payload.pr_count > 0)).toBe(
    true,
  );
  expect((await steps()).keys[0]?.daily.length).toBeGreaterThan(80);
  // The answers follow the order of the requested keys: steps first, then body weight.
  expect((await bands()).keys).toMatchObject([
    { placement: expect.any(String) },
    { value: expect.any(Number) },
  ]);

  for (const { id, category } of database.find(
    'health_data_consent',
    (row) => row.user_id === clientUserId,
  )) {
    // Consent for 'body' stays, so the bands must withhold steps and still show body weight in the
    // same answer.
    if (category !== 'body')
      database.write('health_data_consent', { id, revoked_at: new Date().toISOString() });
  }
  // The revocation is written straight to the server's database, so the page is asked repeatedly
  // until its answer reflects it.
  await expect
    .poll(() => dataOf(trainer.page, 'clientActivityPlanned', aylin()))
    .toMatchObject({
      consent: 'withheld',
    });
  await expect.poll(steps).toMatchObject({ withheld: true, consent: 'notShared', keys: [] });
  await expect.poll(bands).toMatchObject({
    keys: [{ withheld: true, value: null }, { withheld: false }],
  });
  // Uses the arguments gathered before the withdrawal, so the same request that was valid then is
  // now answered without readings.
  await expect
    .poll(() => dataOf(trainer.page, 'clientActivityHeartRate', pulse))
    .toMatchObject({
      availability: 'withheld',
      readings: [],
    });
  // Compared only after the polls have shown that the withdrawal took effect; earlier, equal
  // figures would prove nothing.
  expect(await other()).toEqual(before);
});

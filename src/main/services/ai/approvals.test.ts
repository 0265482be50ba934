/*
 * Follows proposals from their preparation over the approval to the end of their operation, and
 * checks both the status and the rows. A test typically prepares a change, then alters the server,
 * the grant or the process, and approves only after that. An approval that succeeds gives
 * `sync_pending`, as the rows are then only in the mirror; `completed` follows once the server has
 * them. The fixtures `ai` and `app` serve all tests, so faults and spies must be taken back after
 * each.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { Refusal } from '../../../../demo/http/refusal';
import { matchesRow } from './server-fields';
import { expiredAndPruned, migrated } from './state/transitions';
import { eachAssistant } from './testing/each-assistant';

const ai = eachAssistant();
const { app } = ai;
// Also runs after a failed test, so that a replaced `execute` or `storeRows` doesn't reach the
// next one.
afterEach(() => vi.restoreAllMocks());

const PUSH = 'POST /api/v1/sync/batch';
const PROFILE = 'GET /api/v2/staff/clients/:contractId/profile';
/**
 * A passing outage, unlike a refusal such as `validation_error`, which ends an operation as
 * failed.
 */
const unavailable = () => {
  throw new Refusal(503, 'UNAVAILABLE', 'Down');
};

const proposeNote = () => ai.propose('note', { body: 'Knie beobachten' });
/**
 * Two items, so that a run could stop between them.
 */
const proposeTwoHabits = () => ai.propose('habits', { items: [{ name: 'A' }, { name: 'B' }] });
const isMirrored = async (table: string, id: unknown) =>
  (await app.mirrored(table)).some((row) => row.id === id);

/**
 * Returns the id for looking at the database, and the reference by which a proposal names its
 * target.
 */
async function givenNote() {
  const { id } = await app.given('client_notes', {
    user_id: app.contract.clientId,
    content: 'Alt',
  });
  return { id, ref: await ai.ref('notes', 'client_notes', id) };
}

it('writes nothing before the approval, and once after it', async () => {
  const { id, proposal_id, revision, steps, approve } = await proposeNote();
  // The assistant's request only leads to the operation; the row is still missing afterwards.
  expect(await ai.tool('qv_request_apply', { proposal_id, revision })).toMatchObject({
    operation_id: id,
  });
  expect(await isMirrored('client_notes', steps[0]?.id)).toBe(false);
  // Passes the proposal's id where its revision belongs: an approval must name exactly what was
  // shown.
  await expect(ai.service.approve(id, proposal_id)).rejects.toMatchObject({
    code: 'approval_expired',
  });

  // Both start before either has finished. The first takes the operation, so the second finds
  // nothing left to approve.
  expect(await Promise.allSettled([approve(), approve()])).toMatchObject([
    { value: { status: 'sync_pending' } },
    { reason: { code: 'approval_expired' } },
  ]);
  expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
  expect(app.server.database.live('client_notes', steps[0]?.id)).toMatchObject({
    content: 'Knie beobachten',
    user_id: app.contract.clientId,
  });
});

it('replaces an open proposal by its correction, which the trainer is asked about anew', async () => {
  const first = await proposeNote();
  const correct = (proposal_id: string) =>
    ai.tool('qv_prepare_action', {
      proposal_id,
      action: 'task',
      payload: { title: 'Freitag' },
      rationale: 'Test',
    });
  const corrected = await correct(first.proposal_id);
  expect(corrected).toMatchObject({ proposal_id: first.proposal_id, state: 'draft' });
  // The correction keeps the proposal's id but has a new revision, so the old approval no longer
  // fits.
  await expect(first.approve()).rejects.toMatchObject({ code: 'approval_expired' });
  const { proposals, operations } = ai.service.state();
  // The one-element list also proves that the earlier version is gone, since `toMatchObject`
  // compares the length of arrays.
  expect(proposals.filter(({ id }) => id === first.proposal_id)).toMatchObject([
    { action: 'task', revision: corrected.revision },
  ]);
  expect(operations.some(({ id }) => id === first.id)).toBe(false);

  const approved = await proposeNote();
  // Once approved, a proposal can't be corrected any more.
  await approved.approve();
  await expect(correct(approved.proposal_id)).rejects.toThrow('approval_expired');
});

it('does not write what was rejected during the server check', async () => {
  const { id, steps, approve } = await proposeNote();
  // Taken before the spy is set, so that the replacement can still ask the real server check.
  const { verifyClient } = ai.service.deps;
  // Rejects inside the wait for the server. A status that was checked only before the wait would
  // let the write through.
  vi.spyOn(ai.service.deps, 'verifyClient').mockImplementationOnce((ctx) => {
    ai.service.reject(id);
    return verifyClient(ctx);
  });
  await expect(approve()).rejects.toMatchObject({ code: 'approval_expired' });
  expect(ai.operation(id)?.status).toBe('rejected');
  expect(await isMirrored('client_notes', steps[0]?.id)).toBe(false);
});

it('keeps waiting while the server is unreachable, also over a restart', async () => {
  const { id, approve } = await ai.propose('note', { body: 'Neu' }, (await givenNote()).ref);
  // Only the profile request fails, which the approval needs for its check of the client.
  const restore = app.server.answers.set(PROFILE, unavailable);
  await expect(approve()).rejects.toThrow();
  // A check that couldn't be made decides nothing, so the same approval works later.
  expect(ai.operation(id)?.status).toBe('awaiting_approval');
  restore();
  await ai.startService();
  expect(await approve()).toMatchObject({ status: 'sync_pending' });
});

it.each([
  ['a new grant', () => ai.grant()],
  ['revoking', () => ai.service.revoke(ai.connectionId)],
])('%s rejects what waits', async (_, change) => {
  const { id, approve } = await proposeNote();
  await change();
  expect(ai.operation(id)).toMatchObject({ status: 'rejected', error: 'scope_changed' });
  await expect(approve()).rejects.toMatchObject({ code: 'approval_expired' });
});

it('follows an approved change to its end after its connection was revoked', async () => {
  const { id, approve } = await proposeNote();
  await approve();
  // The operation is already `sync_pending`. Revoking discards only open proposals, so this one is
  // still followed, unlike those in the test above.
  ai.service.revoke(ai.connectionId);
  expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
});

it('is completed although the trainer has gone on editing before anybody looked', async () => {
  const { database } = app.server;
  const note = await givenNote();
  // One note to be edited after its creation, one to be deleted after it, and an existing one to
  // be edited after its change.
  const [created, removed, changed] = [
    await proposeNote(),
    await proposeNote(),
    await ai.propose('note', { body: 'Neu' }, note.ref),
  ];
  const ids = [created.steps[0]?.id, removed.steps[0]?.id, note.id].map(String);
  for (const { approve } of [created, removed, changed]) await approve();
  // Watches the server's database instead of asking for the operations, because the test needs
  // them unobserved until the rows have changed again. The existing note says "Alt" until "Neu"
  // arrives.
  await vi.waitUntil(
    () => ids.every((id) => /Knie|Neu/.test(String(database.live('client_notes', id)?.content))),
    15_000,
  );
  const [createdId, removedId] = ids;
  // From here on no row matches what was approved, so a mere comparison with the current values
  // would miss that the writes succeeded.
  for (const id of [createdId, note.id]) database.write('client_notes', { id, content: 'Später' });
  database.write('client_notes', { id: removedId, deleted_at: new Date().toISOString() });
  for (const { id } of [created, removed, changed])
    expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
});

it('fails when the server refuses the write', async () => {
  const note = await givenNote();
  const { id, approve } = await ai.propose('note', { body: 'Neu' }, note.ref);
  const { database } = app.server;
  const { execute } = ai.service.deps;
  // The note goes to somebody out of reach between the last check and the push.
  vi.spyOn(ai.service.deps, 'execute').mockImplementation((proposal, authorize, settle) => {
    // Moves the note after the authorization has passed. The local write therefore goes ahead, and
    // only the push can be refused.
    const authorizeAndMove = () => {
      const ctx = authorize();
      database.write('client_notes', { id: note.id, user_id: app.server.account('owner').userId });
      return ctx;
    };
    return execute(proposal, authorizeAndMove, settle);
  });
  // Doesn't reject, as the refusal arrives later with the push.
  await approve();
  expect(await ai.settled(id)).toMatchObject({ status: 'failed', error: 'sync_rejected' });
});

const lock = () => app.main.desktop.power.emit('lock');

/**
 * Consent that was given and then revoked. The sharing state is derived from the mirrored consents
 * in a step of its own.
 */
async function withhold(category: string) {
  const { healthErasureState } = await import('../persistence/health/erasure-state');
  await app.given('health_data_consent', {
    ...{ user_id: app.contract.clientId, category },
    ...{ granted_at: '2026-01-01T00:00:00.000Z', revoked_at: '2026-02-01T00:00:00.000Z' },
  });
  const { userId } = app.server.account('trainer');
  const consents = await app.mirrored('health_data_consent');
  healthErasureState.reconcileSharing(userId, app.server.companyId, consents);
}

// Closing the client or locking the screen doesn't take back an approval, but a changed grant
// does: granting only habits stops even a change of habits. The first two columns serve the title
// alone.
it.each([
  ['finishes', 'the assistant closes its client', () => ai.tool('qv_close_client'), 'sync_pending'],
  ['finishes', 'the screen is locked', lock, 'sync_pending'],
  ['stops', 'less is granted', () => ai.grant(['habits']), 'failed'],
  ['stops', 'the connection is revoked', () => ai.service.revoke(ai.connectionId), 'failed'],
  ['stops', 'the client withholds more', () => withhold('sleep'), 'partial'],
])('%s a run when %s', async (_, __, interrupt, status) => {
  const release = (await import('./identity')).followScreenLock();
  onTestFinished(release);
  const { steps, approve } = await proposeTwoHabits();
  const { execute } = ai.service.deps;
  // Interrupts after the approval was accepted and before `execute` asks for authorization again.
  vi.spyOn(ai.service.deps, 'execute').mockImplementationOnce(async (...args) => {
    await interrupt();
    return execute(...args);
  });
  expect(await approve()).toMatchObject({ status });
  // Holds for both habits: a run that was stopped must not leave one of them behind.
  for (const { id } of steps)
    expect(await isMirrored('habits', id)).toBe(status === 'sync_pending');
});

/**
 * Functions, so that each use can choose its own names.
 */
const PLANS = {
  supplement_plan: (name: string) => ({
    items: ['Zink', 'Eisen'].map((each) => ({ name: each + name, amount: 1, unit: 'capsules' })),
  }),
  // It takes the place of another.
  nutrition_plan: (name: string) => ({ name, data: { calories: 2000 } }),
};

it.each([
  ['supplement_plan', 'the disk refuses a write', false],
  ['supplement_plan', 'the process ends', true],
  ['nutrition_plan', 'the disk refuses a write', false],
  ['nutrition_plan', 'the process ends', true],
] as const)('writes a %s whole or not at all, wherever %s', async (action, _, isOver) => {
  const { mainSdkService, sdkStorage } = await app.modules();
  // Gives the nutrition plans of the loop an active predecessor to replace.
  await ai.apply('nutrition_plan', PLANS.nutrition_plan('Läuft'));
  // The one before it goes off on the server only now.
  await mainSdkService.getOfflineRepo('nutrition_plans').flushPendingChanges();
  // Bound to the storage, because the spy calls it as a plain function.
  const store = sdkStorage.storeRows.bind(sdkStorage);
  const outcomes = new Set<unknown>();
  // Moves the failure one write further each round: with `last` 0 the first write fails, with 1
  // the second. The loop ends when the run needs no more than `last` writes, so every position has
  // been tried.
  for (let last = 0; !outcomes.has('sync_pending'); last++) {
    const { id, steps, approve } = await ai.propose(action, PLANS[action](` ${isOver}`));
    let writes = 0;
    const disk = vi.spyOn(sdkStorage, 'storeRows').mockImplementation((...rows) => {
      writes++;
      // With `last` 1, a refusing disk fails write 2 and accepts write 3, so that the failure can
      // still be recorded. After the end of the process, 2 and 3 both fail.
      if (isOver ? writes > last : writes === last + 1) throw new Error('disk I/O error');
      store(...rows);
    });
    await approve().catch(() => {});
    disk.mockRestore();
    // The new service finds only what reached the disk and has to clean up from that.
    if (isOver) await ai.startService();

    const { status = '' } = ai.operation(id) ?? {};
    outcomes.add(status);
    const isWritten = status === 'sync_pending';
    // A step without `targetId` creates its record under its own id. The inner `id` hides that of
    // the operation.
    for (const { table, id, targetId = id, values } of steps) {
      const row = sdkStorage.getRawRowById(table, targetId);
      // For a step that changes an existing row, the row is there in any case; what counts is
      // whether it has the new values.
      expect(row !== null && matchesRow(table, values, row)).toBe(isWritten);
      // A change left in the queue would still reach the server later, although the run was
      // undone.
      if (!isWritten) expect(mainSdkService.getOfflineRepo(table).getPendingCount()).toBe(0);
    }
    if (isWritten) expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
    if (isOver) await ai.grant();
  }
  // A single disk error is caught and recorded as a failure. If no further write succeeds, the
  // restart finds an interrupted run, which becomes `partial`.
  const stopped = isOver ? 'partial' : 'failed';
  // A Set keeps the order of first insertion, so this also checks that the outcomes follow each
  // other as the failure moves back.
  expect([...outcomes]).toEqual(['awaiting_approval', stopped, 'sync_pending']);
});

it.each([
  ['the contract', {}],
  ['a phone', { client_contract_id: null }],
])(
  'leaves the client the nutrition plan of %s if the server refuses the new one',
  async (...at) => {
    const { id: client_contract_id, clientId: user_id } = app.contract;
    // Switches off the plans of earlier tests, so that `former` is the only active one.
    for (const { id } of app.server.database.find('nutrition_plans'))
      app.server.database.write('nutrition_plans', { id, is_active: false });
    // The overrides come last, so the null of the second case replaces the contract's id.
    const plan = { user_id, client_contract_id, is_active: true, ...at[1] };
    const former = await app.given('nutrition_plans', plan);
    const { id, approve } = await ai.propose('nutrition_plan', PLANS.nutrition_plan('Neu'));
    app.server.mutations.next('nutrition_plans', { code: 'validation_error', message: 'Too long' });
    await approve();
    expect(await ai.settled(id)).toMatchObject({ status: 'failed', error: 'sync_rejected' });
    const plans = await app.mirrored('nutrition_plans');
    // The exact list shows both that the new plan isn't active and that the former one is.
    expect(plans.filter(({ is_active }) => is_active).map((each) => each.id)).toEqual([former.id]);
  },
);

it("switches off a former contract's nutrition plan only if the preview has named it", async () => {
  const { clientId: client_id } = app.contract;
  const contract = await app.given('client_contracts', { client_id, end_date: '2020-06-01' });
  const given = () =>
    app.given('nutrition_plans', { client_contract_id: contract.id, is_active: true });
  // Exists before the proposal, so the preview has a step that switches it off.
  const { id } = await given();
  const { steps, approve } = await ai.propose('nutrition_plan', PLANS.nutrition_plan('Neu'));
  expect(steps.map(({ targetId }) => targetId)).toContain(id);
  // Added after the preview, so the trainer hasn't seen it. The whole approval fails rather than
  // switching it off unasked.
  await given();
  expect(await approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
});

it('never repeats a run that the end of the process interrupted', async () => {
  const { id, approve } = await proposeNote();
  // Never settles, so the operation stays at `running` as if the process had ended in the middle.
  vi.spyOn(ai.service.deps, 'execute').mockReturnValue(new Promise(() => {}));
  void approve();
  await vi.waitUntil(() => ai.operation(id)?.status === 'running', 15_000);
  await ai.startService();
  // Nobody can tell how far the run got, so it is neither repeated nor called failed.
  expect(ai.operation(id)).toMatchObject({
    status: 'partial',
    error: 'interrupted_acknowledgement_unknown',
  });
  await expect(approve()).rejects.toMatchObject({ code: 'approval_expired' });
});

it("doesn't overwrite what changed on the server since it was read or previewed", async () => {
  const note = await givenNote();
  const { approve, proposal_id } = await ai.propose('note', { body: 'Neu' }, note.ref);
  // Written on the server alone, so the check has to ask there and can't rely on the mirror.
  app.server.database.write('client_notes', { id: note.id, content: 'Von einer Kollegin' });
  expect(await approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
  // It waits for nobody.
  expect(await ai.tool('qv_get_proposal', { proposal_id })).toMatchObject({ state: 'discarded' });
  // The reference belongs to the version that was read, so even a new proposal needs a new reading
  // first.
  await expect(ai.propose('note', { body: 'Neu' }, note.ref)).rejects.toThrow('version_conflict');
});

it('changes a goal whose client has weighed in since, but not what a colleague has changed', async () => {
  const figures = { title: 'Abnehmen', category: 'progress', target_value: 80, unit: 'kg' };
  const stored = { ...figures, start_value: 90, entry_date: '2026-12-01', deadline: '2027-06-01' };
  const { clientId: user_id } = app.contract;
  const { id } = await app.given('client_goals', { ...stored, user_id, current_value: 88 });
  const propose = async (deadline: string) =>
    ai.propose('goals', { deadline }, await ai.ref('goals', 'client_goals', id));
  const since = (change: UnknownRecord) =>
    app.server.database.write('client_goals', { id, ...change });

  // Both are prepared on the same version, with the deadline 2027-06-01 and the current value 88.
  const [first, second] = [await propose('2027-09-01'), await propose('2027-10-01')];
  since({ current_value: 87 });
  await first.approve();
  expect(await ai.settled(first.id)).toMatchObject({ status: 'completed' });
  // Still 87: the approved change of the deadline didn't put back the 88 it was prepared with.
  expect(app.server.database.live('client_goals', id)).toMatchObject({ current_value: 87 });
  // The first approval moved the deadline to 2027-09-01, which is not what this proposal was based
  // on.
  expect(await second.approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });

  const remove = async () =>
    ai.propose('record_delete', {}, await ai.ref('goals', 'client_goals', id));
  const outdated = await remove();
  // A deletion is judged in the same way: the target going from 80 to 75 stops it, while the later
  // weigh-in from 87 to 86 doesn't.
  since({ target_value: 75, title: 'Siehe https://raum.test/?token=a1' });
  expect(await outdated.approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
  const removal = await remove();
  since({ current_value: 86 });
  expect(await removal.approve()).toMatchObject({ error: null });
});

it('settles a measurement that the client withholds once it has arrived', async () => {
  await withhold('body');
  const entry = { metric_key: 'body_weight', value: 81, measured_at: '2026-03-01T08:00:00Z' };
  const { id, steps, approve } = await ai.propose('metric_entry', entry);
  await approve();
  expect(await ai.settled(id)).toMatchObject({ status: 'completed' });
  expect(app.server.database.live('metric_entries', steps[0]?.id)).toBeDefined();
});

it('expires open proposals, and forgets settled ones after 30 days', async () => {
  const [waiting, pending] = [await proposeNote(), await proposeNote()];
  await pending.approve();
  const state = ai.service.state();
  // The time is passed in, so neither the clock nor the stored state changes.
  const after = (days: number) => expiredAndPruned(state, Date.now() + days * DAY_MS).operations;
  const find = (operations: typeof state.operations, { id }: { id: string }) =>
    operations.find((each) => each.id === id);
  // Open after 3 days, expired after 4, gone after 31.
  expect(find(after(3), waiting)?.status).toBe('awaiting_approval');
  expect(find(after(4), waiting)).toMatchObject({ status: 'rejected', error: 'approval_expired' });
  expect(find(after(31), waiting)).toBeUndefined();
  // Age doesn't remove an operation whose outcome on the server is still open.
  expect(find(after(31), pending)?.status).toBe('sync_pending');

  const proposals = state.proposals.map((each) => ({ ...each, executionVersion: 2 }));
  // Hands back each proposal's own policy version, so that only the altered `executionVersion` can
  // be the reason for the rejection.
  const { operations } = migrated({ ...state, proposals }, (each) => each.policyVersion);
  expect(find(operations, waiting)?.error).toBe('implementation_changed');
});

it('applies two changes of one record one after the other although the server is slow', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const { id } = await app.given('workout_plans', { user_id, client_contract_id });
  const plan = await ai.ref('workout_plans', 'workout_plans', id);
  // Both proposals start from the same reading but change different fields, so the first mustn't
  // make the second outdated.
  const named = await ai.propose('workout_plan', { name: 'Kraft' }, plan);
  const noted = await ai.propose('workout_plan', { notes: 'Langsam' }, plan);
  // Holds back each push, so that the second approval comes while the first change may still be on
  // its way.
  onTestFinished(app.server.faults.always('POST /api/v1/sync/batch', { before: 300 }));
  for (const { approve } of [named, noted]) expect(await approve()).toMatchObject({ error: null });
});

it("doesn't overwrite the trainer's own unsent edits", async () => {
  const { mainSdkService } = await app.modules();
  const { id: client_contract_id } = app.contract;
  const note = await givenNote();
  const update = await ai.propose('note', { body: 'Neu' }, note.ref);
  const removal = await ai.propose('record_delete', {}, note.ref);
  for (const plan of app.server.database.find('nutrition_plans'))
    app.server.database.write('nutrition_plans', { id: plan.id, is_active: false });
  const activation = await ai.propose('nutrition_plan', { name: 'Neu', data: { calories: 2000 } });

  // Set only after the proposals are prepared. From now on the trainer's edits stay in the queue,
  // and the server can't know of the conflict.
  onTestFinished(app.server.answers.set(PUSH, unavailable));
  await mainSdkService.getOfflineRepo('client_notes').update(note.id, { content: 'Im Zug' });
  // An active plan that the preview of `activation` couldn't name.
  await mainSdkService
    .getOfflineRepo('nutrition_plans')
    .create({ client_contract_id, is_active: true });
  for (const { approve } of [update, removal, activation])
    expect(await approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
});

it('writes nothing of a change that an edit which still waits to be sent stops halfway', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const plan = await app.given('workout_plans', { user_id, client_contract_id });
  const day = await app.given('workouts', { user_id, workout_plan_id: plan.id });
  const [squat, press] = [await app.given('exercises', {}), await app.given('exercises', {})];
  const workout_id = day.id;
  const entry = { user_id, workout_id, exercise_id: squat.id, prescription: { sets: [{}] } };
  const { id } = await app.given('workout_exercises', entry);
  await ai.read('workout_plans');

  onTestFinished(app.server.answers.set(PUSH, unavailable));
  const { mainSdkService } = await app.modules();
  // The waiting edit concerns the very entry that the proposal exchanges.
  await mainSdkService.getOfflineRepo('workout_exercises').update(id, { notes: 'Tiefer' });
  const exercise_ref = await ai.libraryRef('exercises', press.id);
  const exchange = { exercise_ref, prescription: { sets: [{ reps: 8 }] } };
  const target = await ai.ref('workout_plans', 'workout_exercises', id);
  const { approve } = await ai.propose('workout_entry', exchange, target);
  expect(await approve()).toMatchObject({ status: 'failed', error: 'version_conflict' });
  const entries = await app.mirrored('workout_exercises');
  // Expects the old entry alone; a new one with the other exercise beside it would be half of the
  // exchange.
  expect(entries.filter((row) => row.workout_id === workout_id)).toMatchObject([{ id }]);
});

// The last test: the client's rows leave the mirror, too.
it('forgets what was granted and prepared for a client whom the trainer has lost', async () => {
  await proposeNote();
  const { purgeClientScope } = await import('../persistence/scope/scope-purge');
  const { actorId } = ai.service.deps.identity();
  // `Array.from` draws the purge to its end before the state is looked at.
  Array.from(purgeClientScope(app.contract.clientId, actorId, [], () => {}));
  expect(ai.service.state()).toMatchObject({ grants: [], proposals: [], operations: [] });
  // The connection is still active, but the context was closed with the client, and `context`
  // checks that before the grant.
  await expect(ai.read('notes')).rejects.toThrow('context_expired');
});

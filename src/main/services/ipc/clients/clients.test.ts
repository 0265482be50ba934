/*
 * Exercises the client channels as a company owner against a test server: preparing clients,
 * dashboard presets, groups, habits, phases and exercise metrics. The tests share staff and use it
 * from two sides: staff.ask and staff.data go through the app, while staff.write and
 * staff.app.server set up or inspect the server. Several cases need a gap between the two, made by
 * cutting the sync push, holding fresh rows back or shrinking pages. Such settings are put back
 * within the test, so that they do not reach the next one.
 */
import { randomUUID } from 'node:crypto';
import { truncateSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { staffSession } from '@main/testing/staff-session';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished, vi } from 'vitest';

const staff = staffSession('owner');
const PUSH = 'POST /api/v1/sync/batch';

it('prepares a client once, however often it is asked at the same time', async () => {
  const prepare = (email: string) =>
    staff.ask('clients:prepare', { company_id: staff.companyId, email });
  // The two addresses differ in case and a leading space but count as one, so the second call
  // meets the first still under way and gets 409.
  expect(
    await Promise.all([prepare('neu@mail.example'), prepare(' NEU@mail.example')]),
  ).toMatchObject([
    { data: { new_user: true, roster_synced: true } },
    { status: 409, code: 'CLIENT_PREPARATION_PENDING' },
  ]);
  expect(staff.app.server.journal.of('POST /api/v1/clients/pre-create')).toHaveLength(1);
  expect(await staff.data('clients:getRoster', { search: 'neu@' })).toMatchObject({ total: 1 });
  expect(await prepare('neu@mail')).toMatchObject({ code: 'VAL_INVALID_REQUEST' });
  expect(
    await staff.ask('clients:prepare', { company_id: randomUUID(), email: 'a@b.c' }),
  ).toMatchObject({
    error: 'Failed to prepare client: Not authorized for this company',
    status: 403,
  });
});

it('succeeds while the server still holds the prepared client back', async () => {
  const settings = staff.app.server.pulls;
  // Fresh rows are held back for 15 seconds, so the client gets created but is not in the pull
  // yet, and roster_synced is false.
  settings.watermarkMs = 15_000;
  const input = { company_id: staff.companyId, email: 'spaeter@mail.example' };
  const { user_id, contract_id, roster_synced } = await staff.data('clients:prepare', input);
  // Has to be 0 before the refresh, which could not find the client otherwise.
  settings.watermarkMs = 0;
  expect(roster_synced).toBe(false);
  const prepared = { company_id: staff.companyId, user_id, contract_id };
  expect(await staff.data('clients:refreshPrepared', prepared)).toEqual({ roster_synced: true });
});

it('reads a saved or reset preset back at once', async () => {
  const { id, client_id } = staff.contract();
  const read = () => staff.data('clientDashboardSettings:get', client_id);
  // visible is the string 'true' and not a boolean, so it comes back as false; locked is a real
  // true and stays.
  await staff.data('clientDashboardSettings:save', id, [
    { id: 'sleep', visible: 'true', locked: true },
  ]);
  expect(await read()).toEqual({
    cards: [{ id: 'sleep', visible: false, locked: true }],
    configured: true,
  });
  // Two cards with the same id make the whole request invalid.
  expect(
    await staff.ask('clientDashboardSettings:save', id, [{ id: 'a' }, { id: 'a' }]),
  ).toMatchObject({
    code: 'VAL_INVALID_REQUEST',
    error: 'Invalid request',
  });
  await staff.data('clientDashboardSettings:reset', id);
  // configured is what tells a reset preset from a saved one.
  expect(await read()).toEqual({ cards: [], configured: false });
});

it('assigns a group only after the group has reached the server', async () => {
  const { faults, syncRows } = staff.app.server;
  const { client_id } = staff.contract();
  // The push is cut until goOnline is called, so the new group exists only on this side and the
  // first assignment is refused.
  const goOnline = faults.always(PUSH, { before: 'cut' });
  const { id } = await (await staff.repository('client_groups')).create({
    name: 'Neu',
    abbreviation: 'NE',
  });
  expect(await staff.ask('clientGroups:assign', client_id, id)).toEqual({
    success: false,
    error: 'Group changes are still syncing. Please try again.',
  });
  goOnline();
  // Membership rows are left out of the sync, so the abbreviation in the roster cannot come from a
  // pulled row.
  syncRows.leaveOut = new Set(['client_group_memberships']);
  // Registered as a hook, so the setting is put back even if an expectation below fails.
  onTestFinished(() => {
    syncRows.leaveOut = new Set();
  });
  await staff.data('clientGroups:assign', client_id, id);
  const { items } = await staff.data('clients:getRoster');
  expect(items).toContainEqual(expect.objectContaining({ id: client_id, groupAbbreviation: 'NE' }));
});

it("uploads a group's picture that the user chose, up to the limit", async () => {
  const { id } = staff.write('client_groups', { name: 'Bild' });
  // The name has a quote in it and an upper-case extension, and the picture still has to arrive as
  // image/png.
  const path = join(temporaryFolder(), 'a"b.PNG');
  writeFileSync(path, 'picture');
  const upload = () => staff.ask('clientGroups:uploadImage', id, path);
  expect(await upload()).toMatchObject({ error: 'File path was not chosen in a file dialog' });
  // The upload accepts this path only after the file dialog has returned it, which is why the same
  // call failed before.
  staff.app.desktop.dialogs.opened.push([path]);
  await staff.ask('file-storage:select-file');
  const { image_url } = await staff.data('clientGroups:uploadImage', id, path);
  expect(await staff.data('clientGroups:get', id)).toMatchObject({ image_url });
  expect(staff.app.server.files.get(String(image_url).split('/').at(-1))?.type).toBe('image/png');
  // Grows the file to 10,485,761 bytes, one more than 10 MiB.
  truncateSync(path, 10 * 2 ** 20 + 1);
  expect(await upload()).toMatchObject({ error: 'Image is too large. Maximum is 10 MiB.' });
});

it('carries habits into a phase that was only just created', async () => {
  const user_id = staff.contract().client_id;
  const from = staff.write('phases', { user_id, name: 'Alt' });
  const [kept, left] = ['Wasser', 'Schritte'].map((name) =>
    staff.write('habits', { user_id, name, phase_id: from.id }),
  );
  // Created through the repository and not on the server, so the rollover has to get the phase
  // there before it can refer to it.
  const to = await (await staff.repository('phases')).create({ user_id, name: 'Neu' });
  await staff.data('phases:rolloverHabits', {
    clientId: user_id,
    fromPhaseId: from.id,
    toPhaseId: to.id,
    habitIds: [kept?.id],
  });
  // Wasser is listed in habitIds and moves to the new phase; Schritte is not and gets archived.
  expect(await staff.data('habits:get', kept?.id)).toMatchObject({ phase_id: to.id });
  expect(await staff.data('habits:get', left?.id)).toMatchObject({
    archived_at: expect.any(String),
  });
});

it("finds a client's metric overrides on all pages, and tells a stale exercise apart", async () => {
  const settings = staff.app.server.pulls;
  const { id: clientContractId, client_id: clientUserId } = staff.contract();
  const [first, second] = ['A', 'B'].map((name) => staff.write('exercises', { name }));
  for (const exerciseId of [first?.id, second?.id]) {
    await staff.data('exerciseMetricOverrides:upsertForClient', {
      clientContractId,
      exerciseId,
      metrics: [],
    });
  }
  // One row per page puts the two overrides on separate pages, so a lookup that stopped after the
  // first page would miss the one for B.
  settings.largestPage = 1;
  const found = await staff.data('exerciseMetricOverrides:getForClientExercise', {
    clientUserId,
    exerciseId: second?.id,
  });
  const all = await staff.ask('exerciseMetricOverrides:listForClient', clientUserId);
  settings.largestPage = 1000;
  expect(found).toMatchObject({ exercise_id: second?.id, j_metrics_schema: { metrics: [] } });
  expect(all).toMatchObject({
    data: [{ exercise_id: first?.id }, { exercise_id: second?.id }],
  });

  const metricsSchema = { metrics: ['reps'] };
  const patch = { exerciseId: first?.id, metricsSchema, expectedUpdatedAt: first?.updated_at };
  await (await staff.repository('exercises')).pullFromServer();
  // The changed row is held back from pulls, so the read below shows the new metrics and time only
  // if the save itself has put them into the mirror.
  settings.watermarkMs = 15_000;
  const saved = await staff.ask('exercises:patchMetricsSchema', patch);
  expect(saved).toEqual({ success: true, newUpdatedAt: expect.any(String) });
  expect(await staff.data('exercises:get', first?.id)).toMatchObject({
    j_metrics_schema: metricsSchema,
    updated_at: saved.newUpdatedAt,
  });
  settings.watermarkMs = 0;
  // The same patch again: expectedUpdatedAt is still the time before the first save, so it now
  // counts as a conflict.
  expect(await staff.ask('exercises:patchMetricsSchema', patch)).toMatchObject({
    success: false,
    conflict: true,
  });
});

it.each([
  ['saves the metrics of an exercise that was renamed just before', undefined, 'reps'],
  ['keeps the metrics that a colleague gave the exercise meanwhile', 'duration', 'duration'],
])('%s', async (_, theirs, kept) => {
  const { id } = staff.write('exercises', { name: 'Dip' });
  await (await staff.repository('exercises')).pullFromServer();
  // Keeps the rename waiting on this side, so the updated_at it returns is not one that the server
  // has given out.
  const goOnline = staff.app.server.faults.always(PUSH, { before: 'cut' });
  const { updated_at } = await staff.data('exercises:update', id, { name: 'Ring dip' });
  // The colleague's metrics reach the server while the rename waits, so the patch must not replace
  // duration with reps.
  if (theirs)
    staff.write('exercises', { id, name: 'Dip', j_metrics_schema: { metrics: [theirs] } });
  goOnline();
  const patch = { exerciseId: id, metricsSchema: { metrics: ['reps'] } };
  await staff.ask('exercises:patchMetricsSchema', { ...patch, expectedUpdatedAt: updated_at });
  // The server's row is what counts here; the answer to the patch is not looked at.
  const stored = staff.app.server.database.live('exercises', id);
  expect(stored?.j_metrics_schema).toEqual({ metrics: [kept] });
});

// Last, since its clock runs ahead.
it('carries habits over at the second attempt, though the next phase has got one of its own meanwhile', async () => {
  const { client_id: user_id } = staff.contract();
  const [from, to] = ['Alt', 'Neu'].map((name) => staff.write('phases', { user_id, name }));
  const { id } = staff.write('habits', { user_id, name: 'Wasser', phase_id: from?.id });
  const phases = { clientId: user_id, fromPhaseId: from?.id, toPhaseId: to?.id };
  const attempt = () => staff.ask('phases:rolloverHabits', { ...phases, habitIds: [id] });
  const route = 'POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits';
  // Hits just the next rollover request: the first attempt fails and the second gets through.
  staff.app.server.faults.next(route, { before: 'cut' });
  // now is bound before the spy goes in, since calling Date.now inside the mock would call the
  // mock again without end. The mocked clock runs 100 times as fast: 50 ms after begun it reports
  // 5 seconds.
  const [begun, now] = [Date.now(), Date.now.bind(Date)];
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => begun + 100 * (now() - begun));
  onTestFinished(() => clock.mockRestore());
  expect(await attempt()).toMatchObject({ success: false });
  // Between the attempts the next phase gets Dehnen, which must not stop Wasser from moving there.
  await (await staff.repository('habits')).create({ user_id, name: 'Dehnen', phase_id: to?.id });
  expect(await attempt()).toMatchObject({ success: true });
  expect(staff.app.server.database.live('habits', id)).toMatchObject({ phase_id: to?.id });
});

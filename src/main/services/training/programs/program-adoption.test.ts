/*
 * Runs program adoption from the app's calls through to a test server, with faults set on single
 * routes to lose, refuse or falsify answers. The helpers adopt a program, edit one of its entries
 * and wait until the edit has arrived everywhere. The tests share one app, so records and letters
 * of earlier tests can still be there, which is why many checks pick out their own ids or compare
 * with a count taken before.
 */
import { randomUUID } from 'node:crypto';
import { asRecord } from '@shared/core/guards';
import { PROGRAM_EXERCISE_IDS } from '@shared/programs/catalog/program-exercises';
import type {
  ProgramAdoptionInput,
  ProgramAdoptionRecord,
} from '@shared/programs/program-adoption';
import { materializeProgramRows } from '@shared/programs/program-rows';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { beforeAll, expect, it, vi } from 'vitest';
import { trainingApp } from '../testing/training-app';

const app = trainingApp();
const ADOPT = 'POST /api/v2/staff/clients/:contractId/programs';
const LIST = 'GET /api/v2/staff/clients/:contractId/programs';
const EDITED = { sets: [{ reps: 3, weight_kg: 140 }] };

// A program is compiled from the exercises in the mirror, so those named by the catalogue have to
// exist before the first adoption.
beforeAll(async () => {
  for (const [name, id] of Object.entries(PROGRAM_EXERCISE_IDS)) {
    await app.given('exercises', { id, name, company_id: null });
  }
});

const request = (): ProgramAdoptionInput => ({
  operation_id: randomUUID(),
  template_id: 'strength-foundation',
  content_version: 1,
  locale: 'en',
  adopted_at: new Date().toISOString(),
  start_date: '2026-03-02',
});

/** Adopts, and waits for the first attempt to send it. */
async function adopt(input = request()) {
  const record = await app.data('adoptProgram', app.contract.id, input);
  // The first may join one that has begun without this program.
  for (const _ of 'ab') await app.drain();
  return record;
}

/** Every request meets the refusal: an earlier test's program may be tried again meanwhile. */
async function adoptRefused() {
  // The fault stays until the returned function is called, and `finally` calls it even if the
  // adoption throws.
  const accept = app.server.faults.always(ADOPT, { answer: { status: 422 } });
  return adopt().finally(accept);
}

const recordOf = async ({ id }: { id: string }) =>
  (await app.data('programAdoptions', app.contract.id)).find((record) => record.id === id);

async function editFirstEntry({ program }: ProgramAdoptionRecord): Promise<string> {
  // The ids follow from the program itself: materializing it again gives the ids of the rows
  // already stored, so the entry can be found without a query.
  const id = String(materializeProgramRows(program).workout_exercises[0]?.id);
  const { mainSdkService } = await app.modules();
  await mainSdkService.getOfflineRepo('workout_exercises').update(id, { prescription: EDITED });
  return id;
}

/**
 * The edit has to reach the server, leave the queue empty and survive in the mirror. The last
 * check comes after the queue is empty, when a pull could have put the older prescription back.
 */
async function expectEditEverywhere(id: string) {
  await vi.waitFor(() => {
    expect(app.server.database.live('workout_exercises', id)?.prescription).toEqual(EDITED);
  }, 5000);
  await vi.waitFor(
    async () => expect((await app.data('getMutationQueueCount')).total).toBe(0),
    5000,
  );
  const entries = await app.mirrored('workout_exercises');
  expect(entries.find((row) => row.id === id)?.prescription).toEqual(EDITED);
}

it('delivers a program once, with the edit made offline, even when the first response is lost', async () => {
  await app.server.goOffline();
  const record = await adopt();
  const entryId = await editFirstEntry(record);
  expect(await app.mirrored('phases')).toHaveLength(3);
  await app.server.goOnline();

  // The server handles this request and only its answer is lost. The retry therefore repeats an
  // adoption that already exists there, and the count of three phases further down shows that it
  // wasn't made twice.
  app.server.faults.next(ADOPT, { after: 'cut' });
  await app.data('retryProgramAdoption', record.id);
  expect(await recordOf(record)).toMatchObject({ status: 'pending' });
  // The server's newer rows arrive before the acknowledgement does.
  await (await app.modules()).sdkSyncService.syncSingleTable('workout_exercises');

  await app.data('retryProgramAdoption', record.id);
  expect(await recordOf(record)).toMatchObject({ status: 'acknowledged', error: null });
  expect(app.server.database.find('phases')).toHaveLength(3);
  await expectEditEverywhere(entryId);
  expect(await app.received('sync:programs:changed')).not.toEqual([]);
});

// The adoption is still pending at sign-out, so its record and the edit both have to be kept.
// Restoring stores only the rows that are missing, and the edited prescription must be on its row
// afterwards.
it('brings back a program and its edit after a forced sign-out', async () => {
  const online = app.server.faults.always(ADOPT, { before: 'cut' });
  const record = await adopt();
  const entryId = await editFirstEntry(record);
  await app.forceSignOutAndReturn();
  expect(await app.mirrored('workout_exercises')).toContainEqual(
    expect.objectContaining({ id: entryId, prescription: EDITED }),
  );
  online();
  await app.data('retryProgramAdoption', record.id);
  await expectEditEverywhere(entryId);
});

it('keeps the edits of a program back for as long as the program cannot be restored', async () => {
  const { programAdoptions } = await import('./program-adoption-service');
  const online = app.server.faults.always(ADOPT, { before: 'cut' });
  const record = await adopt();
  const entryId = await editFirstEntry(record);
  // A restore that throws leaves the program without its rows. The edit must then stay out of the
  // normal queue, where it would be sent for an entry the server doesn't know.
  const restore = vi.spyOn(programAdoptions, 'restore').mockImplementation(() => {
    throw new Error('Disk full');
  });
  await app.forceSignOutAndReturn();
  const { mainSdkService } = await app.modules();
  expect(restore).toHaveBeenCalled();
  expect(mainSdkService.getOfflineRepo('workout_exercises').getPendingCount()).toBe(0);
  expect(await app.mirrored('_unsent_changes')).toEqual([]);

  // The second sign-out and return restores for real, which shows that the edit was held back and
  // not lost.
  restore.mockRestore();
  await app.forceSignOutAndReturn();
  online();
  await app.data('retryProgramAdoption', record.id);
  await expectEditEverywhere(entryId);
});

// With its contract gone, the adoption can't be resolved to a scope, so its record comes back
// without rows. An unrelated note for the same client must still be delivered.
it('holds no other work back when the contract of an adoption has been deleted', async () => {
  const contract = await app.given('client_contracts', {
    client_id: app.contract.clientId,
    status: 'active',
  });
  app.server.faults.always(ADOPT, { before: 'cut' });
  const online = app.server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
  await app.data('adoptProgram', contract.id, request());
  await app.drain();
  const { mainSdkService } = await app.modules();
  const note = await mainSdkService
    .getOfflineRepo('client_notes')
    .create({ user_id: app.contract.clientId, content: 'Knee' });
  app.server.database.write('client_contracts', {
    id: contract.id,
    deleted_at: new Date().toISOString(),
  });
  // The promise is awaited only after the sync route is open again, so the route opens while the
  // sign-out is under way.
  const back = app.forceSignOutAndReturn();
  online();
  await back;
  await vi.waitFor(
    () => expect(app.server.database.live('client_notes', note.id)).toBeTruthy(),
    5000,
  );
});

// Whichever call stores its record second finds the first one under the same id and fingerprint
// and returns it, so only one request goes out.
it('adopts once for a double click, and refuses other content under the same id', async () => {
  const input = request();
  app.server.journal.clear();
  await Promise.all([adopt(input), adopt(input)]);
  expect(app.server.journal.of(ADOPT)).toHaveLength(1);
  // The locale is part of the fingerprint. The same id with another locale is thus a different
  // request and is refused instead of returning the known record.
  const other = await app.call('adoptProgram', app.contract.id, { ...input, locale: 'de' });
  expect(other.error).toBe('program: Diese Übernahme-ID gehört bereits zu einer anderen Anfrage.');
});

// After the first failure the own wait is 2000 * 2 ** 1 = 4000 ms, hence 4 seconds. The 429 asks
// for 300 seconds, which is longer and wins. The 422 gets a retry time too, but a failed record is
// not among those sent by the timer.
it.each([
  [422, {}, 'failed', 4],
  [500, {}, 'pending', 4],
  [429, { 'Retry-After': '300' }, 'pending', 300],
])('after a %i the record is as the status says', async (status, headers, state, seconds) => {
  app.server.faults.next(ADOPT, { answer: { status, headers } });
  const record = await recordOf(await adopt());
  expect(record).toMatchObject({ status: state, error_status: status, attempts: 1 });
  const waitMs = Number(record?.retry_at) - Date.parse(String(record?.updated_at));
  expect(waitMs / 1000).toBeCloseTo(seconds, 0);
  // The fault applied to one request only, so this retry meets the normal server and leaves no
  // waiting record to the next case.
  await app.data('retryProgramAdoption', String(record?.id));
});

it('discards a refused program with all that was changed in it, and nothing else', async () => {
  const kept = await adopt();
  const { total: others } = await app.data('getMutationQueueCount');
  const refused = await adoptRefused();
  expect((await app.received('sync:dead-letter')).at(-1)).toMatchObject({
    ...{ id: refused.id, code: 'rejected', text: 'Twelve weeks of strength' },
  });
  await editFirstEntry(refused);
  const { mainSdkService, sdkStorage } = await app.modules();
  const { workouts } = materializeProgramRows(refused.program);
  // This entry isn't among the program's own rows and is tied to it only by its workout, so
  // discarding has to recognise it through the parent.
  const added = await mainSdkService
    .getOfflineRepo('workout_exercises')
    .create({ workout_id: workouts[0]?.id, prescription: EDITED });
  // The three are the refused adoption, the edited entry and the added one.
  expect((await app.data('getMutationQueueCount')).total).toBe(others + 3);

  // An acknowledged adoption isn't open to discarding, so this call must change nothing; the
  // phases checked at the end prove it.
  await app.data('discardProgramAdoption', kept.id);
  await app.data('discardProgramAdoption', refused.id);
  expect(await recordOf(refused)).toBeUndefined();
  expect((await app.data('getMutationQueueCount')).total).toBe(others);
  expect(sdkStorage.getRawRowById('workout_exercises', String(added.id))).toBeNull();
  const phases = (await app.mirrored('phases')).map(({ id }) => id);
  const idsOf = ({ program }: ProgramAdoptionRecord) =>
    materializeProgramRows(program).phases.map(({ id }) => id);
  expect(phases).toEqual(expect.arrayContaining(idsOf(kept)));
  expect(phases.filter((id) => idsOf(refused).includes(String(id)))).toEqual([]);
});

// A number turned into text, 8 into "8", is enough to fail the strict comparison. The record stays
// pending because the mismatch has no status, and a refresh passes over records that aren't
// acknowledged.
it('takes no program that differs in one value, and no refresh overwrites the record', async () => {
  const input = request();
  const preview = await app.data('previewProgram', app.contract.id, input);
  const program = JSON.parse(JSON.stringify(preview).replace('"reps":8', '"reps":"8"'));
  app.server.faults.always(ADOPT, { answer: { status: 200, body: { program } } });
  await adopt(input);
  app.server.faults.next(LIST, { answer: { status: 200, body: { rows: [program] } } });
  await app.data('refreshProgramAdoptions', app.contract.id);
  expect(await recordOf(preview)).toMatchObject({
    status: 'pending',
    error: 'Ungültige Serverbestätigung.',
  });
});

it('learns of programs adopted elsewhere, and refuses pages that cannot be right', async () => {
  const { sdkStorage } = await app.modules();
  const known = await adopt();
  // Removing the local record makes the program look as if it had been adopted on another device;
  // the refresh then has to build a new record from the server's copy.
  sdkStorage.deleteRows('_program_adoptions', [known.id], false);
  await app.data('refreshProgramAdoptions', app.contract.id);
  expect(await recordOf(known)).toMatchObject({ status: 'acknowledged', fingerprint: '' });

  const refreshWith = async (body: object) => {
    const release = app.server.faults.always(LIST, { answer: { status: 200, body } });
    return (await app.call('refreshProgramAdoptions', app.contract.id).finally(release)).error;
  };
  // Each page names the same cursor, so the second page repeats one already seen and the walk ends
  // with an error.
  expect(await refreshWith({ rows: [], next_cursor: 'again' })).toContain('Paginierung');
  const foreign = { ...known.program, user_id: randomUUID() };
  expect(await refreshWith({ rows: [foreign] })).toContain('Programmzuordnung');
});

// The session has a company, so null lacks a contract, 'first' is no UUID and the random UUID
// matches no mirrored contract.
it.each([
  [null, 'contract_required', 400],
  ['first', 'invalid_contract', 400],
  [randomUUID(), 'contract_unavailable', 403],
])('refuses the contract %s', async (contractId, code, status) => {
  expect(await app.call('adoptProgram', contractId, request())).toMatchObject({
    error: `program: ${code}`,
    status,
  });
  const listed = await app.call('programAdoptions', contractId);
  // Listing treats the unavailable contract as having no records, while the two malformed requests
  // remain errors.
  expect(listed).toMatchObject(status === 403 ? { data: [] } : { status });
});

it('tells after a forced sign-out what was planned for a client who is lost by then', async () => {
  const { database } = app.server;
  const { userId } = app.server.account('trainer');
  const [, care] = database.find('client_trainer_assignments', (row) => row.trainer_id === userId);
  const id = String(care?.client_contract_id);
  // Offline, the adoption, the studio draft and the day override all stay unsent until the
  // sign-out.
  await app.server.goOffline();
  await app.data('adoptProgram', id, request());
  const typed = { source: sampleSource(randomUUID(), 'Mind the knee'), reference_values: {} };
  const draft = { instance_id: randomUUID(), revision: 1, draft: typed, base: typed };
  const editor = { actorId: userId, companyId: app.server.companyId };
  await app.data('programStudioSaveLocalInstance', 'company', id, draft, editor);
  await app.call('upsertDayOverride', {
    ...{ id: randomUUID(), feature: 'workout', mode: 'note', note: 'Hotel gym' },
    ...{ override_date: '2027-07-01', client_contract_id: id },
  });
  await app.forceSignOutAndReturn(async () => {
    await app.server.goOnline();
    database.delete('client_trainer_assignments', String(care?.id));
  });
  const lost = (text: string) => ({ permissionReason: 'client_lost', text });
  const letters = async () => (await app.received('sync:dead-letter')).map(asRecord);
  // Matching an array also fixes its length and order, so each of the three pieces of work must be
  // told exactly once. Letters without a permission reason are filtered out first.
  await vi.waitFor(
    async () =>
      expect((await letters()).filter((each) => each.permissionReason)).toMatchObject([
        lost('01.07.2027 · Hotel gym'),
        lost(expect.stringContaining('Mind the knee')),
        lost('Twelve weeks of strength'),
      ]),
    5000,
  );
});

it('tells once of a program that never reached a client who was lost meanwhile', async () => {
  const refused = await adoptRefused();
  app.server.faults.always(ADOPT, { before: 'cut' });
  const waiting = await adopt();
  const { purgeClientScope } = await import('../../persistence/scope/scope-purge');
  const { userId } = app.server.account('trainer');
  // The result is walked to its end, so that the purge is complete even if it works step by step.
  Array.from(purgeClientScope(app.contract.clientId, userId, [], () => {}));
  const text = 'Twelve weeks of strength';
  await vi.waitFor(async () => {
    const letters = (await app.received('sync:dead-letter')).map(asRecord);
    // The refused program was announced at its refusal, so the purge may add a letter only for the
    // waiting one. A second letter for either id would make the list too long.
    expect(letters.filter(({ id }) => id === refused.id || id === waiting.id)).toMatchObject([
      { id: refused.id, code: 'rejected', text },
      { id: waiting.id, permissionReason: 'client_lost', text },
    ]);
  });
});

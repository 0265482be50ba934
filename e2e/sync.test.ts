/*
 * Puts a signed-in trainer's application through disturbances and checks that its local mirror
 * ends up holding the same rows as the server. Each trouble receives a write callback and decides
 * when the colleague's change happens relative to the disturbance. The test then waits for the new
 * note in the open panel, compares the mirror with a paged download and counts how often the chat
 * message was heard. All tests share one workstation, conversation and server, so rows, clock
 * shifts and faults left by one test are still there in the next.
 */
import { randomUUID } from 'node:crypto';
import { SENSOR_MIRROR_SYNC_OPTIONS } from '@main/services/sdk/sync-options';
import type { UnknownRecord } from '@shared/core/guards';
import type { SyncDiagnosis } from '@shared/mirror/sync-diagnosis';
import { beforeAll, expect, it } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const HOUR_MS = 3_600_000;
const CASES = 'POST /api/v2/diagnostics/sync/cases';
/** One is gone from the server, the other travels inside its courses. */
const WITHOUT_FEED = ['progress_entries', 'kb_modules'];

let conversation: string;
/**
 * Holds the id left by the previous othersWrite. It is undefined before the first call, so that
 * call only inserts; each later one also brings a deletion for the mirror to follow.
 */
let lastNote: string | undefined;

beforeAll(async () => {
  const { page, server } = trainer;
  await server.journal.ended('GET /api/v2/chat/events');
  conversation = (await dataOf(page, 'chatCreateOrGetDirect', trainer.idOf('Aylin'), true)).id;
  // Leaves a global array in the page that expectMirrorToEqualServer counts in later. The listener
  // has to be registered before the first trouble, or that message would count as 0. `void` gives
  // evaluate nothing to hand back.
  await page.evaluate(
    'window.heard = []; void desktopApi.onChatNewMessage(({ content }) => heard.push(content))',
  );
});

/** A colleague replaces her last note, and the client writes. */
function othersWrite(content: string): void {
  const { database, companyId } = trainer.server;
  const client = trainer.idOf('Aylin');
  if (lastNote) database.delete('client_notes', lastNote);
  lastNote = randomUUID();
  database.write('client_notes', { id: lastNote, user_id: client, content });
  database.write('chat_messages', {
    company_id: companyId,
    conversation_id: conversation,
    sender_id: client,
    status: 'sent',
    content,
  });
}

/** A message's stamp in the mirror is our own once a status has arrived. */
const versionOf = (table: string, { id, updated_at, content }: UnknownRecord) =>
  `${table} ${id} ${table === 'chat_messages' ? content : updated_at}`;

/** The rows in which the mirror differs from a fresh download, over all mirrored tables. */
async function differences(): Promise<string[]> {
  const { sdkStorage } = await import('@main/services/persistence/sdk-storage');
  const { mainSdkService } = await import('@main/services/sdk/main-sdk-service');
  const { viewableTables } = await import('@main/services/sync/offline-repo-manager');
  const served = new Set<string>();
  const mirrored = new Set<string>();
  for (const table of viewableTables().filter((name) => !WITHOUT_FEED.includes(name))) {
    const options = table === 'metric_entries' ? SENSOR_MIRROR_SYNC_OPTIONS : {};
    let cursor: string | undefined;
    do {
      const page = await mainSdkService.getTableClient(table).sync({ ...options, cursor });
      for (const row of page.data) served.add(versionOf(table, row));
      // Ends the loop when has_more is false and also when the cursor is missing, since going on
      // without a cursor would start again at the first page.
      cursor = (page.has_more && page.cursor) || undefined;
    } while (cursor);
    for (const row of sdkStorage.getRows(table, false, true)) mirrored.add(versionOf(table, row));
  }
  // A row found in both sets drops out. One missing on either side gives one string, and one with
  // two versions gives two: a note stamped 10:00 in the mirror and 10:05 on the server is listed
  // once for each stamp.
  return [...served, ...mirrored].filter((row) => served.has(row) !== mirrored.has(row));
}

async function expectMirrorToEqualServer(content: string): Promise<void> {
  await expect.poll(differences).toEqual([]);
  // A count of 0 means that the message was lost, 2 that it was delivered twice. The content is
  // pasted between single quotes, so it must not contain an apostrophe.
  await expect
    .poll(() => trainer.page.evaluate(`heard.filter((text) => text === '${content}').length`))
    .toBe(1);
}

/**
 * Each key ends up in the test's title and in the written text, so it has to be unique and free of
 * apostrophes. An entry calls `write` exactly once: a second call would send the same text again
 * and break the count of 1. A returned promise is awaited.
 */
const TROUBLES: Record<string, (write: () => void) => unknown> = {
  'cut links': (write) => {
    trainer.server.broker.cutLinks();
    write();
  },
  'expired tokens': (write) => {
    // Tokens expire before the links are cut, so that reconnecting already happens with expired
    // ones.
    trainer.server.sessions.expireAccessTokens();
    trainer.server.broker.cutLinks();
    write();
  },
  'a restart of the broker': async (write) => {
    await trainer.server.broker.forgetSessions();
    write();
  },
  'doubled hints and events': (write) => {
    const { broker, chatEvents } = trainer.server;
    chatEvents.next('twice', 'twice');
    write();
    broker.publish(trainer.server.account('trainer').userId, 'sync-hints', { t: 'client_notes' });
  },
  'holes in the chat events': async (write) => {
    const { chatEvents, journal } = trainer.server;
    await journal.idle();
    // Earlier event streams must not satisfy the wait at the end, which is meant for one that ends
    // after the holes.
    journal.clear();
    // Queued before the two extra writes, whose texts tell which pair of entries each is meant to
    // meet. The content the test looks for comes third.
    chatEvents.next('erased', 'erased', 'missed', 'missed');
    othersWrite('Erased from the stream');
    othersWrite('Never published');
    write();
    await journal.ended('GET /api/v2/chat/events');
  },
  'an hour of sleep': async (write) => {
    const { server } = trainer;
    await server.goOffline();
    write();
    // The offset is added and not taken back, so the tests after this one run with the server's
    // clock an hour ahead.
    server.clock.offsetMs += HOUR_MS;
    await server.goOnline();
  },
};

it.each(Object.entries(TROUBLES))('equals the server after %s', async (name, trouble) => {
  const notes = (await trainer.openClientPanel('Aylin', 'notes')).getByRole('article');
  // With the panel already showing notes, the new one has to arrive by synchronization and not
  // with the first load.
  await notes.first().waitFor();
  const content = `Written during ${name}`;
  await trouble(() => othersWrite(content));
  await notes.filter({ hasText: content }).waitFor();
  await expectMirrorToEqualServer(content);
});

it('gets the clients of an absent colleague, with their history', async () => {
  const { page, server } = trainer;
  const me = server.account('trainer').userId;
  // Picks an assignment of another trainer, whose id then makes that colleague the absent one. The
  // period from 2020 to 2099 keeps the substitution current.
  const [theirs] = server.database.find('client_trainer_assignments', (a) => a.trainer_id !== me);
  await page.locator('[data-coach-tour="nav-clients"]').click();
  server.database.write('trainer_substitutions', {
    company_id: server.companyId,
    absent_trainer_id: theirs?.trainer_id,
    substitute_trainer_id: me,
    status: 'active',
    starts_at: '2020-01-01T00:00:00.000Z',
    ends_at: '2099-01-01T00:00:00.000Z',
  });
  // The hidden sidebar lists them, too.
  await page
    .getByText(/^Covering /)
    .filter({ visible: true })
    .first()
    .waitFor();
  await expect.poll(differences).toEqual([]);
  await trainer.pictures('sync-substitute');
});

it('sends a support case that counts a waiting note without quoting it', async () => {
  const { page, server } = trainer;
  // Cutting each batch upload keeps the note in the local queue, which is why the snapshot can
  // show one pending mutation.
  server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
  const note = { user_id: trainer.idOf('Aylin'), content: 'Knee pain since Monday' };
  await page.evaluate(`api.entity('clientNotes').create(${JSON.stringify(note)})`);
  const diagnosis = await page.evaluate<SyncDiagnosis>('desktopApi.sendSyncDiagnosis()');
  expect(diagnosis.report?.support_code).toMatch(/^D-/);

  const body = server.journal.of(CASES)[0]?.body ?? '';
  const { snapshot, events } = JSON.parse(body);
  expect(snapshot.queues).toContainEqual(
    expect.objectContaining({ queue: 'mutations', pending: 1 }),
  );
  expect(events).toContainEqual(expect.objectContaining({ stage: 'local_saved' }));
  // Searches the raw body, so a leak in a field that the test doesn't know is found as well. The
  // table's name and the client's id count as secrets, too.
  for (const secret of ['Knee', 'Aylin', 'client_notes', note.user_id])
    expect(body).not.toContain(secret);
});

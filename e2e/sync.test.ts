import { randomUUID } from 'node:crypto';
import type { SyncDiagnosis } from '@shared/mirror/sync-diagnosis';
import { beforeAll, expect, it, vi } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const HOUR_MS = 3_600_000;
const CASES = 'POST /api/v2/diagnostics/sync/cases';
const poll = <T>(read: () => T) => expect.poll(read, { timeout: 30_000 });

let conversation: string;
let lastNote: string | undefined;

beforeAll(async () => {
  const { page, server } = trainer;
  await vi.waitUntil(async () => (await dataOf(page, 'getSyncStatus')).initialSyncComplete, 60_000);
  await server.journal.ended('GET /api/v2/chat/events');
  conversation = (await dataOf(page, 'chatCreateOrGetDirect', trainer.idOf('Aylin'), true)).id;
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

async function expectMirrorToEqualServer(content: string): Promise<void> {
  const { sdkStorage } = await import('@main/services/persistence/sdk-storage');
  for (const [table, column, owner] of [
    ['client_notes', 'user_id', trainer.idOf('Aylin')],
    ['chat_messages', 'conversation_id', conversation],
  ] as const) {
    const live = (rows: readonly Record<string, unknown>[]) =>
      rows
        .filter((row) => row[column] === owner && !row.deleted_at)
        .map((row) => `${row.id} ${row.content}`)
        .sort();
    await poll(() => live(sdkStorage.getRows(table))).toEqual(
      live(trainer.server.database.find(table)),
    );
  }
  await poll(() =>
    trainer.page.evaluate(`heard.filter((text) => text === '${content}').length`),
  ).toBe(1);
}

const reconnected = () =>
  poll(() => trainer.server.broker.clients.flatMap(({ topics }) => topics).length).toBeGreaterThan(
    0,
  );

const TROUBLES: Record<string, (write: () => void) => unknown> = {
  'cut links': (write) => {
    trainer.server.broker.cutLinks();
    write();
  },
  'expired tokens': (write) => {
    trainer.server.sessions.expireAccessTokens();
    trainer.server.broker.cutLinks();
    write();
  },
  'a restart of the broker': async (write) => {
    await trainer.server.broker.forgetSessions();
    write();
    await reconnected();
    // The hints are lost for good. This is the pass that would come within five minutes.
    const { sdkSyncService } = await import('@main/services/sync/sdk-sync-service');
    await sdkSyncService.runBackgroundSync();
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
    journal.clear();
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
    server.clock.offsetMs += HOUR_MS;
    await server.goOnline();
  },
};

it.each(Object.entries(TROUBLES))(
  'equals the server after %s',
  async (name, trouble) => {
    const notes = (await trainer.openClientPanel('Aylin', 'notes')).getByRole('article');
    await notes.first().waitFor();
    const content = `Written during ${name}`;
    await trouble(() => othersWrite(content));
    await expectMirrorToEqualServer(content);
    await notes.filter({ hasText: content }).waitFor();
  },
  90_000,
);

it('sends a support case that counts a waiting note without quoting it', async () => {
  const { page, server } = trainer;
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
  for (const secret of ['Knee', 'Aylin', 'client_notes', note.user_id])
    expect(body).not.toContain(secret);
});

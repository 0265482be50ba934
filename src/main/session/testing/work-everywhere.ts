/*
 * Leaves unsent work all over a running app, then tells how much of it can still be found. What
 * needs an answering server comes first: a refused task, a conversation and an uploaded recording.
 * After that the delivery routes are cut, and one random mark is written through one feature after
 * another. The caller gets the mark and `remains`, which searches files, database tables and chat
 * messages for it, for example after a sign-out.
 */
import { randomUUID } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { RunningMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { PROGRAM_EXERCISE_IDS } from '@shared/programs/catalog/program-exercises';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { expect, vi } from 'vitest';

/**
 * The routes that are cut below. Work that still gets through can leave its queue at zero, which
 * fails the check at the end of `workEverywhere`.
 */
const DELIVERIES = [
  'POST /api/v1/sync/batch',
  'POST /api/v2/chat/messages',
  'POST /api/v2/:ns/day-overrides',
  'POST /api/v2/staff/clients/:contractId/programs',
  'PUT /api/v2/staff/program-templates/:id',
  'POST /api/v2/staff/activity/search-events',
] as const;

/**
 * Stops the test at the first request that does not succeed, with the channel's name in the
 * failure, and otherwise hands back the bare data.
 */
async function dataOf(app: RunningMain, channel: string, ...args: unknown[]) {
  const response = asRecord(await app.ask(channel, ...args));
  expect(response, channel).toMatchObject({ success: true });
  return response.data;
}

export const pendingWork = async (app: RunningMain) =>
  asRecord(await dataOf(app, 'mutations:getQueueCount'));

/**
 * Has the signed-in trainer leave something in every subsystem that keeps anything, while the
 * server accepts none of it. All of it contains one mark, by which `remains` finds it.
 */
export async function workEverywhere(app: RunningMain) {
  const mark = randomUUID();
  const { server } = app;
  const { userId } = server.account('trainer');
  // The first assignment is enough: it gives the contract, which most of the work refers to, and
  // the contract gives the client's own id, which the chat needs.
  const [care] = server.database.find(
    'client_trainer_assignments',
    (row) => row.trainer_id === userId,
  );
  const client_contract_id = care?.client_contract_id;
  const clientId = server.database.get('client_contracts', client_contract_id)?.client_id;
  const ask = (channel: string, ...args: unknown[]) => dataOf(app, channel, ...args);

  const { sdkSyncService } = await import('../../services/sync/sdk-sync-service');
  const exercises = Object.entries(PROGRAM_EXERCISE_IDS).map(([name, id]) =>
    server.database.write('exercises', { id, name, company_id: null }),
  );
  // The rows just written on the server go straight to the sync service, so nothing here has to
  // wait for a sync.
  await sdkSyncService.applyCommittedRows('exercises', exercises);

  // Has to come before the routes are cut: a refusal with a reason needs a server that answers.
  server.mutations.next('tasks', {
    code: 'permission_denied',
    message: 'No consent',
    permission_reason: 'consent_missing',
  });
  await ask('tasks:create', { title: mark });
  // The create has already reported success. Its refusal turns up in the list later, so this polls
  // until there is exactly one entry.
  await vi.waitFor(async () => expect(await ask('sync:unsent:list')).toHaveLength(1));

  const conversation = asRecord(await ask('chat:createOrGetDirectConversation', clientId, true));
  const recording = String(
    asRecord(await ask('chat:saveTempAudioFile', Buffer.from(mark))).filePath,
  );
  const upload = asRecord(await ask('file-storage:upload-via-server', recording));
  await ask('file-storage:fetch-media', upload.id, 'chat');
  // Unlike the first recording, this one is never uploaded. `remains` checks its path by name,
  // besides the files in the user data folder.
  const unsentRecording = asRecord(await ask('chat:saveTempAudioFile', Buffer.from(mark))).filePath;
  const assistant = asRecord(asRecord(await ask('ai:connect', 'claude')).connection);

  for (const route of DELIVERIES) server.faults.always(route, { before: 'cut' });
  const note = { id: randomUUID(), client_contract_id, content: mark };
  await ask('clientNotes:create', note);
  await ask('mutations:recordForUndo', {
    table: 'client_notes',
    entityId: note.id,
    beforeState: note,
  });
  await ask('chat:sendMessage', conversation.id, mark);
  const { patchMessage, unsentMessage } = await import('../../services/chat/chat-mirror');
  // Built by hand as already failed, so the chat holds such a message besides the one just sent.
  const refused = {
    id: randomUUID(),
    conversation_id: String(conversation.id),
    sender_id: userId,
    content: mark,
    status: 'failed',
    created_at: new Date().toISOString(),
  };
  patchMessage(unsentMessage(refused), {});
  await ask('day-overrides:upsert', {
    id: randomUUID(),
    client_contract_id,
    feature: 'workout',
    mode: 'skip',
    override_date: '2026-07-06',
    note: mark,
  });
  // No field here takes free text, so the mark travels as the operation's id.
  await ask('programs:adopt', client_contract_id, {
    operation_id: mark,
    template_id: 'strength-foundation',
    content_version: 1,
    locale: 'en',
    adopted_at: new Date().toISOString(),
    start_date: '2026-03-02',
  });
  const source = sampleSource(mark);
  const editor = { actorId: userId, companyId: server.companyId };
  await ask('program-studio:saveLocal', 'company', { source, revision: 0 }, editor);
  // Fails, and stays queued.
  await app.ask('program-studio:save', 'company', {
    operation_id: randomUUID(),
    source,
    expected_revision: 0,
  });
  // The same source under an id of its own. It is saved as a local draft only, whereas the one
  // above was also sent.
  const draft = { source: { ...source, id: randomUUID() }, revision: 0 };
  await ask('program-studio:saveLocal', 'company', draft, editor);
  await ask('search-analytics:search', {
    domain: 'exercise',
    surface: 'library',
    query: mark,
    resultCount: 0,
  });

  // Returns the names of marked tables, the paths of marked files, and 'chat' for marked messages;
  // an empty list means that nothing was found. The app is an argument because it may be a later
  // run than the one that did the work. Its local database must be open, or `storedTables` throws.
  async function remains(now: RunningMain): Promise<string[]> {
    // The assistant was connected without the mark, so the id of its connection is searched for as
    // well.
    const marks = [mark, String(assistant.id)];
    const isMarked = (content: string | Buffer) => marks.some((each) => content.includes(each));
    const { userData } = now.desktop.app;
    const files = readdirSync(userData, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map(({ parentPath, name }) => join(parentPath, name));
    return [
      ...[...(await storedTables())].flatMap(([name, content]) => (isMarked(content) ? name : [])),
      ...[...files, String(unsentRecording)].filter(
        (file) => existsSync(file) && isMarked(readFileSync(file)),
      ),
      ...(isMarked(JSON.stringify(await now.ask('chat:getMessages', conversation.id)))
        ? ['chat']
        : []),
    ];
  }

  // A queue that is added later fails here, until it gets its work above.
  const { kept: _, ...queues } = asRecord((await pendingWork(app)).bySource);
  expect(Object.keys(queues).filter((name) => queues[name] === 0)).toEqual([]);
  return { mark, remains };
}

/** Every table of the local database, as text. */
async function storedTables(): Promise<Map<string, string>> {
  const db = (await import('../../services/persistence/sdk-storage')).sdkStorage.connection;
  if (!db) throw new Error('The local database is closed');
  const names = db
    .prepare<[], string>("SELECT name FROM sqlite_master WHERE type = 'table'")
    .pluck()
    .all();
  // A table's name can't be bound as a parameter, so it is written into the statement, in quotes.
  return new Map(
    names.map((name) => [name, JSON.stringify(db.prepare(`SELECT * FROM "${name}"`).all())]),
  );
}

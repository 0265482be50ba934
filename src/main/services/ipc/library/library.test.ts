/*
 * Tests template folders, tasks, recipes and video feedback as an owner, through the main process
 * and a test server. Rows are created either through the local repositories, which sync them, or
 * directly in the server's database. The tests share one session, so several of them search for a
 * title of their own or look for one id instead of expecting a whole list.
 */
import { randomUUID } from 'node:crypto';
import { staffSession } from '@main/testing/staff-session';
import { expect, it } from 'vitest';

const staff = staffSession('owner');

/**
 * Reads the current revision first, because the server refuses an operation based on an older one.
 * `operation` is spread last and can replace the defaults: `revision: 0` makes a call stale on
 * purpose.
 */
async function change(operation: object, kind = 'supplement') {
  const { revision } = await staff.data('templateFolders:get', kind, staff.userId);
  const body = { revision, operation_id: randomUUID(), parent_id: '', ...operation };
  return staff.ask('templateFolders:change', kind, staff.userId, body);
}

it('copies a folder with its templates as they were last edited', async () => {
  const templates = await staff.repository('supplement_templates');
  const { id } = await templates.create({ name: 'Basis' });
  const folder = randomUUID();
  await change({ action: 'create_folder', id: folder, name: 'Winter' });
  await change({ action: 'move_template', id, parent_id: folder });

  // Keeps the sync from getting through until the returned function is called, so the item created
  // next stays unsent.
  const goOnline = staff.app.server.faults.always('POST /api/v1/sync/batch', { before: 'cut' });
  await (await staff.repository('supplement_template_items')).create({
    template_id: id,
    name: 'Zink',
  });
  const copy = { action: 'copy_folder', id: folder, name: 'Sommer' };
  // Copying now would miss the new item, so the request is refused rather than answered with an
  // incomplete folder.
  expect(await change(copy)).toEqual({
    success: false,
    status: 409,
    error: 'template library: Template changes are still waiting to sync',
  });
  goOnline();
  // Creating the folder and moving the template made revisions 1 and 2. The refused copy made
  // none, so this one is 3.
  expect(await change(copy)).toMatchObject({ data: { revision: 3, folders: { length: 2 } } });

  const ids = (await templates.getAll()).map((row) => row.id);
  const { itemCounts } = await staff.data('templateFolders:metadata', { kind: 'supplement', ids });
  // Original and copy have one item each, so the item that had to wait was copied too.
  expect(Object.values(itemCounts ?? {})).toEqual([1, 1]);
  // One event each for creating, moving and copying; the refused copy announced nothing.
  expect(await staff.events('templateFolders:changed')).toHaveLength(3);

  // `basis` collides with `Basis`, so names are compared without regard to case.
  for (const [operation, reason] of [
    [{ action: 'copy_template', id, name: 'basis' }, 'template_name_taken'],
    [{ ...copy, revision: 0 }, 'library_changed'],
  ] as const) {
    expect(await change(operation)).toMatchObject({ status: 409, details: { reason } });
  }
});

it('names the tasks of a copied template as the copy, unless their title was worded', async () => {
  const templates = await staff.repository('task_templates');
  // A copy starts at zero uses. With 4 on the originals, the filter below finds just the copies.
  const used = { usage_count: 4 };
  const named = await templates.create({
    name: 'Onboarding',
    title_template: 'Onboarding',
    ...used,
  });
  const worded = await templates.create({
    name: 'Anruf',
    title_template: 'Klient anrufen',
    ...used,
  });
  // The first title equals the template's name and follows the new one. The second has its own
  // wording and stays as it is.
  await change({ action: 'copy_template', id: named.id, name: 'Offboarding' }, 'task');
  await change({ action: 'copy_template', id: worded.id, name: 'Zweiter Anruf' }, 'task');
  expect((await templates.getAll()).filter(({ usage_count }) => usage_count === 0)).toMatchObject([
    { name: 'Offboarding', title_template: 'Offboarding' },
    { name: 'Zweiter Anruf', title_template: 'Klient anrufen' },
  ]);
});

it('refuses a reply without folders, at which every template list would fail', async () => {
  // A success status with an empty record, which must not pass for a library without folders.
  const answer = { status: 200, body: {} };
  staff.app.server.faults.next('GET /api/v2/staff/template-libraries/:kind/folders', { answer });
  expect(await staff.ask('templateFolders:get', 'survey', staff.userId)).toMatchObject({
    success: false,
  });
});

it('names each nutrition category once, in collation order', async () => {
  const templates = await staff.repository('nutrition_templates');
  // By character code `Zucker` would come before `Öl`; collation sorts Ö with O. The repeated
  // category appears once and the empty one is left out.
  for (const category of ['Zucker', '', 'Öl', 'Zucker'])
    await templates.create({ name: 'x', category });
  expect(await staff.data('templateFolders:metadata', { kind: 'nutrition' })).toEqual({
    categories: ['Öl', 'Zucker'],
    itemCounts: {},
  });
});

it('shows the task of an applied template in the list at once', async () => {
  // The template's `urgent` has to be found under the list's `critical`, and `ÜBERGABE` by a
  // search in small letters, umlaut included.
  const template = { name: 'Anruf', description: 'Zur ÜBERGABE', default_priority: 'urgent' };
  const task = await staff.data('taskTemplates:apply', staff.write('task_templates', template).id);
  expect(task).toEqual({ id: expect.any(String), title: 'Anruf' });
  await (await staff.repository('task_comments')).create({ task_id: task.id, content: 'Bald' });
  const query = {
    search: 'übergabe',
    priority: 'critical',
    assigneeId: staff.userId,
    epicId: null,
  };
  // The row in the list equals what applying the template returned, and the new comment is already
  // counted.
  expect(await staff.data('tasks:getListModel', query)).toMatchObject({
    tasks: [{ commentCount: 1 }],
    rows: [task],
    total: 1,
  });
  expect(await staff.data('tasks:getListModel', { status: 'done' })).toMatchObject({ total: 0 });
});

it('finds a task by the words under which it is listed, also by the client whom it is for', async () => {
  const clientId = String(staff.contract().client_id);
  const client = await (await staff.repository('profiles')).getById(clientId);
  await (await staff.repository('tasks')).create({ title: 'Anrufen', client_id: clientId });
  const name = `${client?.first_name} ${client?.last_name}`;
  // The three searches are the client's name in capitals, a word of the title with the first name,
  // and the line just as it is listed. Title and client are thus searched together and not one by
  // one.
  for (const search of [name.toUpperCase(), `anrufen ${client?.first_name}`, `Anrufen · ${name}`])
    expect(await staff.data('tasks:getListModel', { search })).toMatchObject({
      tasks: [{ title: 'Anrufen', clientId }],
    });
});

it("counts a task that names nobody among its author's, until somebody is named", async () => {
  const tasks = await staff.repository('tasks');
  const assignments = await staff.repository('task_assignments');
  const mine = { title: 'Felix anrufen', creator_id: staff.userId };
  const { id: task_id } = await tasks.create(mine);
  // Differs from the first task only in being automated, and must not be counted as the author's
  // own.
  await tasks.create({ ...mine, is_automated: true });
  const query = { search: mine.title, assigneeId: staff.userId };
  const own = async () => (await staff.data('tasks:getListModel', query)).rows;
  expect(await own()).toEqual([{ id: task_id, title: mine.title }]);
  // Once somebody else is assigned, the task leaves the author's list although the author is
  // unchanged.
  await assignments.create({ task_id, assignee_id: randomUUID() });
  expect(await own()).toEqual([]);
});

it('lists open tasks first, and then those that were finished last', async () => {
  const tasks = await staff.repository('tasks');
  // Created in another order than expected below, so the order of creation cannot pass for the
  // right one.
  for (const [title, status, completed_at] of [
    ['Umzug: offen', 'todo', null],
    ['Umzug: zuerst erledigt', 'done', '2026-12-01T10:00:00Z'],
    ['Umzug: zuletzt erledigt', 'done', '2026-12-02T10:00:00Z'],
  ])
    await tasks.create({ title, status, completed_at });
  expect(await staff.data('tasks:getListModel', { search: 'Umzug: ' })).toMatchObject({
    rows: [
      { title: 'Umzug: offen' },
      { title: 'Umzug: zuletzt erledigt' },
      { title: 'Umzug: zuerst erledigt' },
    ],
  });
});

it('announces recipe writes that succeed, and lists no deleted client recipe', async () => {
  // Each call makes a new id, so the refusal of the second company recipe is about its content and
  // not a repeated id. Client recipes may be alike.
  const recipe = () => ({ id: randomUUID(), name: 'Curry', category: 'dinner', data: {} });
  await staff.data('recipes:company:create', recipe());
  expect(await staff.ask('recipes:company:create', recipe())).toMatchObject({ status: 409 });
  const kept = await staff.data('recipes:client:assign', staff.contract().id, recipe());
  const gone = await staff.data('recipes:client:assign', staff.contract().id, recipe());
  // Deleted on the server directly, which is why no fourth event is expected. The refused recipe
  // has none either.
  staff.app.server.database.delete('personal_recipes', String(gone.id));
  expect(await staff.ask('recipes:client:list')).toMatchObject({ data: [{ id: kept.id }] });
  expect(await staff.events('recipes:changed')).toMatchObject([
    { kind: 'company' },
    { kind: 'client' },
    { kind: 'client' },
  ]);
});

it('lists a new client recipe behind thousands of deleted ones', async () => {
  const { database } = staff.app.server;
  const { client_id: user_id } = staff.contract();
  const write = () => String(database.write('personal_recipes', { name: 'Curry', user_id }).id);
  // Puts 2000 deleted rows in front of the live one. A listing that stopped after a first batch of
  // deleted rows would miss it.
  for (let count = 0; count < 2000; count += 1) database.delete('personal_recipes', write());
  const id = write();
  // Other recipes may be listed as well, so only the new id is looked for.
  expect(await staff.ask('recipes:client:list')).toMatchObject({
    data: expect.arrayContaining([expect.objectContaining({ id })]),
  });
});

it('saves video feedback, and refuses what is stale, malformed or of another account', async () => {
  const { userId, companyId } = staff;
  const mediaId = randomUUID();
  // The feedback refers to a medium, which therefore has to exist on the server first.
  staff.app.server.files.add({
    id: mediaId,
    companyId,
    ownerId: userId,
    name: 'a.mp4',
    type: 'video/mp4',
    bytes: new Uint8Array(1),
  });
  // The time before the start is saved as 0, and 10:00 at +01:00 as 09:00 UTC.
  const note = {
    id: randomUUID(),
    mediaId,
    timestampMs: -40,
    type: 'comment',
    createdAt: '2026-01-01T10:00:00+01:00',
  };
  const put = (annotation: object, actor = userId) =>
    staff.ask('videoAnnotations:put', actor, annotation);
  expect(await put(note)).toMatchObject({
    data: { revision: 1, timestampMs: 0, createdAt: '2026-01-01T09:00:00.000Z' },
  });
  // The note now exists at revision 1, so sending it again without that revision counts as stale.
  expect(await put(note)).toMatchObject({ status: 409, details: { reason: 'annotation_changed' } });
  expect(await put({ ...note, timestampMs: 1.5 })).toMatchObject({
    error: 'Invalid video feedback',
  });
  // An actor other than the signed-in user is refused, even though the note itself is well formed.
  expect(await put(note, randomUUID())).toMatchObject({ code: 'AUTH_CONTEXT_CHANGED' });
});

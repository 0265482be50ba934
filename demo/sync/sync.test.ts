/*
 * Tests pull and push through a signed-in client against a demo server that is started anew for
 * each test. The tests also reach directly into the server's database, clock, consent epochs and
 * faults to lay down rows, move time or cut connections, and then check what the client receives
 * and what was stored. `server`, `owner` and `clientId` are replaced before each test, so no test
 * may count on rows that another one wrote.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import type { Row } from '../tables/stored-table';
import { type GivenMutation, TestClient } from '../testing/client';

let server: DemoServer;
let owner: TestClient;
let clientId: string;

beforeEach(async () => {
  server = await startDemoServer();
  owner = await TestClient.signIn(server, server.account('owner'));
  clientId = server.account('client').userId;
});
afterEach(() => server.close());

/**
 * Goes straight to the database, past the checks that a push has to pass. The stamp is the
 * server's own, even if `columns` names an `updated_at`.
 */
const writeNote = (content: string, columns = {}): Row =>
  server.database.write('client_notes', {
    user_id: clientId,
    company_id: server.companyId,
    content,
    ...columns,
  });

/**
 * Follows the cursor until `has_more` is false, and returns the last cursor too, so that a test
 * can go on from there. The small default limit makes even a few rows span several pages.
 */
async function pullAll(client: TestClient, table: string, cursor = '', limit = 2) {
  const rows: Row[] = [];
  let at = cursor;
  let more = true;
  while (more) {
    const page = await client.pull(
      table,
      new URLSearchParams({ cursor: at, limit: `${limit}` }).toString(),
    );
    rows.push(...page.data);
    at = page.cursor;
    more = page.has_more;
  }
  return { rows, cursor: at };
}

describe('pull', () => {
  test('pages bring every row once, also rows of one instant and rows written meanwhile', async () => {
    const at = server.clock.stamp();
    const ids = ['a', 'b', 'c', 'd', 'e'].map(() => randomUUID());
    for (const id of ids) {
      const row = { id, company_id: server.companyId, content: '', updated_at: at };
      // `seed` keeps the stamp it is given, whereas `write` would set one for each row. That is
      // how five rows come to share one instant.
      server.database.seed('client_notes', row);
    }
    const first = await owner.pull('client_notes', 'limit=2');
    // Although the limit is 2, no more pages are expected, and the cursor ends in 5, the number of
    // rows that share the instant.
    expect(first).toMatchObject({ has_more: false, cursor: expect.stringMatching(/\|5$/) });

    const later: Row[] = [];
    for (let turn = 0; turn < 20; turn += 1) later.push(writeNote(`${turn}`));
    const { rows, cursor } = await pullAll(owner, 'client_notes', first.cursor);
    // Comparing the ids in order shows a missing row, a repeated one and a wrong order alike. It
    // also shows that none of the five earlier rows comes again.
    expect(rows.map(({ id }) => id)).toEqual(later.map(({ id }) => id));

    // A write in the very moment of a pull must not hide behind its cursor.
    const next = writeNote('next');
    expect((await pullAll(owner, 'client_notes', cursor)).rows).toEqual([next]);
  });

  test('recent rows are held back and come later', async () => {
    // Rows younger than 15 seconds are held back. Moving the clock on by 20 seconds takes the note
    // past that age, and the cursor of the empty pull must not have passed over it in the
    // meantime.
    server.pulls.watermarkMs = 15_000;
    const note = writeNote('young');
    const early = await pullAll(owner, 'client_notes');
    expect(early.rows).toEqual([]);
    server.clock.offsetMs = 20_000;
    expect((await pullAll(owner, 'client_notes', early.cursor)).rows).toEqual([note]);
  });

  test('a cursor from the future takes no stamp along', async () => {
    await owner.pull('client_notes', 'cursor=2099-01-01T00:00:00Z|1');
    // If the server moved its stamps past every cursor it is sent, this note would be dated 2099.
    expect(Date.parse(writeNote('now').updated_at)).toBeLessThan(Date.now() + 1000);
  });

  test('deleted rows come only when asked for', async () => {
    const { id } = writeNote('gone');
    server.database.delete('client_notes', String(id));
    expect((await owner.pull('client_notes')).data).toEqual([]);
    const [row] = (await owner.pull('client_notes', 'include_deleted=true')).data;
    // A deletion writes one stamp into both columns.
    expect(row).toMatchObject({ id, deleted_at: row?.updated_at });
  });

  test('unknown pull parameters are rejected, not ignored', async () => {
    // A misspelt name, a value out of range and a sensor option on a table without measurements
    // each give 400. Naming no keys in `omit_metric_keys` is allowed.
    const cases = {
      'client_notes?limit=0': 400,
      'client_notes?limt=5': 400,
      'client_notes?include_deleted=1': 400,
      'client_notes?source_day_protocol=source-days-v2': 400,
      'metric_entries?source_day_protocol=source-days-v2&omit_metric_keys=': 200,
      'metric_entries?source_day_protocol=source-days-v1': 400,
      'metric_entries?sensor_history_days=many': 400,
    };
    for (const [pull, status] of Object.entries(cases)) {
      // The path is compared along with the status so that a failure shows which pull it belongs
      // to.
      expect([pull, (await owner.get(`/api/v1/sync/${pull}`)).status]).toEqual([pull, status]);
    }
  });

  test('a pull that omits a metric leaves out what devices measured, and nothing typed', async () => {
    const user_id = server.account('client').userId;
    const measured_at = new Date().toISOString();
    // The two rows differ only in their source. The one from the device is skipped in the
    // destructuring, because only the typed one is expected back.
    const [, typed] = ['device', 'trainer'].map((source_type) =>
      server.database.write('metric_entries', {
        ...{ company_id: server.companyId, metric_key: 'blood_glucose' },
        ...{ user_id, measured_at, source_type, value_number: 5 },
      }),
    );
    // Only one page is read, so the limit has to be large enough for every glucose row to fit in
    // it.
    const { data } = await owner.pull(
      'metric_entries',
      'omit_metric_keys=blood_glucose&limit=1000',
    );
    const glucose = data.filter((row) => row.metric_key === 'blood_glucose');
    expect(glucose.map(({ id }) => id)).toEqual([typed?.id]);
  });

  test('a course comes again with a module that has changed', async () => {
    const course = { company_id: server.companyId, title: 'Heben' };
    const { id } = server.database.write('kb_courses', course);
    // This cursor already covers the course, so the course can come again only because of the
    // module. The push below does not name `kb_courses` at all.
    const { cursor } = await owner.pull('kb_courses');
    await owner.push({ table: 'kb_modules', operation: 'create', payload: { course_id: id } });
    const page = await owner.pull('kb_courses', new URLSearchParams({ cursor }).toString());
    expect(page.data).toMatchObject([{ id, modules: [{ course_id: id }] }]);
  });

  test('a trainer sees only their own clients, nobody sees another company', async () => {
    const trainer = await TestClient.signIn(server, server.account('trainer'));
    const assigned = server.database
      .find(
        'client_trainer_assignments',
        (row) => row.trainer_id === server.account('trainer').userId,
      )
      .map((row) => row.client_contract_id);
    const contracts = (await trainer.pull('client_contracts')).data.map(({ id }) => id);
    expect(contracts.toSorted()).toEqual(assigned.toSorted());
    // Without this line the test would also pass if the trainer were assigned to every contract
    // and nothing were filtered.
    expect(contracts.length).toBeLessThan((await owner.pull('client_contracts')).data.length);

    const stranger = { email: 'owner@elsewhere.example', password: 'a long password' };
    // The company id is fresh, so no contract of the demo belongs to it and the stranger's list
    // must be empty.
    await server.people.create({ ...stranger, companyId: randomUUID(), roles: ['owner'] });
    const outside = await TestClient.signIn(server, stranger);
    expect((await outside.pull('client_contracts')).data).toEqual([]);
    // This person registers through the stranger's client, which must not make their profile
    // visible to the stranger. Signed in on their own, they see that one profile.
    const person = { email: 'private@mail.example', password: 'a long password' };
    await outside.send('POST', '/api/v2/auth/register', { ...person, first_name: 'Ida' });
    expect((await outside.pull('profiles')).data).toEqual([]);
    const own = await (await TestClient.signIn(server, person)).pull('profiles');
    expect(own.data).toMatchObject([{ first_name: 'Ida' }]);
  });

  test('metadata name the latest stamp of each table', async () => {
    const { updated_at } = writeNote('latest');
    const { tables } = (await owner.get('/api/v1/sync/metadata')).body;
    expect(tables).toContainEqual({ name: 'client_notes', last_modified: updated_at });
    // This test writes no course, yet the table is listed, with null for its stamp.
    expect(tables).toContainEqual({ name: 'kb_courses', last_modified: null });
  });
});

describe('push', () => {
  // Leaves out the mutation's `id`; a test that sends the same mutation twice adds its own.
  const create = (payload: Row | Record<string, unknown>, table = 'client_notes') => ({
    table,
    operation: 'create',
    payload,
  });

  test('a replayed mutation returns its outcome and applies nothing', async () => {
    const rowId = randomUUID();
    const mutation = {
      id: randomUUID(),
      ...create({ id: rowId, user_id: clientId, content: 'one' }),
    };
    const first = await owner.push(mutation);
    // The edit between the two pushes would be overwritten if the replay were applied. `toBe`
    // compares identity, and `write` stores a new object each time, so even a write with equal
    // content would be noticed.
    const edited = server.database.write('client_notes', { id: rowId, content: 'two' });
    expect(await owner.push(mutation)).toEqual(first);
    expect(server.database.get('client_notes', rowId)).toBe(edited);

    // The same `id` with another payload is not a replay, and must not be answered with the first
    // outcome.
    const other = await owner.push({ ...mutation, ...create({ content: 'other' }) });
    expect(other.failures[0]?.error.code).toBe('idempotency_mismatch');
  });

  test('the last writer wins, and the loser gets both stamps', async () => {
    const { id, updated_at } = writeNote('stored');
    const edit = (content: string, stamp: string) =>
      owner.push({
        table: 'client_notes',
        operation: 'update',
        payload: { id, content, updated_at: stamp },
      });

    // A stamp one minute old loses to the stored row. The error carries the server's stamp and
    // row, still at version 1 because the refused edit wrote nothing.
    const lost = await edit('older', new Date(Date.now() - 60_000).toISOString());
    expect(lost.failures[0]?.error).toMatchObject({
      code: 'conflict_concurrent_update',
      server_updated_at: updated_at,
      server_row: { id, updated_at, sync_version: 1 },
    });
    // Equal stamps let the edit through. It makes version 2, and the next edit makes version 3.
    expect((await edit('equal', updated_at)).successes).toHaveLength(1);
    // A clock that runs ahead must not win for ever.
    const { data } = await edit('ahead', new Date(Date.now() + 3_600_000).toISOString());
    expect(data).toMatchObject({ content: 'ahead', sync_version: 3 });
    // `write` puts its own stamp over the one sent. If the hour ahead were stored, edits from
    // clocks that run right would lose until that hour had passed.
    expect(Date.parse(data.updated_at)).toBeLessThan(Date.now() + 1000);
  });

  test('each mutation is independent, and refusals name their reason', async () => {
    const trainer = await TestClient.signIn(server, server.account('trainer'));
    // The test needs the last contract to belong to a client whom this trainer does not look
    // after.
    const foreign = server.database.find('client_contracts').at(-1);
    // An id that no row has; it serves as company, as parent and as the row to change.
    const missing = randomUUID();
    // Each mutation stands beside the code it should be refused with, or null if it should
    // succeed. They all go in one push, so the three successes also show that refusals around them
    // do no harm. `2026-02-30` has the form of a date but is no day of the calendar, and
    // `weekdays` is accepted as the text `{}` but not as an object.
    const cases: readonly (readonly [GivenMutation, string | null])[] = [
      [create({ user_id: clientId, content: 'fine' }), null],
      [create({ is_group: false }, 'chat_conversations'), null],
      [create({ user_id: clientId, colour: 'red' }), 'validation_error'],
      [create({ user_id: clientId, content: 7 }), 'validation_error'],
      [create({ user_id: clientId, updated_at: 'yesterday' }), 'validation_error'],
      [create({ user_id: clientId, log_date: '2026-02-30' }, 'cycle_logs'), 'validation_error'],
      [create({ schedule_type: 'daily' }, 'task_generators'), 'validation_error'],
      [create({ user_id: clientId, weekdays: '{}' }, 'habits'), null],
      [create({ user_id: clientId, weekdays: {} }, 'habits'), 'validation_error'],
      [create({ user_id: clientId, company_id: missing }), 'tenant_mismatch'],
      [create({ user_id: clientId, client_contract_id: missing }), 'fk_parent_missing'],
      [create({ user_id: foreign?.client_id, content: 'not my client' }), 'permission_denied'],
      [create({ name: 'New' }, 'client_groups'), 'permission_denied'],
      [create({ title: 'Course', is_public: true }, 'kb_courses'), 'permission_denied'],
      [create({}, 'no_such_table'), 'invalid_table'],
      [create({}, 'invoices'), 'table_not_configured'],
      [{ ...create({}), operation: 'merge' }, 'unknown_operation'],
      [{ ...create({ id: missing, content: '' }), operation: 'update' }, 'conflict_not_found'],
      [{ ...create({ id: missing }), operation: 'delete' }, 'conflict_not_found'],
    ];
    const { failures, successes } = await trainer.push(...cases.map(([mutation]) => mutation));
    expect(successes).toHaveLength(3);
    // `flatMap` drops the empty arrays that stand in for null, which leaves the 16 expected codes.
    // Failures must come in the order of the batch.
    expect(failures.map(({ error }) => error.code)).toEqual(
      cases.flatMap(([, code]) => code ?? []),
    );
  });

  test('what may only be read is refused, also when it is deleted', async () => {
    const trainer = await TestClient.signIn(server, server.account('trainer'));
    // The exercise belongs to no company and the generator to the manager, so neither is the
    // trainer's own. Both rows exist, and the answer must be `permission_denied` rather than
    // `conflict_not_found`.
    const shared = server.database.write('exercises', { name: 'Squat', company_id: null });
    const own = { creator_id: server.account('manager').userId, company_id: server.companyId };
    const foreign = server.database.write('task_generators', { ...own, name: 'Weekly' });
    const { failures } = await trainer.push(
      { table: 'exercises', operation: 'delete', payload: { id: shared.id } },
      { table: 'task_generators', operation: 'update', payload: { id: foreign.id, name: 'x' } },
    );
    expect(failures.map(({ error }) => error.code)).toEqual(Array(2).fill('permission_denied'));
  });

  test('nobody writes about the people of another company', async () => {
    const stranger = { email: 'owner@elsewhere.example', password: 'a long password' };
    await server.people.create({ ...stranger, companyId: randomUUID(), roles: ['owner'] });
    const outside = await TestClient.signIn(server, stranger);
    const [group] = server.database.find('client_groups');
    // The client and the group are taken from the demo's own company, so the refusals are about
    // the company and not about a missing parent.
    const { failures } = await outside.push(
      create({ user_id: clientId, content: 'spied' }),
      create({ group_id: group?.id, client_id: clientId }, 'client_group_memberships'),
    );
    expect(failures.map(({ error }) => error.code)).toEqual(Array(2).fill('tenant_mismatch'));
  });

  test('own health data under a consent that has changed since are refused, edits too', async () => {
    const person = await TestClient.signIn(server, server.account('client'));
    const entry = { user_id: clientId, entry_date: '2026-05-01', food_name: 'Soup', calories: 300 };
    const { data } = await person.push(create(entry, 'nutrition_entries'));
    // The edit names neither the person nor the date, so the check has to take the rest from the
    // stored row.
    const edit = {
      table: 'nutrition_entries',
      operation: 'update',
      payload: { id: data.id, calories: 350 },
    };
    // Raised after the entry was stored: the create went through, and the edit that follows
    // without a matching epoch is refused.
    server.epochs.raise(clientId, 'nutrition');
    const [refused] = (await person.push(edit)).failures;
    expect(refused?.error.code).toBe('health_consent_epoch_changed');
    const mutations = [{ id: randomUUID(), ...edit }];
    // After a single raise, epoch 1 is accepted. `send` is used here because the header has to be
    // set by hand.
    const headers = { 'X-Health-Consent-Epochs': '{"nutrition":1}' };
    const entered = await person.send('POST', '/api/v1/sync/batch', { mutations }, headers);
    expect(entered.body).toMatchObject({ success: true });
  });

  test('a deleted row is missing until it is restored', async () => {
    const { id } = writeNote('back');
    const change = (operation: string, columns = {}) =>
      owner.push({ table: 'client_notes', operation, payload: { id, ...columns } });
    expect((await change('delete')).successes).toHaveLength(1);
    // An update that does not clear `deleted_at` finds no row. The content `back` further down
    // shows that this refused edit left nothing behind.
    expect((await change('update', { content: 'x' })).failures).toHaveLength(1);
    expect((await change('update', { deleted_at: null })).data).toMatchObject({
      deleted_at: null,
      content: 'back',
    });
  });

  test('a batch that is too large is refused whole', async () => {
    const mutations = Array.from({ length: 201 }, () => ({ id: randomUUID(), ...create({}) }));
    const answer = await owner.send('POST', '/api/v1/sync/batch', { mutations });
    // The status covers the whole request, whereas a refused mutation in an accepted batch is
    // listed under `failures`.
    expect(answer.status).toBe(413);
  });
});

test('a lost response leaves the write applied, a cut request does not', async () => {
  const batch = 'POST /api/v1/sync/batch';
  const note = (content: string) => ({
    table: 'client_notes',
    operation: 'create',
    payload: { user_id: clientId, content },
  });
  // To the client both cuts look the same, a push that rejects. Only the database tells them
  // apart: the first never reaches the write, the second loses the reply after it.
  server.faults.next(batch, { before: 'cut' });
  await expect(owner.push(note('never came'))).rejects.toThrow();
  server.faults.next(batch, { after: 'cut' });
  await expect(owner.push(note('never answered'))).rejects.toThrow();
  expect(server.database.find('client_notes').map(({ content }) => content)).toEqual([
    'never answered',
  ]);
  // The journal records both requests as cut, including the one whose write was applied.
  expect((await server.journal.ended(batch, 2)).map(({ outcome }) => outcome)).toEqual([
    'cut',
    'cut',
  ]);
});

test('the server goes away and comes back at the same address', async () => {
  await server.goOffline();
  await expect(owner.pull('client_notes')).rejects.toThrow();
  await server.goOnline();
  // The client signed in before the outage and is used again unchanged, so both its address and
  // its session must still hold.
  expect((await owner.pull('client_notes')).data).toEqual([]);
});

/*
 * Checks hints, purge orders and access changes against a demo server that is started afresh for
 * each test. Changes go in through a signed-in client's push or straight into the server's
 * database. Their effects are then read in two places: the messages a subscriber has heard, which
 * arrive over the network and have to be waited for, and the rows of staff_scope_revocations,
 * which are the open markers of lost access. Tests about periods move the server's clock instead
 * of waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import { TestClient } from '../testing/client';
import { connect, Subscriber } from '../testing/subscriber';

let server: DemoServer;
let subscribers: Subscriber[];

beforeEach(async () => {
  server = await startDemoServer();
  // Without a fresh list, the next cleanup would close the subscribers of earlier tests a second
  // time.
  subscribers = [];
});
afterEach(async () => {
  // Subscribers go first, while the broker they are connected to is still running.
  await Promise.all(subscribers.map((subscriber) => subscriber.close()));
  await server.close();
});

const signIn = (role: string) => TestClient.signIn(server, server.account(role));

/**
 * Registers the subscriber for the cleanup after the test. Tests that close a connection
 * themselves call Subscriber.start directly, so that it isn't closed twice.
 */
async function listen(...args: Parameters<typeof Subscriber.start>): Promise<Subscriber> {
  const subscriber = await Subscriber.start(...args);
  subscribers.push(subscriber);
  return subscriber;
}

/**
 * A function, because the server and its accounts exist only once beforeEach has run.
 */
const note = (content: string) => ({
  table: 'client_notes',
  operation: 'create',
  payload: { user_id: server.account('client').userId, content },
});

test('a write is hinted to the staff of its company and to nobody else', async () => {
  const stranger = { email: 'owner@elsewhere.example', password: 'a long password' };
  // An owner too, but of a company with a random id, so only the company can keep the hints away.
  await server.people.create({ ...stranger, companyId: crypto.randomUUID(), roles: ['owner'] });
  const owner = await signIn('owner');
  const colleague = await listen(await signIn('trainer'));
  const others = [
    await listen(await signIn('client')),
    await listen(await TestClient.signIn(server, stranger)),
  ];

  // Three notes in two pushes make two messages: a single row is announced as created, two rows in
  // one push together as one batch_sync.
  await owner.push(note('one'));
  await owner.push(note('two'), note('three'));

  await vi.waitFor(() => expect(colleague.heard).toHaveLength(2));
  expect(colleague.heard.map(({ body }) => body)).toEqual([
    { t: 'client_notes', op: 'created' },
    { t: 'client_notes', op: 'batch_sync' },
  ]);
  // Looked at only after the colleague has heard both hints, since an empty list right after the
  // push would prove little.
  expect(others.map(({ heard }) => heard)).toEqual([[], []]);
});

test('messages wait for a client that is away', async () => {
  const owner = await signIn('owner');
  // A fixed client id with clean set to false makes the broker keep the subscription, and queue
  // messages for it, while the client is disconnected.
  const session = { clientId: 'workstation', clean: false };
  const before = await Subscriber.start(owner, session);
  await before.close();
  await owner.push(note('while away'));

  const after = await listen(owner, session);
  await vi.waitFor(() => expect(after.heard).toHaveLength(1));
});

test('a client that returns before its lost link is given up goes on listening', async () => {
  const owner = await signIn('owner');
  const session = { clientId: 'workstation', clean: false };
  // Stays open while the second connection arrives under the same client id, as when a laptop
  // wakes up before the broker has noticed the broken link.
  const lost = await Subscriber.start(owner, session);
  const returned = await listen(owner, session);
  await owner.push(note('after waking up'));
  await vi.waitFor(() => expect(returned.heard).toHaveLength(1));
  // The new connection has taken the place of the old one instead of standing beside it.
  expect(server.broker.clients).toHaveLength(1);
  await lost.close();
});

test('nobody listens to another person', async () => {
  // Connects without subscribing, so that the only subscription tried is the foreign one. The
  // caller is an owner, so even that role doesn't open a colleague's topic.
  const link = await connect(await signIn('owner'));
  const foreign = `quorvandel/users/${server.account('trainer').userId}/sync-hints`;
  await expect(link.subscribeAsync(foreign, { qos: 1 })).rejects.toThrow();
  await link.endAsync();
});

test('a stale token is refused', async () => {
  const owner = await signIn('owner');
  // Uses up one refusal: the first attempt fails, and the second one, with nothing else changed,
  // gets through.
  server.broker.refusals = 1;
  await expect(connect(owner)).rejects.toThrow('Connection refused: Not authorized');
  await (await connect(owner)).endAsync();

  // Now the lifetime of the access is what fails the connection, not the counter above.
  server.sessions.accessSeconds = 0;
  await expect(connect(owner)).rejects.toThrow('Connection refused: Not authorized');
});

test('a trainer who loses a client is ordered to drop it, until access comes back', async () => {
  const { userId } = server.account('trainer');
  // As of everybody who had an account before the invitation.
  server.people.change(userId, { roles: ['personal_free', 'trainer'] });
  const trainer = await listen(await signIn('trainer'));
  const [assignment] = server.database.find(
    'client_trainer_assignments',
    (row) => row.trainer_id === userId,
  );
  const contract = server.database.get('client_contracts', assignment?.client_contract_id);
  const markers = () => server.database.find('staff_scope_revocations');

  // Takes away the path from trainer to client. The purge orders then write a marker, and the
  // commit of that marker is what publishes the message awaited below.
  server.database.delete('client_trainer_assignments', String(assignment?.id));
  await vi.waitFor(() =>
    expect(trainer.heard.map(({ body }) => body)).toContainEqual({
      t: '__scope_purge',
      puid: contract?.client_id,
      pcid: contract?.id,
    }),
  );
  // Needs no waiting, since the order just heard was made from this marker.
  expect(markers()).toMatchObject([{ staff_user_id: userId, client_id: contract?.client_id }]);

  const back = { trainer_id: userId, client_contract_id: contract?.id };
  // A new assignment on the same contract restores the tie, which deletes the marker. It is read
  // at once, so it has to be gone by the time the write returns.
  server.database.write('client_trainer_assignments', { ...back, company_id: server.companyId });
  expect(markers()).toEqual([]);
});

test('a substitution begins and ends with the clock', async () => {
  const { database, clock, sessions, companyId: company_id } = server;
  // Thirty days, because the clock moves 21 days ahead in all while the trainer stays signed in.
  sessions.accessSeconds = 30 * 86_400;
  const { userId: me } = server.account('trainer');
  const [theirs] = database.find('client_trainer_assignments', (row) => row.trainer_id !== me);
  const client_id = database.get('client_contracts', theirs?.client_contract_id)?.client_id;
  // Counts from the clock's present time at each call, not from the start of the test. After the
  // clock is set to day 11, day(10) therefore means day 21, one day after the substitution has
  // ended on day 20.
  const day = (offset: number) => new Date(clock.now() + offset * 86_400_000);
  const covered = { absent_trainer_id: theirs?.trainer_id, substitute_trainer_id: me };
  const period = { starts_at: day(10).toISOString(), ends_at: day(20).toISOString() };
  database.write('trainer_substitutions', { company_id, ...covered, ...period, status: 'active' });
  const trainer = await signIn('trainer');
  const clients = async () => (await trainer.pull('client_contracts')).data.map((c) => c.client_id);
  const markers = () =>
    database.find('staff_scope_revocations', (row) => row.staff_user_id === me).length;
  expect(await clients()).not.toContain(client_id);

  clock.set(day(11));
  // Nothing is written when the period begins, so the server has to notice the new time by itself.
  // Polling gives it room to do so.
  await expect.poll(clients).toContain(client_id);
  expect(markers()).toBe(0);
  clock.set(day(10));
  await expect.poll(clients).not.toContain(client_id);
  await expect.poll(markers).toBeGreaterThan(0);
});

test('a renewal with another trainer hands the client over on its first day', async () => {
  const { database, clock, companyId: company_id } = server;
  const [mine] = database.find('client_trainer_assignments');
  // Fails the test if the demo data holds no assignment, and spares the lines below from handling
  // undefined.
  const { trainer_id, client_contract_id: renewed_from_id } = mine ?? expect.unreachable();
  const client_id = database.get('client_contracts', renewed_from_id)?.client_id;
  const day = (offset: number) => new Date(clock.now() + offset * 86_400_000);
  const at = clock.instant();
  const next = { company_id, client_id, renewed_from_id, renewed_at: at, status: 'active' };
  const start_date = day(5).toISOString().slice(0, 10);
  const { id: client_contract_id } = database.write('client_contracts', { ...next, start_date });
  const colleague = server.account('owner').userId;
  const theirs = { company_id, client_contract_id, trainer_id: colleague };
  database.write('client_trainer_assignments', theirs);
  // The old contract is archived today although the next one starts in five days. The former
  // trainer must keep the client in between, so no marker may appear yet.
  database.write('client_contracts', { id: renewed_from_id, status: 'archived', ended_at: at });
  const markers = () => database.find('staff_scope_revocations');
  expect(markers()).toEqual([]);
  // One day past the start date of the renewal, when the colleague's contract has taken over.
  clock.set(day(6));
  await expect.poll(markers).toMatchObject([{ staff_user_id: trainer_id, client_id }]);
});

test('a cancelled substitution takes the absent trainer’s clients away again', () => {
  const { database, companyId: company_id } = server;
  const [absent, substitute] = database.find(
    'user_company_roles',
    ({ role }) => role === 'trainer',
  );
  // Wide enough to contain the present, so the substitution is in force as soon as it is written.
  const period = { starts_at: '2020-01-01T00:00:00Z', ends_at: '2099-01-01T00:00:00Z' };
  const staff = {
    absent_trainer_id: absent?.user_id,
    substitute_trainer_id: substitute?.user_id,
  };
  const row = { company_id, ...staff, ...period, status: 'active' };
  const markers = () => database.find('staff_scope_revocations');
  const { id } = database.write('trainer_substitutions', row);
  expect(markers()).toEqual([]);
  // Changes only the status of the existing row. Its commit makes the purge orders go through the
  // absent trainer's assignments once more, now without the substitution as a path.
  database.write('trainer_substitutions', { id, status: 'cancelled' });
  const lost = database.find('client_trainer_assignments', (a) => a.trainer_id === absent?.user_id);
  // One marker per assignment holds as long as each leads to another client and the substitute has
  // no own tie to any of them, because a second marker for the same pair is not written.
  expect(markers()).toHaveLength(lost.length);
  expect(markers()[0]).toMatchObject({ staff_user_id: substitute?.user_id });
  // A manager sees every client.
  database.write('user_company_roles', { id: substitute?.id, role: 'manager' });
  expect(markers()).toEqual([]);
});

test('whoever looked after a client under an earlier contract loses them with the present one', () => {
  const { database, companyId: company_id } = server;
  const [present] = database.find('client_trainer_assignments');
  const { trainer_id, client_contract_id } = present ?? expect.unreachable();
  const client_id = database.get('client_contracts', client_contract_id)?.client_id;
  const past = { status: 'archived', start_date: '2020-01-01', end_date: '2020-06-30' };
  const earlier = database.write('client_contracts', { company_id, client_id, ...past });
  // Puts the same trainer on the archived contract too, so that this client has two assignments
  // naming one trainer.
  const former = { company_id, client_contract_id: earlier.id, trainer_id };
  database.write('client_trainer_assignments', former);
  const markers = () => database.find('staff_scope_revocations');
  expect(markers()).toEqual([]);
  const colleague = server.accounts.find(
    ({ userId, role }) => role === 'trainer' && userId !== trainer_id,
  )?.userId;
  const next = { company_id, client_contract_id, trainer_id: colleague };
  database.write('client_trainer_assignments', next);
  // The colleague is already assigned by now, so the client changes hands without a gap.
  database.delete('client_trainer_assignments', String(present?.id));
  // Both assignments of the former trainer are examined, the deleted one included, yet one marker
  // results: the second finds that of the first. The archived contract gives no access by itself.
  expect(markers()).toMatchObject([{ staff_user_id: trainer_id, client_id }]);
});

test('a trainer whose contract ends loses the client to the colleague whose contract goes on', () => {
  const { database, companyId: company_id } = server;
  const [mine] = database.find('client_trainer_assignments');
  const { trainer_id, client_contract_id: id } = mine ?? expect.unreachable();
  const client_id = database.get('client_contracts', id)?.client_id;
  const other = { company_id, client_id, status: 'active', start_date: '2020-01-01' };
  const { id: client_contract_id } = database.write('client_contracts', other);
  const colleague = server.account('owner').userId;
  const theirs = { company_id, client_contract_id, trainer_id: colleague };
  database.write('client_trainer_assignments', theirs);
  const markers = () => database.find('staff_scope_revocations');
  // The assignment itself stays as it is. Only the contract behind it ends, and the client's other
  // contract names somebody else.
  database.write('client_contracts', { id, status: 'terminated' });
  expect(markers()).toMatchObject([{ staff_user_id: trainer_id, client_id }]);
  database.write('client_contracts', { id, status: 'active' });
  expect(markers()).toEqual([]);
});

test.each(['substitution', 'assignment'])(
  'a %s ships the older rows of the new client, once',
  async (path) => {
    const { database, companyId: company_id } = server;
    const me = server.account('trainer').userId;
    const [theirs] = database.find('client_trainer_assignments', (row) => row.trainer_id !== me);
    const { trainer_id, client_contract_id } = theirs ?? expect.unreachable();
    const user_id = database.get('client_contracts', client_contract_id)?.client_id;
    // Written before the first pull, so the cursor of that pull is already later than this note.
    const old = database.write('client_notes', { company_id, user_id, content: 'old' });
    const trainer = await signIn('trainer');
    const listener = await listen(trainer);
    const pullFrom = (cursor: string) =>
      trainer.pull('client_notes', `cursor=${encodeURIComponent(cursor)}`);
    const first = await pullFrom('');
    // The trainer has no path to this client yet.
    expect(first.data).toEqual([]);

    if (path === 'assignment') {
      database.write('client_trainer_assignments', {
        company_id,
        client_contract_id,
        trainer_id: me,
      });
    } else {
      const period = { starts_at: '2020-01-01T00:00:00Z', ends_at: '2099-01-01T00:00:00Z' };
      const staff = { absent_trainer_id: trainer_id, substitute_trainer_id: me };
      database.write('trainer_substitutions', {
        company_id,
        ...staff,
        ...period,
        status: 'active',
      });
    }

    await vi.waitFor(() =>
      expect(listener.heard.map(({ body }) => body)).toContainEqual({
        t: 'client_notes',
        op: 'batch_sync',
      }),
    );
    // Continues from the cursor taken before access was gained. The old note comes nevertheless,
    // with its updated_at unchanged, so it is not shipped by pretending that it was edited.
    const second = await pullFrom(first.cursor);
    expect(second.data).toMatchObject([{ id: old.id, updated_at: old.updated_at }]);
    // The next cursor must have moved past the note, or each pull would ship it again.
    expect((await pullFrom(second.cursor)).data).toEqual([]);
  },
);

test('a withdrawn consent orders the staff to drop the data of its category', async () => {
  const owner = await listen(await signIn('owner'));
  const { userId: user_id } = server.account('client');
  const consent = { user_id, company_id: server.companyId, category: 'vitals' };
  const revoked_at = new Date().toISOString();
  // The order goes to accounts with a staff role in the company of the consent, and the owner is
  // one of them. It names the category in a list, here with one entry.
  server.database.write('health_data_consent', { ...consent, revoked_at });
  await vi.waitFor(() =>
    expect(owner.heard.map(({ body }) => body)).toContainEqual({
      t: '__health_purge',
      puid: user_id,
      pcats: ['vitals'],
    }),
  );
});

/*
 * Drives the company routes over a running demo server, as an owner, a trainer and sometimes a
 * newly invited guest. Requests go through `TestClient`, while `server.database` is used directly
 * to prepare rows and to check what was stored. A new server is started before each test and
 * closed after it, so rows written by one test do not reach the next.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type DemoServer, startDemoServer } from '../server';
import type { Row } from '../tables/stored-table';
import { TestClient } from '../testing/client';

let server: DemoServer;
let owner: TestClient;
let trainer: TestClient;

// Both sign-ins need the running server, so the order here matters.
beforeEach(async () => {
  server = await startDemoServer();
  owner = await TestClient.signIn(server, server.account('owner'));
  trainer = await TestClient.signIn(server, server.account('trainer'));
});
afterEach(() => server.close());

test('an invited trainer joins under the chosen manager', async () => {
  const { userId: assigned_to_manager } = server.account('manager');
  const invitation = { email: 'new@mail.example', role: 'trainer', message: '' };
  const invite = (body: object) => owner.send('POST', '/api/v2/invitations', body);
  // Even an empty trainer list is refused for the role trainer, because the route checks whether
  // the member is present and not what it holds.
  expect((await invite({ ...invitation, assigned_trainer_ids: [] })).status).toBe(422);
  const { id } = (await invite({ ...invitation, assigned_to_manager })).body;

  const password = 'a long password';
  const { userId } = await server.people.create({ email: invitation.email, password });
  server.database.write('profiles', { id: userId, email: invitation.email });
  // The cursor is taken after the guest's profile was written. The pull further down can therefore
  // bring that profile only if accepting the invitation writes it again.
  const { cursor } = await owner.pull('profiles');
  const guest = await TestClient.signIn(server, { email: invitation.email, password });
  expect(JSON.parse((await guest.get('/api/v2/invitations/pending')).text)).toMatchObject([
    { id, company_name: 'Nordhang Coaching', invited_role: 'trainer' },
  ]);
  // Accepting twice shows that an invitation is used up: the first call sets its status to
  // `accepted`, which no longer counts as open, so the second gets 409.
  const accept = () => guest.send('POST', '/api/v2/invitations/accept', { invitation_id: id });
  expect((await accept()).body).toMatchObject({ company_id: server.companyId, role: 'trainer' });
  expect((await accept()).status).toBe(409);
  expect((await owner.pull('profiles', `cursor=${cursor}`)).data).toMatchObject([{ id: userId }]);
  // The guest was signed in before joining and does not sign in again, so the new role and company
  // must take effect for the existing session.
  expect((await guest.pull('client_groups')).data.length).toBeGreaterThan(0);
  // The demo data may hold assignments already, so the newest row is the one compared.
  const assigned = server.database.find('manager_trainer_assignments');
  expect(assigned.at(-1)).toMatchObject({ manager_id: assigned_to_manager, trainer_id: userId });
});

test('a client who was prepared joins with the contract that was prepared', async () => {
  const { userId: trainer_id } = server.account('trainer');
  const [email, password] = ['prepared@mail.example', 'a long password'];
  const company_id = server.companyId;
  // Preparing creates the user id and a contract before the person has an account; the account is
  // then created under that same id, which is what ties the two together.
  const prepared = await trainer.send('POST', '/api/v1/clients/pre-create', { company_id, email });
  const { user_id: userId, contract_id: id } = prepared.body;
  await server.people.create({ userId: String(userId), email, password });
  const invitation = { email, role: 'client', message: '', assigned_trainer_ids: [trainer_id] };
  const { id: invitation_id } = (await owner.send('POST', '/api/v2/invitations', invitation)).body;
  const guest = await TestClient.signIn(server, { email, password });
  await guest.send('POST', '/api/v2/invitations/accept', { invitation_id });
  // One filter serves both tables: contracts are matched by the client's id, assignments by the
  // contract's id.
  const found = (table: 'client_contracts' | 'client_trainer_assignments', column: string) =>
    server.database.find(table, (row) => [userId, id].includes(row[column]));
  // `toMatchObject` also compares the length of a list, so a second contract made on joining would
  // fail here.
  expect(found('client_contracts', 'client_id')).toMatchObject([{ id }]);
  expect(found('client_trainer_assignments', 'client_contract_id')).toMatchObject([{ trainer_id }]);
});

test('a template and taking a client on complete the contract that is being prepared', async () => {
  const { database, companyId: company_id } = server;
  const { userId: trainer_id } = server.account('trainer');
  const person = { company_id, email: 'prepared@mail.example' };
  const prepared = await trainer.send('POST', '/api/v1/clients/pre-create', person);
  const { user_id: client_id, contract_id: id } = prepared.body;
  const ofContract = (table: 'client_goals' | 'client_trainer_assignments', column: string) =>
    database.find(table, (row) => row[column] === id);
  // A function rather than a value, as the contracts are looked at again after each step.
  const contracts = () => database.find('client_contracts', (row) => row.client_id === client_id);

  const seed = { metric_key: 'body_weight', title: 'Abnehmen' };
  const template = { name: 'Zwölf Wochen', goal_seeds: [seed], duration_days: 84 };
  const path = '/api/v2/staff/contract-templates';
  const { id: templateId } = (await owner.send('POST', path, template)).body;
  const apply = () =>
    owner.send('POST', `${path}/${templateId}/apply`, {
      client_user_id: client_id,
      start_date: '2027-01-04',
    });
  // The template fills in the prepared contract instead of adding another. Its single seed creates
  // one goal, and applying it again creates none.
  expect((await apply()).body).toMatchObject({ contract_id: id, goals_created: 1 });
  expect((await apply()).body).toMatchObject({ contract_id: id, goals_created: 0 });
  // The first day counts: 84 days from 4 January are that day plus 83, which is 28 March.
  const completed = { id, title: template.name, end_date: '2027-03-28' };
  expect(contracts()).toMatchObject([{ ...completed, status: 'pending' }]);
  expect(ofContract('client_goals', 'contract_id')).toHaveLength(1);

  // Taking the client on activates the same contract and leaves the template's title and end date
  // in place.
  await owner.send('POST', '/api/v2/staff/contracts', { client_id, trainer_ids: [trainer_id] });
  expect(contracts()).toMatchObject([{ ...completed, status: 'active' }]);
  expect(ofContract('client_trainer_assignments', 'client_contract_id')).toHaveLength(1);
});

test('a client has one group at a time, and the response brings the written rows', async () => {
  const path = `/api/v1/clients/${server.account('client').userId}/group`;
  // Two different groups are needed, so that the second assignment is a real change.
  const [first, second] = server.database.find('client_groups');
  const assign = (group_id: unknown) => owner.send('PUT', path, { group_id });
  await assign(first?.id);
  // The list in `sync_rows` has one row, the membership now pointing to the second group.
  const { body } = await assign(second?.id);
  expect(body).toMatchObject({
    group_id: second?.id,
    sync_rows: { client_group_memberships: [{ group_id: second?.id }] },
  });
  expect((await owner.get(path)).body.group).toMatchObject({ name: second?.name });

  // Settings of the group reach its members: nutrition goes off for the client, while workout,
  // which the group does not name, stays on.
  server.database.write('client_groups', {
    id: second?.id,
    feature_settings: { nutrition: false },
  });
  const features = `/api/v2/staff/clients/${server.account('client').userId}/feature-settings`;
  expect((await owner.get(features)).body).toMatchObject({ nutrition: false, workout: true });

  // From here the server leaves the written rows out of its responses, so the strict `toEqual`
  // expects `group_id` and nothing else.
  server.syncRows.leaveOut = 'all';
  expect((await assign(null)).body).toEqual({ group_id: null });
  expect((await owner.get(path)).body.group).toBeNull();
});

/** A client of the trainer's, or of somebody else's. */
function clientWhere(isOwn: boolean): string {
  // Assignments name contracts and not clients, so the trainer's contract ids are collected first
  // and a contract is then chosen by whether it is among them. The demo data must hold one of each
  // sort; without a match the result would be the text "undefined".
  const trainerId = server.account('trainer').userId;
  const own = server.database
    .find('client_trainer_assignments', (row) => row.trainer_id === trainerId)
    .map((row) => row.client_contract_id);
  const fits = (row: Row) => own.includes(row.id) === isOwn;
  return String(server.database.find('client_contracts', fits)[0]?.client_id);
}

test.each([
  ['the group', '/api/v1/clients/:id/group', { group_id: null }],
  ['the features', '/api/v2/staff/clients/:id/feature-settings', { nutrition: false }],
])('a trainer chooses %s of their own clients alone', async (_, path, choice) => {
  // The same choice is sent for both clients, so the differing status comes from whose client it
  // is.
  const choose = (clientId: string) => trainer.send('PUT', path.replace(':id', clientId), choice);
  expect((await choose(clientWhere(true))).status).toBe(200);
  expect((await choose(clientWhere(false))).status).toBe(403);
});

test('a trainer reads the measurements of their own clients alone', async () => {
  const measured = async (user_id: string) => {
    // The reading is taken at the very start of the window, so the test also relies on `from`
    // being inclusive.
    const [metric_key, from, to] = ['steps', '2030-01-01T00:00:00Z', '2030-01-02T00:00:00Z'];
    // Consent and a reading are written for both clients. A missing consent or measurement
    // therefore cannot explain the empty result for the other one.
    const grant = { category: 'activity', granted_at: from };
    server.database.write('health_data_consent', { user_id, ...grant });
    const reading = { metric_key, value_number: 9000, measured_at: from };
    server.database.write('metric_entries', { user_id, ...reading });
    const query = new URLSearchParams({ keys: metric_key, from, to });
    const path = `/api/v2/staff/clients/${user_id}/metric-entries/window`;
    return (await trainer.get(`${path}?${query}`)).body;
  };
  expect(await measured(clientWhere(true))).toMatchObject({ data: [{ value_number: 9000 }] });
  // The route answers a foreign client with an empty list, not with a refusal.
  expect(await measured(clientWhere(false))).toMatchObject({ data: [] });
});

test('company settings keep what a save does not name, except the contacts switch', async () => {
  const path = `/api/v1/companies/${server.companyId}/settings`;
  const cards = [{ id: 'steps', visible: true, locked: false }];
  // The first save turns the switch on and stores cards; the second names neither. The cards
  // survive because the document is merged, but the switch falls back to false.
  await owner.send('PUT', path, { allow_client_contacts: true, dashboard_cards: cards });
  const saved = await owner.send('PUT', path, { cycle_tracking_enabled: false });
  expect(saved.body).toMatchObject({
    allow_client_contacts: false,
    cycle_tracking_effective: false,
    dashboard_cards: cards,
  });
  // An empty list is refused, whereas null is the way to remove the list.
  expect((await owner.send('PUT', path, { dashboard_cards: [] })).status).toBe(400);
  const taken = await owner.send('PUT', path, { dashboard_cards: null });
  expect(taken.body.dashboard_cards).toBeNull();
  expect((await trainer.send('PUT', path, { allow_client_contacts: true })).status).toBe(403);
});

test('an edit of a day that is older than the stored one is stale', async () => {
  const [contract] = server.database.find('client_contracts');
  // Each edit brings a new random id but the same contract, feature and date, so the server has to
  // recognise the day by these. The instant is sent in the body and in the header.
  const edit = (note: string, at: number) => {
    const instant = new Date(at).toISOString();
    const body = {
      id: crypto.randomUUID(),
      feature: 'workout',
      override_date: '2030-01-01',
      mode: 'note',
      payload: null,
      note,
      client_contract_id: contract?.id,
      client_timestamp: instant,
    };
    const headers = { 'X-Client-Timestamp': instant };
    return owner.send('POST', '/api/v2/staff/day-overrides', body, headers);
  };
  const first = (await edit('first', Date.now())).body;
  // A minute older than the stored edit, it is not applied, and the answer gives the stored row's
  // `updated_at`.
  expect((await edit('older', Date.now() - 60_000)).body).toEqual({
    stale: true,
    updated_at: first.updated_at,
  });
  // One row represents a day, under the id that came first.
  expect((await edit('newer', Date.now() + 1)).body.id).toBe(first.id);
  // A list of one: three edits with three ids have left a single row, with the newest note.
  expect(server.database.find('day_overrides')).toMatchObject([{ note: 'newer' }]);
});

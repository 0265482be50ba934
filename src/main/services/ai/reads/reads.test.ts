/*
 * Stores rows for a client and reads them back through an assistant's tools, checking which
 * records come out, which are held back, and under what day, value or status they appear. Rows go
 * in through `app.given` or straight into `app.server.database`; the tools then read them by
 * domain, and the tests compare fields, notes or error codes. The tests share one `app` and a few
 * constants computed at load. That is why several remove or restore what they stored, and why many
 * look for their own ids rather than for an exact list. A read depends on a grant for the
 * contract, so some tests narrow, replace or revoke it and check the calls that follow.
 */
import { AI_DOMAINS, type AiDomain, DOMAIN_SOURCES } from '@shared/ai/domain-sources';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays, DAY_MS, isoMonday } from '@shared/days/civil-day';
import { HEALTH_CONSENT_MAP } from '@shared/metrics/catalogue';
import { expect, it, onTestFinished, vi } from 'vitest';
import { eachAssistant, pageSchema } from '../testing/each-assistant';

const ai = eachAssistant();
const { app } = ai;

/**
 * Follows the trainer's assignments to their contracts and takes the first that belongs to a
 * different client. Assignments whose contract is no longer live drop out through the empty list
 * in `flatMap`. The result can be undefined, hence the optional chaining at the callers. It is a
 * function because the rows are looked up when a test runs, not at load.
 */
const otherContract = () =>
  app.server.database
    .find(
      'client_trainer_assignments',
      (row) => row.trainer_id === app.server.account('trainer').userId,
    )
    .flatMap((row) => app.server.database.live('client_contracts', row.client_contract_id) ?? [])
    .find((row) => row.client_id !== app.contract.clientId);

/** One row in every source of a domain, tied to the contract by the source's first link. */
function givenRows(domain: AiDomain, contractId: unknown, clientId: unknown): unknown[] {
  // Holds the id of the row written for a table, so that a child source further down can link to
  // its parent. This relies on a domain's sources listing a parent before its children.
  const ids = new Map<string, unknown>();
  for (const {
    table,
    links: [link],
  } of DOMAIN_SOURCES[domain]) {
    // A source without a link can't be tied to a client, and one whose parent is `definitions`
    // finds no id in this map. Neither gets a row, so neither adds an id to look for.
    if (!link || (link.kind === 'parent' && link.parent === 'definitions')) continue;
    // Matters for client and contract links; for a parent link the value is ignored, and the
    // parent's id is taken from the map below.
    const owner = link.kind === 'client' ? clientId : contractId;
    // The metric key and the date go into the row whatever the table is. The link column comes
    // last, so it would win over an earlier column of the same name.
    const row = app.server.database.write(table, {
      company_id: app.server.companyId,
      ...{ metric_key: 'metric_1', override_date: '2024-03-07' },
      [link.column]: link.kind === 'parent' ? ids.get(link.parent) : owner,
    });
    ids.set(table, row.id);
  }
  return [...ids.values()];
}

// A profile and a contract exist already; consents and what they guard have a test below.
const SKIPPED = ['profile', 'contracts', 'permissions', 'cycle'];

// Domains without sources are left out because `givenRows` would return an empty list for them,
// and both expectations would then pass without having checked anything.
it.each(AI_DOMAINS.filter((name) => DOMAIN_SOURCES[name].length > 0 && !SKIPPED.includes(name)))(
  "%s holds the client's rows and none of another client",
  async (domain) => {
    const own = givenRows(domain, app.contract.id, app.contract.clientId);
    // The foreign rows are written before the read and have the same shape as the client's own, so
    // a missing owner filter would bring them into the result.
    const foreign = givenRows(domain, otherContract()?.id, otherContract()?.client_id);
    const ids = (await ai.read(domain)).map(({ fields }) => fields.id);
    // Other rows of the client may be there too, so the first check asks for a superset. The
    // second one is strict: not a single foreign id may appear.
    expect(ids).toEqual(expect.arrayContaining(own));
    expect(ids.filter((id) => foreign.includes(id))).toEqual([]);
  },
);

it('distinguishes available, withheld and forbidden domains', async () => {
  // The grant leaves out `notes` and nothing else. The inventory must still list that domain, with
  // a reason in place of its counts.
  await ai.grant(AI_DOMAINS.filter((domain) => domain !== 'notes'));
  const { domains } = await ai.tool('qv_get_data_inventory');
  const entries = jsonList(domains).map(asRecord);
  expect(entries.find(({ domain }) => domain === 'contracts')).toMatchObject({
    counts: { client_contracts: 1 },
  });
  // An exact list, so no third domain may lack counts. It also keeps two reasons apart: a domain
  // missing from the grant is `not_granted`, while finance is `unavailable` and carries an error
  // code.
  expect(entries.filter(({ counts }) => !counts)).toEqual([
    { domain: 'notes', availability: 'not_granted' },
    { domain: 'finance', availability: 'unavailable', error: 'scope_denied' },
  ]);
});

it("leaves out the client's other contract, and secrets", async () => {
  const note = { user_id: app.contract.clientId };
  // This note has the right client but another contract. A filter on `user_id` alone would let it
  // through.
  await app.given('client_notes', {
    ...note,
    client_contract_id: otherContract()?.id,
    content: 'Anderer Vertrag',
    created_at: '2020-01-01T12:00:00.000Z',
  });
  // The second note names no contract and has to be returned. Its signed link is replaced by a
  // marker, while the words around it stay as they were.
  await app.given('client_notes', {
    ...note,
    content: 'Siehe https://files.test/a?X-Amz-Signature=abc hier',
  });
  const contents = (await ai.read('notes')).map(({ fields }) => fields.content);
  expect(contents).toContain('Siehe [entfernt] hier');
  expect(contents).not.toContain('Anderer Vertrag');
  // The feed is searched as one string, so the foreign text would be found in whichever field it
  // turned up.
  expect(JSON.stringify(await ai.read('activity_feed'))).not.toContain('Anderer Vertrag');
  expect((await ai.read('profile'))[0]?.fields).not.toHaveProperty('token_epoch');
});

it("names the days of which the insights' calories are", async () => {
  const meal = {
    user_id: app.contract.clientId,
    entry_date: new Date().toISOString(),
    calories: 9,
  };
  const { id } = app.server.database.write('nutrition_entries', meal);
  // The meal is dated today and would otherwise remain in the shared database and count in the
  // calories of later tests.
  onTestFinished(() => void app.server.database.delete('nutrition_entries', String(id)));
  const { notes } = await ai.tool('qv_read_client_data', { domain: 'insights' });
  // Matches a full date, then "bis" and the start of a second one: the note has to give both ends
  // of the range, whichever day the test runs on.
  expect(String(notes)).toMatch(/Kalorien und Protein gelten für 20\d\d-\d\d-\d\d bis 20/);
});

// Domain, table and the column that holds the contract. Goals keep theirs in `contract_id`, the
// other two in `client_contract_id`, so the column has to be part of the case.
it.each([
  ['habits', 'habits', 'client_contract_id'],
  ['goals', 'client_goals', 'contract_id'],
  ['workout_plans', 'workout_plans', 'client_contract_id'],
] as const)(
  'says that the client has %s under an earlier contract, instead of none',
  async (domain, table, column) => {
    const { clientId } = app.contract;
    const notes = async () =>
      String((await ai.tool('qv_read_client_data', { domain, limit: 1 })).notes);
    // The baseline: without it, the phrase found later might have been there before the row under
    // the earlier contract was added.
    expect(await notes()).not.toContain('anderen Verträgen');
    const contract = await app.given('client_contracts', {
      client_id: clientId,
      status: 'archived',
    });
    // The row belongs to the same client but hangs on the archived contract. The read must not
    // pass over it in silence; the notes have to mention it.
    const row = await app.given(table, { user_id: clientId, [column]: contract.id });
    expect(await notes()).toContain('anderen Verträgen');
    // The feed gathers from other domains, so the same hint is expected there.
    const feed = await ai.tool('qv_read_client_data', { domain: 'activity_feed', limit: 1 });
    expect(String(feed.notes)).toContain('anderen Verträgen');
    // Takes the row away again, so that the next case's feed doesn't owe its hint to this one.
    app.server.database.delete(table, row.id);
  },
);

it('says that a conversation belongs to another contract', async () => {
  const { clientId } = app.contract;
  const earlier = { client_id: clientId, status: 'archived' };
  // The id is renamed on the way out so that it can serve directly as the column of the
  // conversation.
  const { id: client_contract_id } = await app.given('client_contracts', earlier);
  const { id } = await app.given('chat_conversations', { client_contract_id, is_group: false });
  // Client and trainer both become active participants of the conversation. What sets it apart
  // from one that belongs here is its contract.
  for (const user_id of [clientId, app.server.account('trainer').userId])
    await app.given('chat_conversation_participants', {
      conversation_id: id,
      user_id,
      is_active: true,
    });
  const { notes } = await ai.tool('qv_read_client_data', { domain: 'messages', limit: 1 });
  expect(String(notes)).toContain('anderen Verträgen');
});

it('says that a contract which was renewed ahead of time still runs, and when one has expired', async () => {
  const { id, clientId } = app.contract;
  // The test changes the shared contract itself, so its row is kept here and written back at the
  // end, whether the expectations hold or not.
  const before = app.server.database.get('client_contracts', id);
  onTestFinished(() => void app.server.database.write('client_contracts', { ...before, id }));
  // Passing the contract's own id changes that row instead of adding another. The first contract
  // read back is then the one under test.
  const read = async (columns: object) => {
    await app.given('client_contracts', { id, ...columns });
    return (await ai.read('contracts'))[0]?.fields;
  };
  const today = new Date().toISOString();
  // With today at 2024-03-08 these are 2024-03-07, 2024-03-17 and 2024-03-18: the end that has
  // passed, the end still ahead, and the renewal's start on the day after it.
  const [yesterday, end, next] = [-1, 9, 10].map((days) => addDays(today.slice(0, 10), days));
  const expired = { status: 'expired', to: yesterday };
  // The stored status still says `active`, but the end date was yesterday. The date decides, and
  // the contract reads as `expired`.
  expect(await read({ status: 'active', end_date: yesterday })).toMatchObject(expired);
  await app.given('client_contracts', {
    client_id: clientId,
    status: 'active',
    start_date: next,
    renewed_from_id: id,
    renewed_at: today,
  });
  // The opposite case: stored as archived and ended today, yet its end date is nine days ahead and
  // a renewal follows on day ten. Until that end it has to read as `active`.
  const renewed = { status: 'archived', end_date: end, ended_at: today };
  expect(await read(renewed)).toMatchObject({ status: 'active', to: end });
});

it('tells a renewal from its predecessor, and goes on there with what it has noted down', async () => {
  const { id, clientId } = app.contract;
  const goal = { title: 'Abnehmen', category: 'progress', unit: 'kg' };
  const figures = { start_value: 90, target_value: 80 };
  const days = { entry_date: '2030-01-01', deadline: '2030-06-01' };
  const phase = { name: 'Aufbau', start_date: '2030-01-01', end_date: null };
  // Each entry is written while the first contract is the granted one. `apply` returns a list of
  // steps, and the first step's id is what gets looked up again under the renewal.
  const written = [
    ['goals', 'client_goals', await ai.apply('goals', { ...goal, ...figures, ...days })],
    ['phases', 'phases', await ai.apply('phase_change', phase)],
    ['notes', 'client_notes', await ai.apply('note', { body: 'Knie schonen' })],
  ] as const;
  // The start in 2040 keeps the renewal in the future, so the first contract is still the running
  // one when both are listed.
  const renewal = { client_id: clientId, status: 'active', start_date: '2040-01-01' };
  const next = await app.given('client_contracts', { ...renewal, renewed_from_id: id });
  onTestFinished(() => void app.server.database.delete('client_contracts', next.id));
  // Moves the grant to the renewal. The lookups below therefore start from the new contract and
  // have to reach rows that were written under its predecessor.
  await ai.grant(AI_DOMAINS, { id: next.id, clientId });
  for (const [domain, table, [step]] of written)
    expect(await ai.ref(domain, table, step?.id)).toBeTruthy();
  // Both contracts appear under one client, the predecessor first. The renewal is stored as
  // `active` but reported as `upcoming`, since its start date hasn't come.
  expect(await ai.service.call(ai.connectionId, 'qv_list_clients', {})).toMatchObject({
    data: { items: [{ contracts: [{ status: 'active' }, { status: 'upcoming' }] }] },
  });
});

it("doesn't return a client's row as a catalogue item", async () => {
  const user_id = otherContract()?.client_id;
  // Both tables can hold rows of a client, so the catalogue lookup must check whose row it is. The
  // refusal is `not_found`, the same code as for a reference that has been forgotten.
  for (const table of ['phases', 'client_notes'] as const) {
    const { id } = await app.given(table, { user_id });
    await expect(ai.libraryRef(table, id)).rejects.toThrow('not_found');
  }
});

it('lists only granted clients, and opens only granted domains', async () => {
  await ai.grant(['notes']);
  const listed = await ai.service.call(ai.connectionId, 'qv_list_clients', {});
  expect(listed).toMatchObject({ data: { items: [{ contracts: [{ domains: ['notes'] }] }] } });
  await expect(ai.read('metrics')).rejects.toThrow('scope_denied');
  // The grant limits proposals as well as reads: a task lies outside `notes` and is refused with
  // the same code.
  await expect(ai.propose('task', { title: 'Anrufen' })).rejects.toThrow('scope_denied');

  const { clientId } = app.contract;
  // Pairs the client with a contract that belongs to someone else. The grant has to compare the
  // two instead of accepting any contract id the trainer can see.
  const crossed = { connectionId: ai.connectionId, clientId, domains: ['notes'] };
  await expect(
    ai.service.grant({ ...crossed, contractId: String(otherContract()?.id) }),
  ).rejects.toMatchObject({ code: 'scope_denied' });

  // From here on the list of clients can't be fetched. Granting an empty list of domains amounts
  // to a withdrawal, and that has to work without the list.
  vi.spyOn(ai.service.deps, 'clients').mockRejectedValue(new Error('Offline'));
  const contractId = app.contract.id;
  await ai.service.grant({ ...crossed, contractId, domains: [] });
  // The withdrawn grant is gone altogether, not kept with an empty list. A later read therefore
  // fails with `context_expired` and no longer with `scope_denied`.
  expect(ai.service.grantOf({ ...crossed, contractId })).toBeUndefined();
  await expect(ai.read('notes')).rejects.toThrow('context_expired');
});

it('forgets references with their context, and contexts with the process', async () => {
  const record_ref = await ai.ref('profile', 'profiles');
  expect(await ai.tool('qv_get_client_record', { record_ref })).toMatchObject({ record_ref });
  // A new grant replaces the context, and the reference handed out under the old one stops working
  // although the profile itself hasn't changed.
  await ai.grant();
  await expect(ai.tool('qv_get_client_record', { record_ref })).rejects.toThrow('not_found');
  // Contexts aren't carried over a restart of the service: a read without a fresh grant is
  // refused.
  await ai.startService();
  await expect(ai.read('profile')).rejects.toThrow('context_expired');
});

it('returns nothing when the connection is revoked during the query', async () => {
  // The original is taken before the spy replaces it, so the mock can still deliver the real rows.
  const { readTable } = ai.service.deps;
  // Revokes in the middle of a read, after any check made at its start. The rows do arrive, so the
  // permission must be checked again before they are returned.
  vi.spyOn(ai.service.deps, 'readTable').mockImplementation((table) => {
    ai.service.revoke(ai.connectionId);
    return readTable(table);
  });
  await expect(ai.read('notes')).rejects.toThrow('scope_denied');
});

/** A Monday of which a metric's page still shows the week. */
const MONDAY = isoMonday(addDays(new Date().toISOString().slice(0, 10), -30));
/**
 * Day 0 is the Monday, day 6 the Sunday, and day 7 the first day outside `WEEK`. Negative numbers
 * reach back before it.
 */
const dayOf = (days: number) => addDays(MONDAY, days);
/**
 * The end is exclusive: a reading on day 7 belongs to the next week.
 */
const WEEK = { kind: 'date', from: MONDAY, to_exclusive: dayOf(7) };

it('applies a period in the time zone of the client', async () => {
  const { clientId } = app.contract;
  app.server.database.write('profiles', { id: clientId, timezone: 'Europe/Berlin' });
  // The index doubles as the value. Reading 0 is taken on Sunday at 20:30 UTC, which is still
  // Sunday in Berlin; reading 1 at 23:30 UTC is already Monday there, in summer and in winter.
  for (const [value_number, time] of ['20:30', '23:30'].entries()) {
    const reading = { metric_key: 'metric_probe', measured_at: `${dayOf(6)}T${time}:00.000Z` };
    await app.given('metric_entries', { user_id: clientId, value_number, ...reading });
  }
  const filters = { metric_key: 'metric_probe' };
  // By UTC both readings would lie in the week. Counted in the client's zone, reading 0 remains.
  const page = await ai.tool('qv_read_client_data', { domain: 'metrics', period: WEEK, filters });
  expect(pageSchema.parse(page).items).toMatchObject([{ fields: { value_number: 0 } }]);
  const series = { series_key: 'metric_probe', resolution: 'day' };
  // The daily series must draw the line at the same midnight: one point on Sunday, and one on
  // Monday with the value 1.
  expect(await ai.tool('qv_read_metric_series', series)).toMatchObject({
    items: [{ start: dayOf(6) }, { start: dayOf(7), mean: 1 }],
  });
  // Its client doesn't withhold it: it has another name.
  await expect(ai.tool('qv_read_metric_series', { series_key: 'weight' })).rejects.toThrow(
    'qv_list_metrics',
  );
  // A filter that the domain doesn't know is refused with a message. Ignoring it would return
  // unfiltered rows as though they matched.
  await expect(
    ai.tool('qv_read_client_data', { domain: 'metrics', filters: { status: 'x' } }),
  ).rejects.toThrow('Dieser Filter gehört nicht zum Datenbereich.');
});

it('counts exceptions, ticks and sets on their day, whenever they were entered', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // The entry time is 20 March, well outside the week asked for below. Whatever is found there was
  // found by its own day or by that of its session.
  const [own, entered] = [{ user_id, client_contract_id }, '2024-03-20T10:00:00.000Z'];
  const late = { user_id, created_at: entered, completed_at: entered };
  const habit = await app.given('habits', { ...own, name: 'Dehnen', created_at: entered });
  const session = await app.given('workout_sessions', { ...late, scheduled_date: '2024-03-07' });
  // The exercise and its set have no scheduled day of their own, just the late timestamps. Their
  // day has to come from the session, for the set by way of the exercise.
  const entry = { ...late, workout_session_id: session.id };
  const { id: workout_session_exercise_id } = await app.given('workout_session_exercises', entry);
  await app.given('workout_session_sets', { ...late, workout_session_exercise_id });
  await app.given('habit_completions', {
    ...late,
    habit_id: habit.id,
    scheduled_date: '2024-03-07',
  });
  await app.given('day_overrides', { ...own, created_at: entered, override_date: '2024-03-07' });
  const period = { kind: 'date', from: '2024-03-04', to_exclusive: '2024-03-11' };
  const tables = [];
  for (const domain of ['schedules', 'habits', 'workout_sessions']) {
    const page = await ai.tool('qv_read_client_data', { domain, period });
    tables.push(...pageSchema.parse(page).items.map(({ entity_type }) => entity_type));
  }
  // The habit itself is missing here: it was created on 20 March, and just its tick falls in the
  // week. The list is exact, including the order of the tables within a page.
  expect(tables).toEqual([
    ...['day_overrides', 'habit_completions'],
    ...['workout_session_exercises', 'workout_session_sets', 'workout_sessions'],
  ]);
});

it('leaves a diary entry on its day for a client in America', async () => {
  const { clientId: user_id } = app.contract;
  app.server.database.write('profiles', { id: user_id, timezone: 'America/New_York' });
  // Midnight UTC is 19:00 on 7 March in New York. Converted like a moment in time, the entry would
  // slip out of the period for 8 March; a diary date has to be taken as it stands.
  const entry_date = '2024-03-08T00:00:00.000Z';
  const { id } = await app.given('nutrition_entries', { user_id, entry_date });
  const period = { kind: 'date', from: '2024-03-08', to_exclusive: '2024-03-09' };
  const page = await ai.tool('qv_read_client_data', { domain: 'nutrition_log', period });
  expect(pageSchema.parse(page).items).toMatchObject([{ fields: { id } }]);
});

it('reads a metric as its page shows it, and nothing that a client keeps back', async () => {
  const { clientId: user_id } = app.contract;
  app.server.database.write('profiles', { id: user_id, timezone: 'Europe/Berlin' });
  // Writes to the server's database directly, as device readings, with the day counted from
  // `MONDAY` and the time in UTC.
  const write = (metric_key: string, day: number, time: string, value_number: number) =>
    app.server.database.write('metric_entries', {
      ...{ user_id, company_id: app.server.companyId, metric_key, value_number },
      ...{ source_type: 'device', measured_at: `${dayOf(day)}T${time}:00.000Z` },
    });
  // The night to the second day, and the next one's beginning.
  write('sleep_deep_min', 0, '22:30', 40);
  // Together with the 40 minutes from the evening before, this makes the night that ends on day 1:
  // 40 + 30 = 70. The 50 minutes at 22:30 on day 1 count towards day 2.
  write('sleep_deep_min', 1, '02:00', 30);
  write('sleep_deep_min', 1, '22:30', 50);
  // A device states the day's total so far.
  write('steps', 1, '09:00', 2000);
  // Running totals must not be added up: the day has 9000 steps, not 11000.
  write('steps', 1, '18:00', 9000);
  const period = { kind: 'date', from: dayOf(1), to_exclusive: dayOf(2) };
  const read = async (series_key: string) =>
    (await ai.tool('qv_read_metric_series', { series_key, resolution: 'day', period })).items;
  const entered = async () => (await ai.read('metrics')).map(({ fields }) => fields.metric_key);

  // No consent has been given yet in this test, so both series are empty. They come back empty and
  // not as an error.
  expect([await read('sleep_deep_min'), await read('steps')]).toEqual([[], []]);
  // Consent is given by category, not by metric. The set below avoids granting twice should both
  // metrics fall into one category.
  const category = HEALTH_CONSENT_MAP;
  for (const each of new Set([category.sleep_deep_min, category.steps]))
    await app.given('health_data_consent', { user_id, category: each, granted_at: '2024-01-01' });
  expect(await read('sleep_deep_min')).toMatchObject([{ start: dayOf(1), sum: 70 }]);
  expect(await read('steps')).toMatchObject([{ start: dayOf(1), sum: 9000 }]);
  // The steps are readable as a series by now, but the device's single readings still don't appear
  // among the entries of the `metrics` domain.
  expect(await entered()).not.toContain('steps');
  const { items } = await ai.tool('qv_list_metrics', { limit: 200 });
  // Three readings were written, but the count is 2: it counts days, and two of the readings share
  // a night.
  const deep = { metric_key: 'sleep_deep_min', name: 'Tiefschlaf', count: 2 };
  expect(items).toContainEqual(expect.objectContaining(deep));
});

it('reads a measured day that is older than those which are cached', async () => {
  const own = { user_id: app.contract.clientId, company_id: app.server.companyId };
  await app.given('health_data_consent', {
    ...own,
    category: 'activity',
    granted_at: '2024-01-01',
  });
  // Counted from `MONDAY`, which lies 30 to 36 days back: one day is more than four months old,
  // the other about two weeks.
  const days = [dayOf(-100), dayOf(20)];
  for (const day of days)
    app.server.database.write('metric_entries', {
      ...{ ...own, metric_key: 'active_energy_kcal', value_number: 300 },
      ...{ source_type: 'device', measured_at: `${day}T10:00:00.000Z` },
    });
  // The listing runs first, and whatever it leaves in a cache must not hide the old day from the
  // series read after it.
  await ai.tool('qv_list_metrics');
  const { items } = await ai.tool('qv_read_metric_series', { series_key: 'active_energy_kcal' });
  // No period was given, so both days are expected, the older one first.
  expect(items).toMatchObject(days.map((start) => ({ start })));
});

it('averages a week by its days, of which each has the value typed last', async () => {
  const { clientId: user_id } = app.contract;
  for (const [day, time, value_number, source_type] of [
    [1, '06', 60, 'manual'],
    [1, '12', 62, 'trainer'],
    [4, '06', 61, 'manual'],
  ] as const) {
    // Day 1 gets 60 and later 62, day 4 gets 61. The source differs on purpose of the case: an
    // entry by the trainer replaces the client's when it is the later one.
    const reading = { metric_key: 'body_weight', measured_at: `${dayOf(day)}T${time}:00:00.000Z` };
    await app.given('metric_entries', { user_id, source_type, value_number, ...reading });
  }
  const week = { series_key: 'body_weight', resolution: 'week', period: WEEK };
  // Day 1 counts as 62 and day 4 as 61, so the mean is 123 / 2 = 61.5 over two days. Averaging the
  // three readings would give 61.
  expect(await ai.tool('qv_read_metric_series', week)).toMatchObject({
    items: [{ start: MONDAY, count: 2, mean: 61.5, last: 61 }],
    unit: 'kg',
  });
});

it('counts one answer a day, the one that corrects the others', async () => {
  const answer = { user_id: app.contract.clientId, metric_key: 'nutrition_logged' };
  // The correction comes a single millisecond after the first answer, so the order has to be exact
  // to the millisecond.
  for (const [value_boolean, time] of [
    [false, '12:00:00.000Z'],
    [true, '12:00:00.001Z'],
  ] as const) {
    const measured_at = `${dayOf(2)}T${time}`;
    await app.given('metric_entries', {
      ...{ ...answer, source_type: 'trainer', value_boolean, measured_at },
    });
  }
  const series = { series_key: 'nutrition_logged', period: WEEK };
  // A true answer counts as 1. If both answers counted, this would be a count of 2 and a mean of
  // 0.5.
  expect(await ai.tool('qv_read_metric_series', series)).toMatchObject({
    items: [{ start: dayOf(2), count: 1, mean: 1 }],
  });
});

it('reads height and weight only while their screen shows them', async () => {
  const { clientId: user_id } = app.contract;
  const { database } = app.server;
  const body = { height_cm: 180, weight_kg: 82.5 };
  database.write('profiles', { id: user_id, ...body });
  // Clears whatever consent for `body` the client already has on the server, so the first read
  // starts without one.
  for (const { id } of database.find(
    'health_data_consent',
    (row) => row.user_id === user_id && row.category === 'body',
  ))
    database.delete('health_data_consent', String(id));
  // The deletions went past the app, so the table is synced by hand before the profile is read.
  await (await app.modules()).sdkSyncService.syncSingleTable('health_data_consent');
  const read = async () => (await ai.read('profile'))[0]?.fields;
  // The fields are still there but null, so an assistant sees that they exist without learning the
  // values.
  expect(await read()).toMatchObject({ height_cm: null, weight_kg: null });
  const granted_at = '2024-01-01T00:00:00.000Z';
  // The profile isn't written again: the values were withheld when reading, and the consent alone
  // brings them back.
  await app.given('health_data_consent', { user_id, category: 'body', granted_at });
  expect(await read()).toMatchObject(body);
});

it('gives no start to a goal whose metric nobody has measured', async () => {
  const linked = { linked_metric_keys: '["hip_cm"]', unit: 'cm', target_value: 90 };
  // Start and current value are stored as 0, though no `hip_cm` reading was given. Passed on as
  // they are, they would claim a measurement of zero.
  const unread = { ...linked, start_value: 0, current_value: 0, status: 'in_progress' };
  const { id } = await app.given('client_goals', { user_id: app.contract.clientId, ...unread });
  const goal = (await ai.read('goals')).find(({ fields }) => fields.id === id);
  // The target was set by a person and stays; the two zeros turn into null.
  expect(goal?.fields).toMatchObject({ start_value: null, current_value: null, target_value: 90 });
  // As newer goals say it, by which an assistant filters.
  expect(goal?.fields.status).toBe('active');
});

it('counts a workout in the week for which it was planned, and a period when it began', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const own = { user_id, client_contract_id };
  // Begun on the Monday after the week but planned for its Sunday. By its start the workout would
  // fall outside `WEEK`.
  const started_at = `${dayOf(7)}T10:00:00.000Z`;
  await app.given('workout_sessions', { ...own, scheduled_date: dayOf(6), started_at });
  await app.given('cycle_periods', { ...own, start_date: dayOf(6) });
  // The cycle entry starts on the same Sunday, so both domains must count exactly one row.
  for (const domain of ['workout_sessions', 'cycle'])
    expect(await ai.tool('qv_read_client_data', { domain, period: WEEK })).toMatchObject({
      coverage: { total_count: 1 },
    });
});

it('lists metrics although phones send readings meanwhile', async () => {
  const { metricDailyMirrorService: mirror } = await import('../../metrics/daily-mirror-service');
  // Stands in for a reading that arrives while the list is being made: what has been read up to
  // then becomes invalid.
  const arrive = async () => mirror.invalidateReads();
  const ensure = vi.spyOn(mirror, 'ensureRecent');
  // Applies to the first three calls; after that the spy passes through to the real method.
  for (let count = 0; count < 3; count++) ensure.mockImplementationOnce(arrive);
  const { sdkStorage } = await import('../../persistence/sdk-storage');
  let arriving = 50;
  const revision = vi.spyOn(sdkStorage, 'getAnalyticsInputRevision');
  // Returns "50", "49" and so on down to "1", then stays at "0". Up to that point each call sees a
  // new revision, so waiting for two equal ones takes long, and the list must still be finished.
  revision.mockImplementation(() => String(arriving && arriving--));
  onTestFinished(() => revision.mockRestore());
  expect(await ai.tool('qv_list_metrics')).toMatchObject({ truncated: false });
});

it("names the company's own metrics, also before they are measured", async () => {
  // A random key, so that no metric from another test can be mistaken for this one.
  const metric_key = `metric_${crypto.randomUUID()}`;
  const metric = await app.given('progress_metrics', {
    metric_key,
    name: 'Griffkraft',
    unit: 'kg',
  });
  const listed = async () => (await ai.tool('qv_list_metrics', { limit: 200 })).items;
  const own = { metric_key, name: 'Griffkraft', unit: 'kg' };
  // The definition alone is enough for a place in the list, with a count of 0.
  expect(await listed()).toContainEqual(expect.objectContaining({ ...own, count: 0 }));
  const reading = { metric_id: metric.id, metric_key, value_number: 42, source_type: 'trainer' };
  const measured = { user_id: app.contract.clientId, measured_at: '2024-03-08T12:00:00.000Z' };
  await app.given('metric_entries', { ...measured, ...reading });
  expect(await listed()).toContainEqual(expect.objectContaining({ ...own, count: 1 }));
  // The unit can't come from the reading, which has none; it comes from the definition.
  const series = await ai.tool('qv_read_metric_series', { series_key: metric_key });
  expect(series).toMatchObject({ unit: 'kg' });
});

/**
 * `shown` marks the rows that a read must return. What counts is that the key is present, so the
 * other rows leave it out instead of setting it to false.
 */
const [shown, day] = [true, new Date().toISOString().slice(0, 10)];
const run = { started_at: `${day}T05:00:00.000Z`, duration_s: 1800 };
const exception = { feature: 'nutrition', override_date: '2031-03-03' };
/**
 * Two completions built on this share plan item, day and time, and so describe the same dose.
 */
const dose = { plan_item_id: crypto.randomUUID(), scheduled_date: day, scheduled_time: '08:00' };
/**
 * The id is used twice: for a course that is stored as deleted, and for an assignment that points
 * to it.
 */
const deleted = { id: crypto.randomUUID(), deleted_at: run.started_at };

// Domain, table and the rows to store in order. Where two rows compete, the order matters, because
// the later one has the later time.
it.each([
  // A phone names the client of a plan, an older application its contract.
  ['nutrition_plans', 'nutrition_plans', [{ client_contract_id: null, shown }]],
  ['workout_plans', 'workout_plans', [{ client_contract_id: null, shown }]],
  [
    'supplements',
    'supplement_plans',
    [
      { client_contract_id: null, shown },
      { user_id: null, shown },
    ],
  ],
  // Watch and phone have recorded the same run.
  ['external_activities', 'external_workouts', [{ ...run, hr_summary: '{}', shown }, run]],
  // Of the client's exception and the trainer's, the later one holds.
  [
    'schedules',
    'day_overrides',
    [
      { ...exception, mode: 'skip' },
      { ...exception, shown },
    ],
  ],
  // The client took it back.
  [
    'supplements',
    'supplement_completions',
    [
      { ...dose, status: 'taken' },
      { ...dose, status: 'skipped', shown },
    ],
  ],
  ['knowledge', 'kb_assignments', [{ course_id: deleted.id }, { shown }]],
] as const)('holds of %s what the screens show', async (domain, table, stored) => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // Columns of a case are spread after these, so a null there removes the client or the contract
  // from the row.
  const own = { user_id, ...(table !== 'external_workouts' && { client_contract_id }) };
  await app.given('kb_courses', deleted);
  const ids: unknown[] = [];
  // Takes the marker off before storing, since it isn't a column.
  for (const { shown: _, ...columns } of stored as readonly UnknownRecord[]) {
    // Of changes within one millisecond, none is the later one.
    app.server.clock.offsetMs += 1;
    ids.push((await app.given(table, { ...own, assigned_to: user_id, ...columns })).id);
  }
  const read = new Set((await ai.read(domain)).map(({ fields }) => fields.id));
  // Compares position by position: `ids` has the order of `stored`, so a failure shows which row
  // was wrongly returned or left out.
  expect(ids.map((id) => read.has(id))).toEqual(stored.map((row) => 'shown' in row));
});

it('calls the one nutrition plan active that the client follows', async () => {
  const [user_id, today] = [app.contract.clientId, Date.now()];
  const dayIn = (days: number) => new Date(today + days * DAY_MS).toISOString().slice(0, 10);
  // Start and end in days from today. The third plan started last but ended two days ago; of the
  // two still running, the second started later and is therefore the one in force.
  const periods = [
    [-30, 90],
    [-20, 90],
    [-10, -2],
  ].map(([from = 0, to = 0]) => ({ start_date: dayIn(from), end_date: dayIn(to) }));
  const ids: unknown[] = [];
  for (const period of periods)
    ids.push(
      (await app.given('nutrition_plans', { user_id, is_active: true, data: {}, ...period })).id,
    );
  const active = async () => {
    const plans = (await ai.read('nutrition_plans')).filter(({ fields }) => fields.is_active);
    return plans.map(({ fields }) => fields.id);
  };
  // All three are stored with `is_active` set, yet one is reported as active.
  expect(await active()).toEqual([ids[1]]);
  // Opening a single record must give the same answer as the list, although the stored flag of the
  // first plan says otherwise.
  const record_ref = await ai.ref('nutrition_plans', 'nutrition_plans', ids[0]);
  const { fields } = await ai.tool('qv_get_client_record', { record_ref });
  expect(fields).toMatchObject({ is_active: false });
  // After a renewal, it may be one that this assistant doesn't see.
  const { id: client_contract_id } = await app.given('client_contracts', { client_id: user_id });
  // This plan started yesterday, later than the others, but under another contract. It takes over
  // from the second plan without being visible here, so no plan is left to call active.
  const later = { user_id, client_contract_id, is_active: true, data: {}, start_date: dayIn(-1) };
  const { id } = await app.given('nutrition_plans', later);
  expect(await active()).toEqual([]);
  for (const each of [...ids, id]) app.server.database.delete('nutrition_plans', String(each));
});

it('names what was taken as it was prescribed then', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const { id: plan_id } = await app.given('supplement_plans', { user_id, client_contract_id });
  const prescribed = { user_id, plan_id, name: 'Magnesium', amount: 400, unit: 'mg' };
  const item = await app.given('supplement_plan_items', prescribed);
  const completed_at = new Date().toISOString();
  // The completion points to the item and stores neither name nor amount. Both have to be found by
  // what the item said at `completed_at`.
  const taken = { ...dose, user_id, plan_id, plan_item_id: item.id, status: 'taken', completed_at };
  const { id } = await app.given('supplement_completions', taken);
  const target = await ai.ref('supplements', 'supplement_plan_items', item.id);
  const zinc = { name: 'Zinc', amount: 25, unit: 'mg' };
  // Changes the same item after the dose was taken. The item must now read as zinc, the completion
  // still as 400 mg of magnesium.
  await ai.apply('supplement_item', zinc, target);
  const read = (await ai.read('supplements')).map(({ fields }) => fields);
  expect(read.find((fields) => fields.id === item.id)).toMatchObject(zinc);
  expect(read.find((fields) => fields.id === id)).toMatchObject({ name: 'Magnesium', amount: 400 });
});

it('returns what is planned without what was done about it, all of it or that of one plan', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // Creates a plan with one item and one completion, and returns the item's id before the plan's.
  // The order matters for the exact comparison further down.
  const givenPlan = async () => {
    const { id: plan_id } = await app.given('supplement_plans', { user_id, client_contract_id });
    const { id } = await app.given('supplement_plan_items', { user_id, plan_id, name: 'Zink' });
    // The item's id comes after the spread, replacing the random one in `dose`.
    await app.given('supplement_completions', { ...dose, user_id, plan_id, plan_item_id: id });
    return [id, plan_id];
  };
  const [plan, other] = [await givenPlan(), await givenPlan()];
  const read = async (selection: UnknownRecord) => {
    const args = { domain: 'supplements', limit: 200, ...selection };
    const { items } = pageSchema.parse(await ai.tool('qv_read_client_data', args));
    return items.map(({ fields }) => fields.id);
  };
  const entity_types = ['supplement_plans', 'supplement_plan_items'];
  const planned = await read({ entity_types });
  expect(planned).toEqual(expect.arrayContaining([...plan, ...other]));
  // Collects the completions of the whole database, including those of other tests: none may
  // appear when just plans and items were asked for.
  const rows = [...app.server.database.find('supplement_completions')].map(({ id }) => id);
  expect(planned.filter((id) => rows.includes(id))).toEqual([]);
  const owner_ref = await ai.ref('supplements', 'supplement_plans', plan[1]);
  // Narrowed to one plan, the result is its item and the plan itself, without the second plan and
  // without the completion.
  expect(await read({ owner_ref })).toEqual(plan);
  // A domain's name isn't an entity type. The error lists what would be valid, so an assistant can
  // correct its call.
  await expect(read({ entity_types: ['supplements'] })).rejects.toThrow('supplement_plan_items');
});

it('judges a day by what was planned for it then', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const deleted_at = new Date().toISOString();
  // Marks the client's existing plans as deleted, so that a training day left by another test
  // can't affect the percentages.
  for (const { id } of app.server.database.find('workout_plans', (row) => row.user_id === user_id))
    await app.given('workout_plans', { id, deleted_at });
  const dayAgo = (days: number) => addDays(day, -days);
  const start_date = dayAgo(20);
  const published_at = `${start_date}T08:00:00Z`;
  const plan = { user_id, client_contract_id, start_date, published_at, created_at: published_at };
  const { id: workout_plan_id } = await app.given('workout_plans', plan);
  // The plan has been in force for 20 days, and its one workout is set for three days ago.
  const workout = {
    user_id,
    workout_plan_id,
    specific_dates: [dayAgo(3)],
    created_at: published_at,
  };
  const { id } = await app.given('workouts', workout);
  const { mainSdkService } = await app.modules();
  // Moves the workout to two days ago, but the change is made today. It must not rewrite what was
  // planned on days that are already over.
  await mainSdkService.getOfflineRepo('workouts').update(id, { specific_dates: [dayAgo(2)] });
  const page = await ai.tool('qv_read_client_data', {
    domain: 'activity_feed',
    entity_types: ['activity_days'],
    period: { kind: 'date', from: dayAgo(4), to_exclusive: dayAgo(1) },
  });
  const days = pageSchema.parse(page).items.map(({ fields }) => fields);
  // Three days ago a workout was planned and not done: 0. Two days ago there was none yet as
  // things stood then, so the value is null, as it is for the day without any plan.
  expect(days.map((each) => [each.date, each.training_percent])).toEqual([
    [dayAgo(4), null],
    [dayAgo(3), 0],
    [dayAgo(2), null],
  ]);
});

it('calls a workout completed whose end came before its status', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  // The row still says `in_progress` but already has an end. Both the filter and the status
  // returned have to go by the end.
  const late = { status: 'in_progress', started_at: run.started_at, completed_at: run.started_at };
  const { id } = await app.given('workout_sessions', { user_id, client_contract_id, ...late });
  const filters = { status: 'completed' };
  const page = await ai.tool('qv_read_client_data', { domain: 'workout_sessions', filters });
  expect(pageSchema.parse(page).items).toContainEqual(
    expect.objectContaining({ fields: expect.objectContaining({ id, ...filters }) }),
  );
});

// Domain, table and the column whose date decides. The title is filled in from these three.
it.each([
  ['surveys', 'survey_responses', 'submitted_at'],
  ['files', 'file_uploads', 'uploaded_at'],
  ['workout_sessions', 'exercise_swap_logs', 'swapped_at'],
  ['workout_plans', 'progression_history', 'date'],
] as const)('counts %s on the day of %s.%s', async (domain, table, column) => {
  // Created on 20 March, while the deciding column says 7 March. Found by its creation, the row
  // would be missing from the one-day period below.
  const [user_id, created_at] = [app.contract.clientId, '2024-03-20T10:00:00.000Z'];
  const { id } = await app.given(table, {
    user_id,
    created_at,
    [column]: '2024-03-07T10:00:00.000Z',
  });
  const period = { kind: 'date', from: '2024-03-07', to_exclusive: '2024-03-08' };
  const page = await ai.tool('qv_read_client_data', { domain, period });
  expect(pageSchema.parse(page).items.map(({ fields }) => fields.id)).toContain(id);
});

it.each([
  ['that has left the library', { deleted_at: run.started_at }],
  ['that is retired', { is_retired: true }],
  ["of a colleague's own", { user_id: crypto.randomUUID() }],
])('names an exercise %s, and prescribes it no more', async (_, columns) => {
  const { id } = await app.given('exercises', { name: 'Nackendrücken', ...columns });
  const entity = { entity_type: 'exercises', id };
  // Looked up by id, the exercise still has its name, so an old plan that mentions it stays
  // readable.
  const { record_ref, fields } = await ai.tool('qv_get_catalog_item', entity);
  expect(fields).toMatchObject({ name: 'Nackendrücken' });
  // The reference returned with it can't be opened as a client's record.
  await expect(ai.tool('qv_get_client_record', { record_ref })).rejects.toThrow('not_found');
});

it('finds an exercise before its translation', async () => {
  const { id: exercise_id } = await app.given('exercises', { name: 'Rudern' });
  await app.given('exercise_translations', { exercise_id, name: 'Rudern am Zug' });
  const { items } = await ai.tool('qv_search_catalog', { kind: 'exercise', query: 'Rudern' });
  const types = ['exercises', 'exercise_translations'];
  // The exercise's name equals the query, the translation merely contains it. The comparison
  // covers length and order, so the exercise must come first.
  expect(items).toMatchObject(types.map((entity_type) => ({ entity_type })));
});

it("offers no phase from a colleague's library", async () => {
  const phase = { name: 'Aufbau im Herbst', is_template: true };
  // The trainer's own id and a random one for the colleague. Both phases match the search equally
  // well, so ownership alone tells them apart.
  const ids = [app.server.account('trainer').userId, crypto.randomUUID()];
  for (const user_id of ids) await app.given('phases', { ...phase, user_id });
  const search = { kind: 'template', template_kind: 'phase', query: phase.name };
  const { items } = pageSchema.parse(await ai.tool('qv_search_catalog', search));
  expect(items.map(({ fields }) => fields.user_id)).toEqual(ids.slice(0, 1));
});

it('reports a faulty page instead of what it had before', async () => {
  const feed = 'GET /api/v2/staff/sync/client-notes';
  // Registering an answer returns the function that removes it, which is handed over as the
  // clean-up. The answer has a string where the rows should be.
  onTestFinished(app.server.answers.set(feed, () => ({ data: 'none' })));
  // Falling back on notes mirrored earlier would pass old data off as current, so the read has to
  // fail.
  await expect(ai.read('notes')).rejects.toThrow('source_unavailable');
});

it('reads a table to its end that has to be downloaded anew meanwhile', async () => {
  const { sdkStorage } = await app.modules();
  const { invalidateTablePulls } = await import('../../sdk/offline/pull-generation');
  const { id } = await app.given('client_notes', { user_id: app.contract.clientId });
  // Works once: it removes itself first, so the next request reaches the server's usual answer.
  // Then it empties the local table, drops the cursor and invalidates running pulls, as if a full
  // download had become necessary.
  const restore = app.server.answers.set('GET /api/v2/staff/sync/client-notes', () => {
    restore();
    sdkStorage.clearTable('client_notes');
    sdkStorage.clearSyncCursor('client_notes');
    invalidateTablePulls('client_notes');
    return { data: [], has_more: false };
  });
  // The interrupted pull ended with an empty page and no more to come. The note can be found only
  // if the read notices this and pulls again from the start.
  expect((await ai.read('notes')).map(({ fields }) => fields.id)).toContain(id);
});

it("changes a row that the mirror hadn't heard of", async () => {
  const note = { user_id: app.contract.clientId, content: 'Knie' };
  // Written past the app, so its mirror has no such row when the change is proposed.
  const { id } = app.server.database.write('client_notes', note);
  await ai.apply('note', { body: 'Knie links' }, await ai.ref('notes', 'client_notes', id));
  // Changes the row on the server once more, leaving the mirror behind. There is no expectation at
  // the end: the test fails if either `apply` is rejected.
  app.server.database.write('client_notes', { id, content: 'Knie rechts' });
  await ai.apply('note', { body: 'Beide Knie' }, await ai.ref('notes', 'client_notes', id));
});

it('asks the server only for what it has received since the last pull', async () => {
  const { sdkSyncService } = await app.modules();
  const { id } = await app.given('client_notes', { user_id: app.contract.clientId });
  // A first full pull, so that there is a cursor to continue from.
  await sdkSyncService.syncSingleTable('client_notes');
  const cursors: unknown[] = [];
  // Notes the cursor of every request and reports nothing new.
  const feed = ({ request }: { readonly request: { readonly query: URLSearchParams } }) => {
    cursors.push(request.query.get('cursor'));
    return { data: [], has_more: false };
  };
  onTestFinished(app.server.answers.set('GET /api/v2/staff/sync/client-notes', feed));
  // The server sent no rows, so the note must come from what was pulled before.
  expect((await ai.read('notes')).map(({ fields }) => fields.id)).toContain(id);
  // A background pull may ask as well.
  expect([...new Set(cursors)]).toEqual([expect.any(String)]);
});

it('refuses every request while the screen is locked', async () => {
  // Starts listening for the lock of the screen and returns the function that stops it.
  const release = (await import('../identity')).followScreenLock();
  app.main.desktop.power.emit('lock');
  await expect(ai.read('notes')).rejects.toThrow('app_locked');
  app.main.desktop.power.emit('unlock');
  // Needs no expectation: a read that is still refused after unlocking would throw here.
  await ai.read('notes');
  release();
});

it('withholds health data that the client no longer shares, and empties proposals on it', async () => {
  const { healthErasureState } = await import('../../persistence/health/erasure-state');
  const { clientId: user_id } = app.contract;
  const metric_key = 'health.body_weight';
  const category = HEALTH_CONSENT_MAP[metric_key];
  const granted_at = '2024-01-01T00:00:00.000Z';
  const consent = await app.given('health_data_consent', { user_id, category, granted_at });
  const entry = await app.given('metric_entries', { user_id, metric_key, value_number: 80 });
  // Looks for this one entry by its id, so other readings of the client don't matter.
  const isRead = async () =>
    (await ai.read('metrics')).some(({ fields }) => fields.id === entry.id);
  expect(await isRead()).toBe(true);
  // Made while the weight is still readable, so that the proposal may rest on data that is about
  // to be withdrawn.
  const { id } = await ai.propose('note', { body: 'Gewicht steigt' });

  // Only this device knows yet: the server still sends the row.
  const { userId } = app.server.account('trainer');
  // A copy of the consent with a revocation time, handed to the local state alone.
  const revoked = [{ ...consent, revoked_at: new Date().toISOString() }];
  healthErasureState.reconcileSharing(userId, app.server.companyId, revoked);
  // The mirror still holds the granted consent, so a background pull would lift the denial again.
  const laterPulls = vi.spyOn(healthErasureState, 'reconcileSharing').mockReturnValue();
  onTestFinished(() => laterPulls.mockRestore());
  expect(await isRead()).toBe(false);
  // The open proposal is rejected by the revocation itself; nobody has decided on it.
  expect(ai.operation(id)).toMatchObject({ status: 'rejected', error: 'privacy_changed' });
  // Rejecting isn't enough, since the proposal's text could repeat the withdrawn values. Its steps
  // and payload are emptied too.
  expect(ai.service.state().proposals.at(-1)).toMatchObject({ steps: [], payload: {} });
});

import { DOMAIN_SOURCES } from '@shared/ai/domain-sources';
import { AI_DOMAINS, type AiDomain } from '@shared/ai/vocabulary';
import { asRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays } from '@shared/days/civil-day';
import { HEALTH_CONSENT_MAP } from '@shared/metrics/catalogue';
import { expect, it, onTestFinished, vi } from 'vitest';
import { eachAssistant, pageSchema } from '../testing/each-assistant';
import { metricKeysOf, metricSeries } from './metric-series';

const ai = eachAssistant();
const { app } = ai;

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
  const ids = new Map<string, unknown>();
  for (const {
    table,
    links: [link],
  } of DOMAIN_SOURCES[domain]) {
    if (!link || (link.kind === 'parent' && link.parent === 'definitions')) continue;
    const owner = link.kind === 'client' ? clientId : contractId;
    const row = app.server.database.write(table, {
      company_id: app.server.companyId,
      ...(table === 'metric_entries' && { metric_key: 'metric_1' }),
      [link.column]: link.kind === 'parent' ? ids.get(link.parent) : owner,
    });
    ids.set(table, row.id);
  }
  return [...ids.values()];
}

// A profile and a contract exist already; consents and what they guard have a test below.
const SKIPPED = ['profile', 'contracts', 'permissions', 'cycle'];

it.each(AI_DOMAINS.filter((name) => DOMAIN_SOURCES[name].length > 0 && !SKIPPED.includes(name)))(
  "%s holds the client's rows and none of another client",
  async (domain) => {
    const own = givenRows(domain, app.contract.id, app.contract.clientId);
    const foreign = givenRows(domain, otherContract()?.id, otherContract()?.client_id);
    const ids = (await ai.read(domain)).map(({ fields }) => fields.id);
    expect(ids).toEqual(expect.arrayContaining(own));
    expect(ids.filter((id) => foreign.includes(id))).toEqual([]);
  },
);

it('distinguishes available, withheld and forbidden domains', async () => {
  await ai.grant(AI_DOMAINS.filter((domain) => domain !== 'notes'));
  const { domains } = await ai.tool('qv_get_data_inventory');
  const entries = jsonList(domains).map(asRecord);
  expect(entries.find(({ domain }) => domain === 'contracts')).toMatchObject({
    counts: { client_contracts: 1 },
  });
  expect(entries.filter(({ counts }) => !counts)).toEqual([
    { domain: 'notes', availability: 'not_granted' },
    { domain: 'finance', availability: 'unavailable', error: 'scope_denied' },
  ]);
});

it("leaves out the client's other contract, and secrets", async () => {
  const note = { user_id: app.contract.clientId };
  await app.given('client_notes', {
    ...note,
    client_contract_id: otherContract()?.id,
    content: 'Anderer Vertrag',
    created_at: '2020-01-01T12:00:00.000Z',
  });
  await app.given('client_notes', {
    ...note,
    content: 'Siehe https://files.test/a?X-Amz-Signature=abc hier',
  });
  const contents = (await ai.read('notes')).map(({ fields }) => fields.content);
  expect(contents).toContain('Siehe [entfernt] hier');
  expect(contents).not.toContain('Anderer Vertrag');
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
  onTestFinished(() => void app.server.database.delete('nutrition_entries', String(id)));
  const { notes } = await ai.tool('qv_read_client_data', { domain: 'insights' });
  expect(String(notes)).toMatch(/Kalorien und Protein gelten für 20\d\d-\d\d-\d\d bis 20/);
});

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
    expect(await notes()).not.toContain('anderen Verträgen');
    const contract = await app.given('client_contracts', {
      client_id: clientId,
      status: 'archived',
    });
    const row = await app.given(table, { user_id: clientId, [column]: contract.id });
    expect(await notes()).toContain('anderen Verträgen');
    const feed = await ai.tool('qv_read_client_data', { domain: 'activity_feed', limit: 1 });
    expect(String(feed.notes)).toContain('anderen Verträgen');
    app.server.database.delete(table, row.id);
  },
);

it('says that a contract which was renewed ahead of time still runs, and when one has expired', async () => {
  const { id, clientId } = app.contract;
  const before = app.server.database.get('client_contracts', id);
  onTestFinished(() => void app.server.database.write('client_contracts', { ...before, id }));
  const notes = async (columns: object) => {
    await app.given('client_contracts', { id, ...columns });
    return String((await ai.tool('qv_read_client_data', { domain: 'contracts' })).notes);
  };
  const today = new Date().toISOString();
  const [yesterday, end, next] = [-1, 9, 10].map((days) => addDays(today.slice(0, 10), days));
  const life = (status: string, to: unknown) =>
    expect.stringMatching(`"status":"${status}","from":"[-\\d]+","to":"${to}"`);
  expect(await notes({ status: 'active', end_date: yesterday })).toEqual(
    life('expired', yesterday),
  );
  await app.given('client_contracts', {
    client_id: clientId,
    status: 'active',
    start_date: next,
    renewed_from_id: id,
    renewed_at: today,
  });
  const renewed = { status: 'archived', end_date: end, ended_at: today };
  expect(await notes(renewed)).toEqual(life('active', end));
});

it('tells a renewal from its predecessor, and goes on there with what it has noted down', async () => {
  const { id, clientId } = app.contract;
  const goal = { title: 'Abnehmen', category: 'progress', unit: 'kg' };
  const figures = { start_value: 90, target_value: 80 };
  const days = { entry_date: '2030-01-01', deadline: '2030-06-01' };
  const phase = { name: 'Aufbau', start_date: '2030-01-01', end_date: null };
  const written = [
    ['goals', 'client_goals', await ai.apply('goals', { ...goal, ...figures, ...days })],
    ['phases', 'phases', await ai.apply('phase_change', phase)],
    ['notes', 'client_notes', await ai.apply('note', { body: 'Knie schonen' })],
  ] as const;
  const renewal = { client_id: clientId, status: 'active', start_date: '2040-01-01' };
  const next = await app.given('client_contracts', { ...renewal, renewed_from_id: id });
  onTestFinished(() => void app.server.database.delete('client_contracts', next.id));
  await ai.grant(AI_DOMAINS, { id: next.id, clientId });
  for (const [domain, table, [step]] of written)
    expect(await ai.ref(domain, table, step?.id)).toBeTruthy();
  expect(await ai.service.call(ai.connectionId, 'qv_list_clients', {})).toMatchObject({
    data: { items: [{ contracts: [{ status: 'active' }, { status: 'upcoming' }] }] },
  });
});

it("doesn't return a client's row as a catalogue item", async () => {
  const user_id = otherContract()?.client_id;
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
  await expect(ai.propose('task', { title: 'Anrufen' })).rejects.toThrow('scope_denied');

  const { clientId } = app.contract;
  const crossed = { connectionId: ai.connectionId, clientId, domains: ['notes'] };
  await expect(
    ai.service.grant({ ...crossed, contractId: String(otherContract()?.id) }),
  ).rejects.toMatchObject({ code: 'scope_denied' });

  vi.spyOn(ai.service.deps, 'clients').mockRejectedValue(new Error('Offline'));
  const contractId = app.contract.id;
  await ai.service.grant({ ...crossed, contractId, domains: [] });
  expect(ai.service.grantOf({ ...crossed, contractId })).toBeUndefined();
  await expect(ai.read('notes')).rejects.toThrow('context_expired');
});

it('forgets references with their context, and contexts with the process', async () => {
  const record_ref = await ai.ref('profile', 'profiles');
  expect(await ai.tool('qv_get_client_record', { record_ref })).toMatchObject({ record_ref });
  await ai.grant();
  await expect(ai.tool('qv_get_client_record', { record_ref })).rejects.toThrow('not_found');
  await ai.startService();
  await expect(ai.read('profile')).rejects.toThrow('context_expired');
});

it('returns nothing when the connection is revoked during the query', async () => {
  const { readTable } = ai.service.deps;
  vi.spyOn(ai.service.deps, 'readTable').mockImplementation((table) => {
    ai.service.revoke(ai.connectionId);
    return readTable(table);
  });
  await expect(ai.read('notes')).rejects.toThrow('scope_denied');
});

it('applies a period in the time zone of the client', async () => {
  const { clientId } = app.contract;
  app.server.database.write('profiles', { id: clientId, timezone: 'Europe/Berlin' });
  for (const [value_number, time] of ['22:30', '23:30'].entries()) {
    const reading = { metric_key: 'metric_probe', measured_at: `2024-03-07T${time}:00.000Z` };
    await app.given('metric_entries', { user_id: clientId, value_number, ...reading });
  }
  const period = { kind: 'date', from: '2024-03-01', to_exclusive: '2024-03-08' };
  const filters = { metric_key: 'metric_probe' };
  const page = await ai.tool('qv_read_client_data', { domain: 'metrics', period, filters });
  expect(pageSchema.parse(page).items).toMatchObject([{ fields: { value_number: 0 } }]);
  expect(
    await ai.tool('qv_read_metric_series', { series_key: 'metric_probe', resolution: 'day' }),
  ).toMatchObject({ items: [{ start: '2024-03-07' }, { start: '2024-03-08', mean: 1 }] });
  await expect(
    ai.tool('qv_read_client_data', { domain: 'metrics', filters: { status: 'x' } }),
  ).rejects.toThrow('Dieser Filter gehört nicht zum Datenbereich.');
});

it('counts exceptions, ticks and sets on their day, whenever they were entered', async () => {
  const { id: client_contract_id, clientId: user_id } = app.contract;
  const [own, entered] = [{ user_id, client_contract_id }, '2024-03-20T10:00:00.000Z'];
  const late = { user_id, created_at: entered, completed_at: entered };
  const habit = await app.given('habits', { ...own, name: 'Dehnen', created_at: entered });
  const session = await app.given('workout_sessions', { ...late, scheduled_date: '2024-03-07' });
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
  expect(tables).toEqual([
    ...['day_overrides', 'habit_completions'],
    ...['workout_session_exercises', 'workout_session_sets', 'workout_sessions'],
  ]);
});

it('leaves a diary entry on its day for a client in America', async () => {
  const { clientId: user_id } = app.contract;
  app.server.database.write('profiles', { id: user_id, timezone: 'America/New_York' });
  const entry_date = '2024-03-08T00:00:00.000Z';
  const { id } = await app.given('nutrition_entries', { user_id, entry_date });
  const period = { kind: 'date', from: '2024-03-08', to_exclusive: '2024-03-09' };
  const page = await ai.tool('qv_read_client_data', { domain: 'nutrition_log', period });
  expect(pageSchema.parse(page).items).toMatchObject([{ fields: { id } }]);
});

it('gives a night to the day of waking, and a day its total, as the screens do', async () => {
  const { clientId: user_id } = app.contract;
  app.server.database.write('profiles', { id: user_id, timezone: 'Europe/Berlin' });
  const read = async (series_key: string, values: readonly (readonly [string, number])[]) => {
    for (const [time, value_number] of values) {
      const measured_at = `2024-03-${time}:00.000Z`;
      const reading = { metric_key: series_key, source_type: 'device', measured_at, value_number };
      await app.given('metric_entries', { user_id, ...reading });
    }
    const period = { kind: 'date', from: '2024-03-08', to_exclusive: '2024-03-09' };
    return ai.tool('qv_read_metric_series', { series_key, resolution: 'day', period });
  };
  const category = HEALTH_CONSENT_MAP;
  for (const each of new Set([category.sleep_deep_min, category.steps]))
    await app.given('health_data_consent', { user_id, category: each, granted_at: '2024-01-01' });
  // The night to the 8th, and the next one's beginning.
  const night = [
    ['07T22:30', 40],
    ['08T02:00', 30],
    ['08T22:30', 50],
  ] as const;
  const items = (sum: number) => ({ items: [{ start: '2024-03-08', sum }] });
  expect(await read('sleep_deep_min', night)).toMatchObject(items(70));
  // A device states the day's total so far.
  const steps = [
    ['08T09:00', 2000],
    ['08T18:00', 9000],
  ] as const;
  expect(await read('steps', steps)).toMatchObject(items(9000));
});

it('averages a week by its days, of which each has the value typed last', async () => {
  const { clientId: user_id } = app.contract;
  const [category, granted_at] = [HEALTH_CONSENT_MAP.body_weight, '2024-01-01'];
  await app.given('health_data_consent', { user_id, category, granted_at });
  for (const [time, value_number, source_type] of [
    ['05T06:00', 60, 'manual'],
    ['05T12:00', 62, 'trainer'],
    ['08T06:00', 61, 'manual'],
  ]) {
    const reading = { metric_key: 'body_weight', measured_at: `2024-03-${time}:00.000Z` };
    await app.given('metric_entries', { user_id, source_type, value_number, ...reading });
  }
  const period = { kind: 'date', from: '2024-03-04', to_exclusive: '2024-03-11' };
  const week = { series_key: 'body_weight', resolution: 'week', period };
  expect(await ai.tool('qv_read_metric_series', week)).toMatchObject({
    items: [{ start: '2024-03-04', count: 3, mean: 61.5, min: 60, last: 61 }],
  });
});

it('says in which unit a reading counts that was typed here', async () => {
  const row = { metric_key: 'body_weight', measured_at: '2024-03-08T07:00:00Z', value_number: 80 };
  const records = [{ table: 'metric_entries', row }];
  expect(metricKeysOf(records)).toMatchObject([{ unit: 'kg' }]);
  expect(await metricSeries('body_weight', records, 'raw', 'UTC')).toMatchObject([{ unit: 'kg' }]);
});

it("names the company's own metrics, also before they are measured", async () => {
  const metric_key = `metric_${crypto.randomUUID()}`;
  const metric = await app.given('progress_metrics', {
    metric_key,
    name: 'Griffkraft',
    unit: 'kg',
  });
  const listed = async () => (await ai.tool('qv_list_metrics', { limit: 200 })).items;
  const own = { metric_key, name: 'Griffkraft', unit: 'kg' };
  expect(await listed()).toContainEqual(expect.objectContaining({ ...own, count: 0 }));
  const reading = { metric_id: metric.id, metric_key, value_number: 42, source_type: 'trainer' };
  const measured = { user_id: app.contract.clientId, measured_at: '2024-03-08T12:00:00.000Z' };
  await app.given('metric_entries', { ...measured, ...reading });
  expect(await listed()).toContainEqual(expect.objectContaining({ ...own, count: 1 }));
});

it('leaves the running day out of the mean steps of a week', async () => {
  vi.setSystemTime('2024-03-08T08:00:00Z');
  onTestFinished(() => void vi.useRealTimers());
  const records = [9000, 300].map((value_number, day) => ({
    table: 'metric_entries',
    row: { measured_at: `2024-03-0${day + 7}T07:00:00Z`, value_number, source_type: 'manual' },
  }));
  expect(await metricSeries('steps', records, 'week', 'UTC')).toMatchObject([
    { sum: 9300, mean: 9000 },
  ]);
});

it.each([
  [{ data: [], has_more: true, cursor: 'same' }, 'keine sichere Fortsetzung'],
  [{ data: 'none' }, 'kein gültiges Ergebnis'],
])('stops at the faulty page %j', async (body, message) => {
  onTestFinished(app.server.answers.set('GET /api/v2/staff/sync/client-notes', () => body));
  await expect(ai.read('notes')).rejects.toThrow(message);
});

it('reads what a client entered today, however much all clients have recorded', async () => {
  const own = { user_id: app.contract.clientId, metric_key: `metric_${crypto.randomUUID()}` };
  const measured_at = new Date().toISOString();
  const { id } = await app.given('metric_entries', { ...own, value_number: 80, measured_at });
  let pages = 0;
  const feed = () => ({ data: [{ id: `${pages}` }], has_more: true, next_cursor: `${pages++}` });
  onTestFinished(app.server.answers.set('GET /api/v2/staff/sync/metric-entries', feed));
  expect((await ai.read('metrics')).map(({ fields }) => fields.id)).toContain(id);
  expect(pages).toBeGreaterThan(99);
});

it('refuses every request while the screen is locked', async () => {
  const release = (await import('../identity')).followScreenLock();
  app.main.desktop.power.emit('lock');
  await expect(ai.read('notes')).rejects.toThrow('app_locked');
  app.main.desktop.power.emit('unlock');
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
  const isRead = async () =>
    (await ai.read('metrics')).some(({ fields }) => fields.id === entry.id);
  expect(await isRead()).toBe(true);
  const { id } = await ai.propose('note', { body: 'Gewicht steigt' });

  // Only this device knows yet: the server still sends the row.
  const { userId } = app.server.account('trainer');
  const revoked = [{ ...consent, revoked_at: new Date().toISOString() }];
  healthErasureState.reconcileSharing(userId, app.server.companyId, revoked);
  // The mirror still holds the granted consent, so a background pull would lift the denial again.
  const laterPulls = vi.spyOn(healthErasureState, 'reconcileSharing').mockReturnValue();
  onTestFinished(() => laterPulls.mockRestore());
  expect(await isRead()).toBe(false);
  expect(ai.operation(id)).toMatchObject({ status: 'rejected', error: 'privacy_changed' });
  expect(ai.service.state().proposals.at(-1)).toMatchObject({ steps: [], payload: {} });
});

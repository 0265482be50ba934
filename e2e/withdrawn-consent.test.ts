/*
 * Plants conspicuous values in a client's records, makes sure that the trainer's screens, the
 * report and an AI assistant show them, and then withdraws the consent and looks for the same
 * values again. The first half is needed because a missing value proves something only where it
 * was seen before. Both halves use the same patterns, which are first expected and then forbidden.
 * The second test withdraws another client's consent while a video is open in a separate window.
 */
import { AI_DOMAINS } from '@shared/ai/domain-sources';
import { asRecord } from '@shared/core/guards';
import { todayLocalKey } from '@shared/text/format-date';
import { expect, it } from 'vitest';
import { press } from './support/controls';
import { savedReport } from './support/saved-report';
import { comeToRest } from './support/walk/rest';
import { PANEL_IDS } from './support/walk/screens';
import { withAi } from './support/with-screens';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer', {}, withAi());

const CLIENT = 'Aylin';

/** Values that nothing else in the demo has, as any screen or language may write them. */
const WEIGHT = /\b987[.,]6\b/;
const HEIGHT = /\b876[.,]3\b/;
/**
 * The mark between the thousands may be missing: 765432, 765.432 and 765,432 all match.
 */
const STEPS = /\b765[.,]?432\b/;
const CYCLE = /Stechen links/;
const RIDE = /Geheime Runde/;
const VALUES = [WEIGHT, HEIGHT, STEPS, CYCLE, RIDE];
/**
 * Joins the five patterns into one, so that a single search covers them and its match tells which
 * value got through.
 */
const ANY = new RegExp(VALUES.map(({ source }) => source).join('|'));

/** A panel, what it shows while the client shares, and what tells that it has loaded afterwards. */
const PANELS = [
  ['information', HEIGHT, /client’s consent/],
  ['goals', WEIGHT, /Startgewicht/],
  ['health', WEIGHT, /client’s consent/],
  ['activities', RIDE, /doesn’t share recordings/],
  ['cycleTracking', CYCLE, /No cycle data/],
  ['analytics', WEIGHT, /Not shared/],
] as const;

const contractId = () =>
  String(
    trainer.server.database.find(
      'client_contracts',
      (row) => row.client_id === trainer.idOf(CLIENT) && row.status === 'active',
    )[0]?.id,
  );

/**
 * Writes the weight to several places, as a value may reach a screen from any of them: the
 * profile, the metric entries, a logged set and a habit's completion. Run it before the consent is
 * withdrawn and before the assistant is connected, since both halves of the test depend on these
 * rows.
 */
function clientRecords(): void {
  const { database, companyId: company_id } = trainer.server;
  const user_id = trainer.idOf(CLIENT);
  const own = { company_id, user_id };
  const now = new Date().toISOString();
  database.write('profiles', { id: user_id, height_cm: 876.3, weight_kg: 987.6 });
  const readings = { body_weight: 987.6, height_cm: 876.3, steps: 765_432 };
  for (const [metric_key, value_number] of Object.entries(readings)) {
    database.write('metric_entries', {
      ...own,
      metric_key,
      value_number,
      measured_at: now,
      source_type: 'health_connect',
    });
  }
  // The goal's own numbers are 1000 and 900, so a 987.6 in its panel has to come from the linked
  // metric. Its title isn't a health value and may stay, which makes it the sign that the panel
  // has loaded.
  database.write('client_goals', {
    ...own,
    contract_id: contractId(),
    title: 'Startgewicht',
    status: 'active',
    unit: 'kg',
    linked_metric_keys: '["body_weight"]',
    start_value: 1000,
    target_value: 900,
  });
  // An existing set is changed by its id, so the weight sits within a session that the client
  // already has.
  const [set] = database.find('workout_session_sets', (row) => row.user_id === user_id);
  database.write('workout_session_sets', {
    id: String(set?.id),
    effective_load_kg: 987.6,
    load_basis: 'known',
  });
  const habit = database.write('habits', {
    ...own,
    client_contract_id: contractId(),
    name: 'Morgens wiegen',
    kind: 'build',
    schedule_kind: 'daily',
    start_date: todayLocalKey(),
    is_active: true,
    metric_key: 'body_weight',
  });
  database.write('habit_completions', {
    ...own,
    habit_id: habit.id,
    scheduled_date: todayLocalKey(),
    completed_at: now,
    status: 'done',
    value_number: 987.6,
  });
  database.write('cycle_logs', { ...own, log_date: todayLocalKey(), notes: 'Stechen links' });
  database.write('external_workouts', {
    ...own,
    title: 'Geheime Runde',
    activity_type: 'cycling',
    source_type: 'health_connect',
    started_at: now,
    ended_at: now,
    duration_s: 1800,
  });
}

function setConsents(revoked_at: string | null): void {
  const { database } = trainer.server;
  const consents = database.find(
    'health_data_consent',
    (row) => row.user_id === trainer.idOf(CLIENT),
  );
  // A time withdraws all of the client's consents, null gives them back. The rows themselves stay,
  // so the test can switch both ways.
  for (const { id } of consents) database.write('health_data_consent', { id, revoked_at });
}

/**
 * Grants an assistant everything, and lets it propose a note that quotes the weight. Returns what
 * it reads, on every call, in one open context.
 */
async function connectAssistant(): Promise<() => Promise<string>> {
  const { service } = (await import('../src/main/services/ai/ai-integration')).aiIntegration();
  const { id: connectionId } = service.createConnection('integrated');
  const clientId = trainer.idOf(CLIENT);
  // The order is fixed: the grant needs the connection, and the context opened after it supplies
  // the id that the later calls carry.
  await service.grant({ connectionId, clientId, contractId: contractId(), domains: AI_DOMAINS });
  const opened = await service.openIntegratedContext(connectionId, clientId, contractId());
  const { context_id } = asRecord(asRecord(opened).data);

  // Follows next_cursor until there is none and joins the pages into one text, as a value might
  // stand on a later page only. An error is thrown, because an answer without data would otherwise
  // look like a value well hidden.
  async function read(domain: string, cursor?: unknown): Promise<string> {
    const result = await service.call(connectionId, 'qv_read_client_data', {
      context_id,
      domain,
      cursor,
      limit: 200,
    });
    if (result.status === 'error') throw new Error(`${domain}: ${result.error.code}`);
    const { next_cursor } = asRecord(result.data.coverage);
    return JSON.stringify(result.data.items) + (next_cursor ? await read(domain, next_cursor) : '');
  }
  // The weight stands in the rationale and not in the note, so the proposal holds a copy of its
  // own, which the withdrawal has to reach as well.
  const proposed = await service.call(connectionId, 'qv_prepare_action', {
    context_id,
    action: 'note',
    payload: { body: 'Ernährung besprechen' },
    rationale: 'Aylin wiegt 987,6 kg.',
  });
  expect(proposed.status).not.toBe('error');
  // Payments are closed to a trainer.
  const domains = AI_DOMAINS.filter((domain) => domain !== 'finance');
  const period = { kind: 'date', from: todayLocalKey(), to_exclusive: '9999-12-31' };
  const series = { context_id, series_key: 'steps', period };
  const readSteps = async () =>
    JSON.stringify(await service.call(connectionId, 'qv_read_metric_series', series));
  // Keeps the connection and the context of the first reading. Called again after the withdrawal,
  // it shows what a context opened earlier still gives out.
  return async () =>
    (await Promise.all([...domains.map((each) => read(each)), readSteps()])).join();
}

async function cockpit() {
  await trainer.openClientPanel(CLIENT, 'status');
  return trainer.openClient(CLIENT);
}

const report = async () => savedReport(trainer, await trainer.openClientPanel(CLIENT, 'analytics'));

it('takes a client’s values off every screen, the PDF and the assistant', async () => {
  clientRecords();
  await (await cockpit()).getByText(WEIGHT).first().waitFor();
  for (const [id, value] of PANELS) {
    const panel = await trainer.openClientPanel(CLIENT, id);
    await expect.poll(() => panel.innerText(), { message: id }).toMatch(value);
  }
  const shared = await report();
  for (const value of [WEIGHT, HEIGHT]) expect(shared).toMatch(value);
  const assistantReads = await connectAssistant();
  const read = await assistantReads();
  for (const value of VALUES) expect(read).toMatch(value);

  const proposals = await trainer.openTab({
    type: 'settings',
    title: 'AI connections',
    params: { section: 'ai' },
  });
  await press(proposals, 'Preview');
  await proposals.getByText(WEIGHT).waitFor();

  setConsents(new Date().toISOString());
  // The preview was opened before the withdrawal and isn't opened anew, so the value has to vanish
  // from it by itself. Without a match the result is undefined; with one, the failure shows the
  // value found.
  await expect.poll(async () => (await proposals.innerText()).match(ANY)?.[0]).toBeUndefined();
  // Waits for the text that tells that a panel has loaded without the values. The next loop only
  // looks for what must be absent, and a panel still empty would pass it.
  for (const [id, , loaded] of PANELS.toReversed()) {
    const panel = await trainer.openClientPanel(CLIENT, id);
    await expect.poll(() => panel.innerText(), { message: id }).toMatch(loaded);
  }
  for (const id of PANEL_IDS) {
    const panel = await trainer.openClientPanel(CLIENT, id);
    // A value that comes in late would escape a look taken at once.
    await comeToRest(trainer.page);
    expect((await panel.innerText()).match(ANY)?.[0], id).toBeUndefined();
  }
  const workspace = await cockpit();
  await workspace.getByRole('button', { name: 'Body weight Not shared' }).waitFor();
  // The feed needs an entry before the absence of the values in it means anything.
  await workspace
    .getByRole('region', { name: 'Activity feed' })
    .getByRole('listitem')
    .first()
    .waitFor();
  await expect.poll(async () => (await workspace.innerText()).match(ANY)?.[0]).toBeUndefined();
  const progress = await trainer.openClientPanel(CLIENT, 'progress');
  await progress.getByText('History', { exact: true }).click();
  await progress.getByRole('button', { name: 'Body weight Not shared' }).waitFor();
  expect(await report()).not.toMatch(ANY);
  expect((await assistantReads()).match(ANY)?.[0]).toBeUndefined();

  // The weight comes back with the consent, so it was only withheld, not deleted.
  setConsents(null);
  const goals = await trainer.openClientPanel(CLIENT, 'goals');
  await goals.getByText(WEIGHT).waitFor();
  // Every panel is opened twice, each wait with a limit of its own: only a hang reaches this one.
}, 900_000);

it('takes a session’s video out of an open player, also in a window of its own', async () => {
  const { database, companyId: company_id } = trainer.server;
  const [filmed] = database.find('chat_messages', (row) => Boolean(row.set_video_reference));
  const conversation = JSON.stringify({ conversationId: filmed?.conversation_id });
  // Waiting starts before the tab is detached, as the event could otherwise be over before anyone
  // listens.
  const opening = trainer.page.context().waitForEvent('page');
  await trainer.page.evaluate(`desktopApi.detachTab('chat', 'chat-conversation', ${conversation})`);
  const window = await opening;
  await press(window, 'Open set video');
  const player = window.getByRole('dialog');
  // The width is 0 as long as the browser has no picture. Above 0 the clip has really loaded, and
  // 0 after the withdrawal means that the player has let go of it.
  const pictureWidth = () =>
    player.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth);
  await expect.poll(pictureWidth).toBeGreaterThan(0);

  // Written without an id, unlike in setConsents: this is a row of its own that is withdrawn from
  // the start, and only for media.
  database.write('health_data_consent', {
    company_id,
    user_id: trainer.idOf('Felix Seidel'),
    category: 'media_activity',
    revoked_at: new Date().toISOString(),
  });
  await player.getByText('Your client has not shared this health data.').waitFor();
  expect(await pictureWidth()).toBe(0);
  // The message shows the same clip.
  await window.getByText('Video not available').waitFor();
});

/*
 * Tests the AI features from both ends: an outside assistant that talks to the app over the Model
 * Context Protocol, and the chat beside a client's tab. In both, the trainer first grants access
 * to one client, the model's side prepares a proposal, and the trainer decides on it. The
 * assistant runs as a separate process, started with the very settings the page hands out. Faults
 * set on the demo server hold back, cut or refuse requests, so that states which pass quickly can
 * be seen.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { unpackExtension, validateManifest } from '@anthropic-ai/mcpb';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import {
  StdioClientTransport,
  type StdioServerParameters,
} from '@modelcontextprotocol/sdk/client/stdio.js';
import { expect, it, onTestFinished, vi } from 'vitest';
import { press } from './support/controls';
import { withAi } from './support/with-screens';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer', {}, withAi());

/** Waiting changes are compared with the server at most every 30 seconds. */
const RECONCILED = { timeout: 90_000 };

/**
 * Opens the connections for one client, whose id decides for whom access is granted.
 */
const openAiPage = (client: string) =>
  trainer.openTab({
    id: 'settings-ai',
    type: 'settings',
    title: 'AI connections',
    params: { section: 'ai', clientId: trainer.idOf(client) },
  });

async function startAssistant(launch: StdioServerParameters) {
  const client = new Client({ name: 'test', version: '1' });
  // Registered before connecting, so the client is closed even when the start fails.
  onTestFinished(() => client.close());
  await client.connect(new StdioClientTransport(launch));
  async function call(name: string, args: Record<string, unknown> = {}) {
    const { structuredContent } = await client.callTool({ name, arguments: args });
    // A tool can report an error inside an otherwise normal answer. This turns it into a rejected
    // call, so callers need no check of their own.
    expect(structuredContent).not.toHaveProperty('error');
    return Object(structuredContent).data;
  }
  return { client, call };
}

it('connects an assistant, applies its plan, and revokes it', { timeout: 300_000 }, async () => {
  const { page, server } = trainer;
  const ai = await openAiPage('Aylin');
  await press(ai, 'Connect');
  // Taken from the page as a user would copy it, so the test also proves that the printed settings
  // start a working assistant.
  const configuration = await ai.getByLabel('Assistant configuration').inputValue();
  await press(ai, 'Grant access');
  await ai.getByText('Granted to Claude: Aylin').waitFor();
  await trainer.pictures('ai-connections');

  const { client, call } = await startAssistant(JSON.parse(configuration).mcpServers.quorvandel);
  expect((await client.listTools()).tools).toHaveLength(25);
  expect((await client.listPrompts()).prompts).toHaveLength(4);
  await client.getPrompt({ name: 'weekly_review' });
  const { items: clients } = await call('qv_list_clients');
  // Access was granted for one client, so the trainer's other clients must not be listed.
  expect(clients).toHaveLength(1);
  const [{ client_ref, contracts }] = clients;
  const opening = { client_ref, contract_ref: contracts[0].contract_ref, purpose: 'Test' };
  // The references from the list open the client, and the context returned here has to accompany
  // the calls that follow.
  const { context_id } = await call('qv_open_client', opening);

  const owners = new Set<string>();
  const read = { context_id, domain: 'workout_sessions', limit: 100 };
  let cursor: string | undefined;
  // The first round has no cursor, so the condition comes last. The loop follows next_cursor until
  // an answer brings none, which makes the check cover each page of sessions.
  do {
    const { items, coverage } = await call('qv_read_client_data', { ...read, cursor });
    for (const { fields } of items) if (fields.user_id) owners.add(fields.user_id);
    cursor = coverage.next_cursor;
  } while (cursor);
  // Exactly one owner is expected, so a foreign client's session fails the test, and so does
  // finding no session with an owner.
  expect([...owners]).toEqual([trainer.idOf('Aylin')]);

  const found = await call('qv_search_catalog', {
    context_id,
    kind: 'exercise',
    query: 'Back squat',
  });
  const entry = { exercise_ref: found.items[0].record_ref, prescription: { sets: [{ reps: 5 }] } };
  const plan = {
    name: 'Autumn strength',
    start_date: '2031-09-01',
    sessions: [{ name: 'Legs', entries: [entry] }],
  };
  // Sends one proposal through a tool of its own and one through the general tool. They meet
  // different fates below: the plan is applied, the note refused.
  for (const [tool, change] of [
    ['qv_prepare_workout_plan', { payload: plan }],
    ['qv_prepare_action', { action: 'note', payload: { body: 'Ask about her knee' } }],
  ] as const) {
    const rationale = 'She wants to get stronger.';
    const { proposal_id, revision } = await call(tool, { context_id, rationale, ...change });
    // Names the revision just prepared. The request changes no client data yet; both proposals
    // wait for the trainer.
    await call('qv_request_apply', { context_id, proposal_id, revision });
  }

  const planCard = ai.getByRole('article', { name: 'Workout plan' });
  const noteCard = ai.getByRole('article', { name: 'Note' });
  // The trainer has to open the preview before applying becomes possible.
  expect(await planCard.getByRole('button', { name: 'Apply' }).isDisabled()).toBe(true);
  await press(planCard, 'Preview');
  await planCard.getByText('Legs · 1 exercise').waitFor();
  await planCard.evaluate((card) => card.scrollIntoView());
  await trainer.pictures('ai-proposal');

  // Cuts the request for the client's profile. Applying then fails, and the proposal must go on
  // waiting so that it can be tried again once the fault is lifted.
  const reachable = server.faults.always('GET /api/v2/staff/clients/:contractId/profile', {
    before: 'cut',
  });
  await press(planCard, 'Apply');
  await page.getByText('Die KI-Verbindung konnte nicht bearbeitet werden.').waitFor();
  await planCard.getByText('Waiting for approval').waitFor();
  reachable();

  // Keeps the promise's resolver at hand, so the test decides when the held batch goes on. Without
  // the delay, the state of waiting for the sync could pass unseen.
  let letThrough = () => {};
  const held = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  server.faults.always('POST /api/v1/sync/batch', { before: held });
  await press(planCard, 'Apply');
  await planCard.getByText('Waiting for the sync').waitFor();
  letThrough();
  // Refuses the next change to a note, after the held batch has been released. The plan must still
  // complete, so one refusal does not stop the other proposal.
  server.mutations.next('client_notes', { code: 'permission_denied', message: 'No' });
  await press(noteCard, 'Preview');
  await press(noteCard, 'Apply');
  await noteCard.getByText('(sync_rejected)').waitFor(RECONCILED);
  // Its words stay on offer until they are put away.
  const refusal = page.getByRole('status').filter({ hasText: 'Ask about her knee' });
  await press(refusal, 'Close');
  await planCard.getByText('Completed').waitFor(RECONCILED);
  await trainer.pictures('ai-outcomes');
  // Applying creates a draft: the plan is stored, but it is not published.
  expect(server.database.find('workout_plans', ({ name }) => name === plan.name)).toMatchObject([
    { published_at: null },
  ]);

  const { appData } = trainer.app.desktop.app.paths;
  const [mcpbPath, outputDir] = [join(appData, 'assistant.mcpb'), join(appData, 'unpacked')];
  vi.spyOn(trainer.app.desktop.dialogs, 'save').mockResolvedValueOnce(mcpbPath);
  await press(ai, 'Export package');
  await page.getByText('Package saved').waitFor();
  expect(await unpackExtension({ mcpbPath, outputDir, silent: true })).toBe(true);
  expect(validateManifest(outputDir)).toBe(true);
  const { args, env } = JSON.parse(readFileSync(join(outputDir, 'manifest.json'), 'utf8')).server
    .mcp_config;
  // The manifest names its script relative to a placeholder for the folder, which the installing
  // program would fill in. Here '${__dirname}/x.js' becomes the unpacked folder followed by
  // '/x.js'.
  const connector = args[0].replace(/^\$\{__dirname\}/, outputDir);
  // Runs the connector with the Node.js that runs the test, whatever command the manifest names.
  const unpacked = await startAssistant({ command: process.execPath, args: [connector], env });
  await unpacked.call('qv_list_clients');

  await press(ai, 'Disconnect');
  await press(page.getByRole('alertdialog').or(page.getByRole('dialog')), 'Disconnect');
  await ai.getByLabel('Assistant configuration').waitFor({ state: 'detached' });
  // This assistant was started before the access was withdrawn and is still running, so its next
  // call has to be refused.
  await expect(unpacked.call('qv_list_clients')).rejects.toThrow('nicht aktiv');

  const plans = await trainer.openClientPanel('Aylin', 'workoutPlan');
  await plans.getByText(plan.name).waitFor();
  await trainer.pictures('ai-draft-plan');
});

it("prepares a nutrition plan in the chat beside a client's tab", async () => {
  const { page } = trainer;
  await trainer.openClient('Felix');
  await page.getByRole('button', { name: 'Show or hide the AI chat' }).click();
  const chat = page.getByRole('complementary', { name: 'AI', exact: true });
  // Opening the chat beside a client does not give it access; that needs its own grant, made
  // further down.
  await chat.getByText('may not read this client yet').waitFor();
  await trainer.pictures('ai-chat-not-granted');
  await press(chat, 'AI connections');
  const ai = page.getByRole('tabpanel', { name: 'AI connections' });
  await press(ai, 'Set up the chat');
  await ai.getByRole('region', { name: 'Quorvandel KI' }).waitFor();
  await press(ai, 'Grant access');
  await ai.getByText('Granted to Quorvandel KI: Felix').waitFor();

  // Returns to the client's tab, because the chat takes its subject from the tab in front.
  const workspace = await trainer.openClient('Felix');
  await chat.getByText('Felix Seidel').waitFor();
  await press(chat, 'Nutrition plan');
  let respond = () => {};
  // Holds back the model's answer until respond is called, so the tab is certain to change while
  // the chat is still waiting.
  const before = new Promise<void>((resolve) => {
    respond = resolve;
  });
  trainer.server.faults.next('POST /api/v2/ai-chat/completions', { before });
  await press(chat, 'Send');
  // The trainer goes on reading while the model works.
  await workspace.getByRole('tab', { name: 'History' }).click();
  await workspace.getByRole('tab', { name: 'History', selected: true }).waitFor();
  respond();
  await chat.getByRole('log').getByRole('table').waitFor();
  await trainer.pictures('ai-chat');
  await press(chat, 'Review the proposal');
  const card = ai.getByRole('article', { name: 'Nutrition plan · Felix' });
  await card.getByText('Waiting for approval').waitFor();

  const clientId = trainer.idOf('Felix');
  const [session] = trainer.server.database.find(
    'workout_sessions',
    ({ user_id }) => user_id === clientId,
  );
  const params = { clientId, sessionId: String(session?.id) };
  // Opening a session narrows the chat's subject from the client to that session, and the summary
  // is asked for with that subject.
  await trainer.openTab({ type: 'workout-session', params });
  await chat.getByText('Felix Seidel · Workout session').waitFor();
  await press(chat, 'Summarise');
  await press(chat, 'Send');
  await chat.getByRole('log').getByText('Records found').waitFor();
});

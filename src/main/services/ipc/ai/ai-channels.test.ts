/*
 * Drives the AI channels of a running main process, as a window and as an outside MCP client,
 * while a test server plays the model. start chooses the surfaces of the build and signs in. Chat
 * tests then prepare a context, either the overview or the view from grantedView, and send turns
 * with its id. data is for answers that must succeed, and main.ask is called directly where a
 * refusal is expected.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StdioClientTransport } from '@modelcontextprotocol/sdk/client/stdio.js';
import { asRecord } from '@shared/core/guards';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { type RunningMain, runMain } from '../../../testing/running-main';

const COMPLETIONS = 'POST /api/v2/ai-chat/completions';

/**
 * A restart within a test assigns it again, so afterEach releases the process that ran last.
 */
let main: RunningMain;
afterEach(async () => {
  await main.release();
  vi.unstubAllGlobals();
});

async function start(surfaces: string[], role = 'trainer'): Promise<void> {
  // Set before runMain, so that the start of the application already sees these surfaces.
  vi.stubGlobal('__AI_SURFACES__', surfaces);
  main = await runMain(undefined, { size: 'company' });
  main.desktop.app.paths.root = process.cwd();
  await main.signIn(role);
}

/**
 * Checks for success first, so a refusal fails at the request itself and not later on a missing
 * field.
 */
async function data(channel: string, ...args: unknown[]) {
  const response = asRecord(await main.ask(channel, ...args));
  expect(response).toMatchObject({ success: true });
  return asRecord(response.data);
}

const refusal = (error: string) => ({ success: false, error });
const overview = { tabId: 'overview', kind: 'overview', dirty: false };
const turn = (contextId: unknown, text: string) => ({
  contextId,
  text,
  history: [],
  language: 'en',
});

/** Grants the chat a client with a contract in force, and returns the view of that client. */
async function grantedView() {
  const { id: connectionId } = await data('ai:chat:connection');
  const { clients, domains } = await data('ai:state');
  const isCoached = ({ name }: { name: string }) => name === 'Felix Seidel';
  const { id: clientId, contractIds } = Object(clients).find(isCoached);
  const view = { tabId: 'tab', kind: 'client', clientId, contractId: contractIds[0], dirty: false };
  // Asked before the grant on purpose: choosing a client in the window does not open that client's
  // data to the chat.
  expect(await main.ask('ai:chat:context', view)).toMatchObject({ error_code: 'scope_denied' });
  await data('ai:grant', { connectionId, clientId, contractId: view.contractId, domains });
  await data('ai:chat:status');
  return view;
}

it('serves nothing but the chat status while both switches are off', async () => {
  await start([]);
  expect(await main.ask('ai:state')).toEqual(refusal('Diese KI-Funktion ist derzeit deaktiviert.'));
  // The check in front of the chat channels lets only the status pass when the build has no chat.
  expect(await main.ask('ai:chat:account')).toMatchObject({ error_code: 'unsupported' });
  expect(await data('ai:chat:status')).toEqual({ enabled: false, status: 'not_configured' });
});

it('lets a connector in only with its secret, an unlocked screen and a running application', async () => {
  await start(['mcp']);
  const { connection, configuration } = await data('ai:connect', 'claude');
  const launch = JSON.parse(String(configuration)).mcpServers.quorvandel;
  const client = new Client({ name: 'test', version: '1' });
  onTestFinished(() => client.close());
  await client.connect(new StdioClientTransport(launch));
  // The arguments are missing, so the tool reports invalid input. That it can report at all shows
  // that the connection works.
  expect(await client.callTool({ name: 'qv_read_client_data', arguments: {} })).toMatchObject({
    isError: true,
    structuredContent: { status: 'error', error: { code: 'invalid_input' } },
  });

  // The lock shuts out the connector and the window alike. The client is not connected again after
  // the unlock, so the same connection has to recover.
  main.desktop.power.emit('lock');
  await expect(client.listTools()).rejects.toThrow('Entsperre die App.');
  expect(await main.ask('ai:state')).toEqual(refusal('Entsperre die App.'));
  main.desktop.power.emit('unlock');

  const file = launch.env.QUORVANDEL_CONNECTION_FILE;
  const proof = readFileSync(file, 'utf8');
  // Only the secret changes and the rest of the file stays valid, so the refusal can come from
  // nothing else. The connector keeps running, which means that it has to notice the new content.
  writeFileSync(file, JSON.stringify({ ...JSON.parse(proof), secret: 'a'.repeat(43) }));
  await expect(client.listTools()).rejects.toThrow('Die Verbindung ist nicht aktiv.');
  writeFileSync(file, proof);

  // The same files and secrets serve the next run.
  main = await runMain(main);
  // Needs no expectation, since a refused call would reject and fail the test.
  await client.listTools();

  // A build with the chat alone hides the connection and starts no endpoint.
  vi.stubGlobal('__AI_SURFACES__', ['chat']);
  main = await runMain(main);
  expect(await data('ai:state')).toMatchObject({ connections: [], running: false });
  expect(await main.ask('ai:revoke', asRecord(connection).id)).toEqual(
    refusal('MCP ist derzeit deaktiviert.'),
  );
  // A notification gets no answer, but the ping with the id 7 does. The whole output is parsed as
  // one JSON value, so a second answer would fail the test.
  const input =
    '{"jsonrpc":"2.0","method":"notifications/initialized"}\n{"id":7,"method":"ping"}\n';
  const { stdout } = spawnSync(launch.command, launch.args, { env: launch.env, input });
  expect(JSON.parse(String(stdout))).toMatchObject({ id: 7, error: { code: -32000 } });
});

it('runs a chat turn with real tools, and keeps the model inside its client', async () => {
  await start(['chat']);
  const { id } = await data('ai:chat:context', await grantedView());
  const reply = await data('ai:chat:send', turn(id, 'Prepare a workout plan'));
  // The turn ends with a proposal that waits for approval, not with a plan that is already in
  // force.
  expect(await data('ai:state')).toMatchObject({
    proposals: [{ id: Object(reply.proposalIds)[0], action: 'workout_plan' }],
    operations: [{ status: 'awaiting_approval' }],
  });

  for (const [name, args, refused] of [
    ['qv_list_clients', {}, 'im KI-Chat nicht verfügbar'],
    ['qv_get_context_status', { context_id: id }, 'zu einem anderen Kontext'],
  ] as const) {
    const body = { toolCalls: [{ id: '1', name, arguments: args }] };
    // Makes the model ask for one tool. The refusal turns up in the text of the reply and the turn
    // itself still succeeds, as data requires.
    main.server.faults.next(COMPLETIONS, { answer: { status: 200, body } });
    expect((await data('ai:chat:send', turn(id, 'Hello'))).text).toContain(refused);
  }

  // A model that answers every round with another tool call would never finish, so the turn has to
  // fail at some point.
  const endless = { toolCalls: [{ id: '1', name: 'qv_list_proposals', arguments: {} }] };
  main.server.faults.next(COMPLETIONS, { answer: { status: 200, body: endless } }, 100);
  expect(await main.ask('ai:chat:send', turn(id, 'Hello'))).toMatchObject({ success: false });
});

it('lets a trainer take access away without a connection', async () => {
  await start(['chat']);
  const { clientId } = await grantedView();
  // From here on the state and the change of the grant have to work without the server.
  await main.server.goOffline();
  onTestFinished(() => main.server.goOnline());
  const { grants, clients } = await data('ai:state');
  expect(clients).toContainEqual(expect.objectContaining({ id: clientId }));
  // A grant without domains takes the access away, and the entry disappears instead of staying
  // behind empty.
  await data('ai:grant', { ...Object(grants)[0], domains: [] });
  expect(await data('ai:state')).toMatchObject({ grants: [] });
});

it('delivers nothing for a view that the window has left', async () => {
  await start(['chat']);
  const view = await grantedView();
  // Not awaited, so that the next request arrives while this one is under way. The later view
  // wins, and the earlier one gets context_changed.
  const overtaken = main.ask('ai:chat:context', view);
  const { id } = await data('ai:chat:context', overview);
  expect(await overtaken).toMatchObject({ error_code: 'context_changed' });

  // An id that belongs to no current context cancels nothing, which the next turn proves by
  // succeeding.
  await data('ai:chat:cancel', crypto.randomUUID());
  await data('ai:chat:send', turn(id, 'Still bound'));

  // The server stays silent, so the turn cannot end by itself and only the cancellation can settle
  // it.
  main.server.faults.always(COMPLETIONS, { before: 'silence' });
  const cancelled = main.ask('ai:chat:send', turn(id, 'Hello'));
  await data('ai:chat:cancel', id);
  expect(await cancelled).toMatchObject({ error_code: 'context_changed' });
});

it("spends the company's budget, and translates the server's refusals", async () => {
  await start(['chat'], 'owner');
  const { id } = await data('ai:chat:context', overview);
  const send = async () => asRecord(await main.ask('ai:chat:send', turn(id, 'Hello'))).error_code;
  expect(await send()).toBe('not_configured');

  await data('ai:chat:configure', { enabled: true, budgetMicroEur: 1 });
  await data('ai:chat:status');
  const tooMuch = { enabled: true, budgetMicroEur: 1e12 + 1 };
  expect(await main.ask('ai:chat:configure', tooMuch)).toMatchObject({
    error_code: 'invalid_input',
  });
  main.server.faults.next(COMPLETIONS, { answer: { status: 413 } });
  // The first turn meets the 413. The second succeeds and so has no error code, and it uses up the
  // budget of 1, which stops the third.
  expect([await send(), await send(), await send()]).toEqual([
    'context_too_large',
    undefined,
    'budget_limit',
  ]);

  // A missing account is a state to show and not a failure: data would reject an unsuccessful
  // answer.
  main.server.faults.next('GET /api/v2/ai-chat/account', { answer: { status: 404 } });
  expect(await data('ai:chat:status')).toMatchObject({ reason: 'not_configured' });
});

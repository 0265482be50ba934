/*
 * Renders the whole connections page against a stubbed bridge and checks it through what a trainer
 * reads and clicks. `openPage` sets the availability switches, merges a test's changes into a
 * default state and returns the mocked calls, so each test states only what differs. The page runs
 * in German, so labels and expected texts are German.
 */
import { AI_AVAILABILITY } from '@shared/ai/availability';
import { HOUR_MS } from '@shared/days/civil-day';
import { toExerciseListItem } from '@shared/exercises/list-item';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AiConnectionsPage } from './ai-connections-page';

signedIn();
beforeAll(() => i18n.changeLanguage('de'));
// `openPage` writes into the shared switches object, so both go back to off before the next test.
afterEach(() => void Object.assign(AI_AVAILABILITY, { mcp: false, chat: false }));

const button = (name: string) => screen.getByRole('button', { name });

/**
 * One update with a field that must stay hidden, `company_id`, and one delete, which has no new
 * values and can only show what it had before.
 */
const steps = [
  {
    id: '1',
    table: 'client_notes',
    operation: 'update',
    values: { content: 'New note', company_id: 'company-1' },
    before: { content: 'Old note' },
  },
  { id: '2', table: 'habits', operation: 'delete', values: {}, before: { name: 'Walk' } },
];

const sessions = [
  { name: 'Beine', entries: [{}] },
  // Only its day moves.
  { name: 'Arme', workout_ref: 'arms', entries: [] },
];

/**
 * Opens the page for Anna. `switches` choose which AI features are on, and `changes` replace whole
 * members of the state, not parts of them.
 */
async function openPage(switches: object, changes: object = {}) {
  Object.assign(AI_AVAILABILITY, switches);
  const state = {
    connections: [{ id: 'connection', provider: 'integrated', name: 'Chat' }],
    grants: [],
    proposals: [
      { id: 'proposal', revision: 'revision', action: 'note', payload: { sessions }, steps },
    ],
    operations: [{ id: 'operation', proposalId: 'proposal', status: 'awaiting_approval' }],
    clients: [{ id: 'client', name: 'Anna', contractIds: ['contract'] }],
    domains: ['notes'],
    running: false,
    ...changes,
  };
  // `reject` answers with a failure, and `approve` never settles, so the page stays in the middle
  // of an approval for as long as the test looks at it.
  const ai = {
    state: vi.fn(async () => ok(state)),
    reject: vi.fn(async () => ({ success: false, error: 'Vorgang nicht verfügbar.' })),
    grant: vi.fn(async () => ok(null)),
    approve: vi.fn(() => new Promise(() => {})),
    // Subscribes to nothing: in these tests the state is read again only when the page itself asks
    // for it.
    onAiChanged: () => () => {},
  };
  // Owned by the signed-in account, which makes it the private exercise that a proposal can refer
  // to as `mine`.
  const exercise = toExerciseListItem({
    id: 'mine',
    name: 'Meine Kniebeuge',
    user_id: ACCOUNT.userId,
  });
  const exerciseCatalogDetails = async () => ok([exercise]);
  stubBridge({ ai, exerciseCatalogDetails, getClientContracts: async () => ok([]) });
  render(<AiConnectionsPage clientId="client" />, withCache());
  // Waits until the state has arrived. Each proposal is an article, so a test's changes must leave
  // at least one proposal in place.
  await screen.findAllByRole('article');
  return ai;
}

it('approves only what the trainer has previewed, and only once', async () => {
  const { approve } = await openPage({ chat: true });
  // With only the chat switched on there is nothing to connect, and the stopped endpoint raises no
  // alert although `running` is false.
  expect(screen.queryByRole('button', { name: 'Verbinden' })).toBeNull();
  expect(screen.queryByRole('alert')).toBeNull();
  // Approval stays locked until the preview has been opened.
  expect(button('Übernehmen')).toBeDisabled();

  await userEvent.click(button('Vorschau'));
  expect(screen.getByRole('deletion')).toHaveTextContent('Old note');
  // The pattern needs the new value, the deletion and the deleted record in this order.
  expect(screen.getByRole('article')).toHaveTextContent(/New note.*Löschen.*"name": "Walk"/);
  expect(screen.getByRole('article')).toHaveTextContent('Beine · 1 Übung');
  // `company` would come from the hidden `company_id`, and `0 Übungen` from the session that only
  // moves.
  expect(screen.getByRole('article')).not.toHaveTextContent(/company|0 Übungen/);
  // The second click lands while the first approval is still pending, and it must not send
  // another. The call carries the revision along with the operation.
  await userEvent.dblClick(button('Übernehmen'));
  expect(approve.mock.calls).toEqual([['operation', 'revision']]);
});

it('asks before a proposal shares a private exercise with the company', async () => {
  // Creating this entry would put the trainer's own exercise into a workout, and that is what has
  // to trigger the question.
  const entry = {
    table: 'workout_exercises',
    operation: 'create',
    values: { exercise_id: 'mine' },
  };
  const waiting = { id: 'proposal', revision: 'revision', action: 'workout_entry', payload: {} };
  const proposals = [{ ...waiting, steps: [{ id: '1', ...entry }] }];
  const { approve } = await openPage({ chat: true }, { proposals });
  await userEvent.click(button('Vorschau'));
  await userEvent.click(button('Übernehmen'));
  // The question names the exercise, so the page has matched the id in the step with the catalogue
  // entry.
  expect(await screen.findByText(/„Meine Kniebeuge“ zur Übung deines Unternehmens/)).toBeVisible();
  // The click on approve has only opened the question; nothing may be sent before it is answered.
  expect(approve).not.toHaveBeenCalled();
});

it('offers the chat the client for whom it has sent its trainer here', async () => {
  // The chat comes first on purpose. Without a client from the chat the last connection would be
  // preselected, here `claude`.
  const connections = [
    { id: 'chat', provider: 'integrated', name: 'Chat' },
    { id: 'claude', provider: 'claude', name: 'Claude' },
  ];
  const { grant } = await openPage({ mcp: true, chat: true }, { connections });
  await userEvent.click(button('Zugriff freigeben'));
  // Nobody has picked a connection, so `chat` can only come from the fallback for a trainer who
  // arrives with a client.
  expect(grant).toHaveBeenCalledWith(expect.objectContaining({ connectionId: 'chat' }));
});

it('grants nothing again, which would discard the proposals that wait', async () => {
  const given = { connectionId: 'connection', clientId: 'client', contractId: 'contract' };
  // The existing grant equals the preselected connection, client, contract and domains, so there
  // is nothing left to grant.
  await openPage({ chat: true }, { grants: [{ ...given, domains: ['notes'] }] });
  expect(button('Zugriff freigeben')).toBeDisabled();
});

it('withdraws one client from one of several connections', async () => {
  const connections = [
    { id: 'claude', provider: 'claude', name: 'Claude' },
    { id: 'chat', provider: 'integrated', name: 'Chat' },
  ];
  const given = { connectionId: 'claude', clientId: 'client', domains: ['notes'] };
  // One client with two contracts under the same connection, `old` and the current one.
  const grants = [
    { ...given, contractId: 'old' },
    { ...given, contractId: 'contract' },
  ];
  const { grant } = await openPage({ mcp: true }, { connections, grants });
  expect(screen.getByText(/Freigegeben für/)).toHaveTextContent('Freigegeben für Claude: Anna');
  await userEvent.click(button('Claude den Zugriff auf Anna entziehen'));
  // Withdrawing is a grant with no domains, sent once for each contract. If `old` were skipped,
  // the client would stay readable through it.
  expect(grant.mock.calls).toEqual(grants.map((each) => [{ ...each, domains: [] }]));
});

it('reads the state again when an action fails, and when a proposal expires', async () => {
  // The clock still runs on by itself, so promises and queries that wait on timers can finish.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  // Fixed before the page opens, so advancing by one more hour is enough to pass it.
  const expiresAt = new Date(Date.now() + HOUR_MS).toISOString();
  const waiting = { id: 'proposal', revision: '1', action: 'note', payload: {}, steps: [] };
  const proposals = [{ ...waiting, state: 'awaiting_approval', expiresAt }];
  const { state } = await openPage({ chat: true }, { proposals });
  // The default `userEvent` waits on real timers and would hang here, so its delays move the fake
  // clock.
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime });
  await user.click(button('Ablehnen'));
  // The first read came with the page, the second follows the failed rejection.
  await vi.waitFor(() => expect(state).toHaveBeenCalledTimes(2));
  await vi.advanceTimersByTimeAsync(HOUR_MS);
  // Nothing was clicked in between, so the third read can only come from the expiry.
  expect(state).toHaveBeenCalledTimes(3);
});

it('says of a proposal that lapsed that nothing was changed', async () => {
  const lapsed = { status: 'rejected', error: 'approval_expired' };
  await openPage({ chat: true }, { operations: [{ proposalId: 'proposal', ...lapsed }] });
  expect(screen.getByRole('article')).toHaveTextContent(/Verfallen.*Nichts wurde geändert/);
  // The raw code must be translated, never shown.
  expect(screen.getByRole('article')).not.toHaveTextContent('approval_expired');
});

it('says of a proposal whose data have changed since that nothing was written', async () => {
  // The data moved on after the proposal was made, so the operation failed as a whole.
  const outdated = { status: 'failed', error: 'version_conflict' };
  await openPage({ chat: true }, { operations: [{ proposalId: 'proposal', ...outdated }] });
  expect(screen.getByRole('article')).toHaveTextContent('Nichts wurde geändert');
});

it('puts a proposal that arrives after those that wait, and what is settled last', async () => {
  // The id doubles as the action, and the action gives each card the first word of its label.
  const one = (id: string, state: string) => ({ id, revision: id, action: id, payload: {}, state });
  const proposals = [
    one('note', 'applied'),
    one('task', 'draft'),
    one('goals', 'discarded'),
    one('habits', 'awaiting_approval'),
  ];
  await openPage({ chat: true }, { proposals, operations: [] });
  const order = screen.getAllByRole('article').map((card) => card.getAttribute('aria-label'));
  // Those that wait keep their order, `task` before `habits`. The settled ones follow, the later
  // `goals` before the earlier `note`.
  expect(order.map((label) => label?.split(' ')[0])).toEqual([
    'Aufgabe',
    'Gewohnheiten',
    'Ziel',
    'Notiz',
  ]);
});

it('says that the endpoint is down, and copies a starter prompt for the chosen client', async () => {
  // Setting up a user also installs a clipboard that the test can read back.
  const user = userEvent.setup();
  // The default state has `running: false`, and with `mcp` on that must show as an alert.
  await openPage({ mcp: true });
  expect(screen.getByRole('alert')).toHaveTextContent('läuft nicht');
  await user.click(button('Woche auswerten'));
  // The `s` flag lets the pattern run across the line breaks of the prompt, from the read-only
  // rule to the ids of the client and contract.
  expect(await navigator.clipboard.readText()).toMatch(
    /Nur lesen, nichts ändern\..*"id":"client","contractId":"contract"/s,
  );
});

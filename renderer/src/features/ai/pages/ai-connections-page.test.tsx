import { AI_AVAILABILITY } from '@shared/ai/availability';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AiConnectionsPage } from './ai-connections-page';

signedIn();
beforeAll(() => i18n.changeLanguage('de'));
afterEach(() => void Object.assign(AI_AVAILABILITY, { mcp: false, chat: false }));

const button = (name: string) => screen.getByRole('button', { name });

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

async function openPage(switches: object) {
  Object.assign(AI_AVAILABILITY, switches);
  const state = {
    connections: [{ id: 'connection', provider: 'integrated', name: 'Chat' }],
    grants: [],
    proposals: [{ id: 'proposal', revision: 'revision', action: 'note', payload: {}, steps }],
    operations: [{ id: 'operation', proposalId: 'proposal', status: 'awaiting_approval' }],
    clients: [{ id: 'client', name: 'Anna', contractIds: ['contract'] }],
    domains: ['notes'],
    running: false,
  };
  const ai = {
    state: async () => ok(state),
    approve: vi.fn(() => new Promise(() => {})),
    onAiChanged: () => () => {},
  };
  stubBridge({ ai, getClientContracts: async () => ok([]) });
  render(<AiConnectionsPage clientId="client" />, withCache());
  await screen.findByRole('article');
  return ai;
}

it('approves only what the trainer has previewed, and only once', async () => {
  const { approve } = await openPage({ chat: true });
  expect(screen.queryByRole('button', { name: 'Verbinden' })).toBeNull();
  expect(screen.queryByRole('alert')).toBeNull();
  expect(button('Übernehmen')).toBeDisabled();

  await userEvent.click(button('Vorschau'));
  expect(screen.getByRole('deletion')).toHaveTextContent('Old note');
  expect(screen.getByRole('article')).toHaveTextContent(/New note.*Löschen.*"name": "Walk"/);
  expect(screen.getByRole('article')).not.toHaveTextContent('company');
  await userEvent.dblClick(button('Übernehmen'));
  expect(approve.mock.calls).toEqual([['operation', 'revision']]);
});

it('says that the endpoint is down, and copies a starter prompt for the chosen client', async () => {
  const user = userEvent.setup();
  await openPage({ mcp: true });
  expect(screen.getByRole('alert')).toHaveTextContent('läuft nicht');
  await user.click(button('Woche auswerten'));
  expect(await navigator.clipboard.readText()).toMatch(
    /Nur lesen, nichts ändern\..*"id":"client","contractId":"contract"/s,
  );
});

import { expect, it, vi } from 'vitest';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { archiveContracts, changeTrainer, runForClients } from './bulk-actions';

signedIn();

const ok = (data: unknown = null) => ({ success: true, data });
const refused = { success: false, error: 'Refused' };

function mirror(writes: object) {
  stubBridge({ getClientContracts: async (id: string) => ok([{ id: 'c', status: id }]) });
  const items = [
    { id: 'a', trainer_id: 'ann' },
    { id: 'b', trainer_id: 'ben' },
  ];
  vi.stubGlobal('api', {
    entity: () => ({ getPageAdvanced: async () => ok({ items, total: 2 }), ...writes }),
  });
}

it('removes no trainer unless the new one is assigned', async () => {
  const remove = vi.fn(async () => ok());
  mirror({ update: async () => refused, delete: remove });
  const results = await runForClients(['archived', 'active'], changeTrainer('cem'));
  expect(results.map(({ error }) => error)).toEqual(['No contract', 'Refused']);
  expect(remove).not.toHaveBeenCalled();

  await runForClients(['active'], changeTrainer('ben'));
  expect(remove.mock.calls).toEqual([['a']]);
});

it('is finished before the window closes, also for the client that was half done', async () => {
  const written: string[] = [];
  const write = async (clientId: string) => {
    await new Promise((resolve) => setTimeout(resolve, 5));
    written.push(clientId);
    return { count: 1 };
  };
  const running = runForClients(['ann', 'ben'], write);
  expect(await saveAllWindowEditors()).toBe(true);
  expect(written).toEqual(['ann', 'ben']);
  await running;
});

it('reports a client with one failed contract as failed, and counts the other', async () => {
  mirror({ update: async (id: string) => (id === 'a' ? refused : ok()) });
  expect(await runForClients(['active'], archiveContracts)).toMatchObject([
    { success: false, count: 1, error: 'Refused' },
  ]);
});

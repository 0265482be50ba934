import { randomUUID } from 'node:crypto';
import type { ArgsOf, ResponseOf } from '@main/services/training/testing/training-app';
import type { MemberName } from '@shared/bridge/member-names';
import { EMPTY_EXERCISE_FILTER } from '@shared/exercises/filter';
import { expect, it } from 'vitest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/** Calls the bridge from the sandboxed page. */
function ask<Name extends MemberName<'request'>>(name: Name, ...args: ArgsOf<Name>) {
  const response = trainer.page.evaluate(`window.desktopApi.${name}(...${JSON.stringify(args)})`);
  return response as Promise<ResponseOf<Name>>;
}

const eventually = (read: () => unknown) => expect.poll(read, { timeout: 30_000 });

async function search(text: string) {
  const response = await ask('exerciseCatalogPage', {
    actorId: trainer.server.account('trainer').userId,
    companyId: trainer.server.companyId,
    language: 'de',
    filter: { ...EMPTY_EXERCISE_FILTER, search: text },
    offset: 0,
    limit: 50,
  });
  if (!response.success || !response.data) throw new Error(JSON.stringify(response));
  return response.data;
}

const contractId = () => {
  const clientId = trainer.idOf('Aylin');
  return String(
    trainer.server.database.find('client_contracts', (row) => row.client_id === clientId)[0]?.id,
  );
};

it('finds exercises by alias and equipment, and hints at a misspelt one', async () => {
  await eventually(() => ask('getSyncStatus')).toMatchObject({
    data: { initialSyncComplete: true },
  });
  expect((await search('kreuzheben')).items[0]).toMatchObject({ name: 'Deadlift' });
  const { items } = await search('kabelzug');
  expect(items.length).toBeGreaterThan(3);
  for (const item of items) expect(item.equipmentClasses).toContain('CABLE');
  expect(await search('kreutzheben')).toMatchObject({
    total: 0,
    hints: [{ name: 'Kreuzheben' }],
  });
});

it('sends a vacation and a program made offline by itself, once the server is back', async () => {
  const { server } = trainer;
  const clientContractId = contractId();
  await server.goOffline();
  const week = { startDate: '2031-07-07', endDate: '2031-07-13', clientContractId };
  expect(await ask('bulkSkipDays', { features: ['workout'], ...week })).toMatchObject({
    created: 7,
    queued: true,
  });
  const adopted = await ask('adoptProgram', clientContractId, {
    operation_id: randomUUID(),
    template_id: 'strength-foundation',
    content_version: 1,
    locale: 'de',
    adopted_at: new Date().toISOString(),
    start_date: '2031-07-14',
  });
  expect(adopted).toMatchObject({ data: { status: 'pending' } });

  await server.goOnline();
  await eventually(() => ask('getMutationQueueCount')).toMatchObject({ data: { total: 0 } });
  const in2031 = (column: string) => (row: Readonly<Record<string, unknown>>) =>
    String(row[column]).startsWith('2031');
  expect(server.database.find('day_overrides', in2031('override_date'))).toHaveLength(7);
  expect(server.database.find('phases', in2031('start_date'))).toHaveLength(3);
});

import { randomUUID } from 'node:crypto';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

const NOTES = 'GET /api/v2/staff/sync/client-notes';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
  await app.signIn('trainer');
});
afterAll(() => app.release());

/** How many rows the mirror holds of a client. */
async function held(table: string, client: unknown): Promise<number> {
  const { sdkStorage } = await import('../persistence/sdk-storage');
  return sdkStorage.getRows(table).filter((row) => [row.user_id, row.client_id].includes(client))
    .length;
}

/** As the server's order does, which may arrive before the realtime link is up. */
async function pullMarkers(): Promise<void> {
  const { sdkSyncService } = await import('./sdk-sync-service');
  await sdkSyncService.syncSingleTable('staff_scope_revocations');
}

it('forgets a lost client, also rows still in flight, until the client comes back', async () => {
  const { database, faults, journal } = app.server;
  const trainer = app.server.account('trainer').userId;
  const [care] = database.find('client_trainer_assignments', (row) => row.trainer_id === trainer);
  const client = database.get('client_contracts', care?.client_contract_id)?.client_id;
  database.write('client_notes', { user_id: client, content: 'Known for long' });
  await app.ask('clientNotes:sync');
  expect(await held('client_notes', client)).toBe(1);

  let deliver = () => {};
  const after = new Promise<void>((resolve) => {
    deliver = resolve;
  });
  const note = { id: randomUUID(), user_id: client, updated_at: new Date().toISOString() };
  const page = { data: [note], next_cursor: `${note.updated_at}|1`, has_more: false };
  faults.next(NOTES, { after, answer: { status: 200, body: page } });
  const asked = journal.of(NOTES).length;
  const pulled = app.ask('clientNotes:sync');
  await journal.arrived(NOTES, asked + 1);
  database.delete('client_trainer_assignments', String(care?.id));
  await pullMarkers();
  expect(await held('client_notes', client)).toBe(0);
  deliver();
  await pulled;
  expect(await held('client_notes', client)).toBe(0);

  database.write('client_trainer_assignments', { ...care });
  await pullMarkers();
  await vi.waitFor(async () => expect(await held('client_notes', client)).toBe(1), 3_000);
});

it('follows the withdrawals of hundreds of clients, and the grants that end them', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { healthErasureState } = await import('../persistence/health/erasure-state');
  const consents = Array.from({ length: 250 }, () => ({
    id: randomUUID(),
    user_id: randomUUID(),
    company_id: app.server.companyId,
    category: 'vitals',
  }));
  const withholding = () =>
    healthErasureState.withheldScopes(app.server.account('trainer').userId).size;
  const pulled = (revoked_at: string | null) => {
    sdkStorage.storeRows(
      'health_data_consent',
      consents.map((row) => ({ ...row, revoked_at })),
    );
    sdkSyncService.purges.followPull('health_data_consent');
  };
  pulled('2026-01-01T00:00:00Z');
  // At once: a window could ask for the values in the next turn.
  expect(withholding()).toBe(250);
  pulled(null);
  await vi.waitFor(() => expect(withholding()).toBe(0), 30_000);
});

it('tells the windows that a client shares again, also of rows that were only hidden', async () => {
  const { sdkSyncService } = await import('./sdk-sync-service');
  const { sdkStorage } = await import('../persistence/sdk-storage');
  const { onChangesAnnounced } = await import('../broadcast');
  const company_id = app.server.companyId;
  const [client, consent] = [randomUUID(), randomUUID()];
  const weight = () => sdkStorage.getRowById('profiles', client)?.weight_kg;
  const share = (revoked_at: string | null) => {
    const row = { id: consent, company_id, user_id: client, category: 'body', revoked_at };
    sdkStorage.storeRows('health_data_consent', [row]);
    sdkSyncService.purges.followPull('health_data_consent');
  };
  const profile = { id: client, company_id, weight_kg: 81.5 };
  sdkStorage.storeRows('profiles', [profile]);
  share('2026-01-01T00:00:00Z');
  await vi.waitFor(() => expect(weight()).toBeNull());
  // The server may send the whole row all the same.
  sdkStorage.storeRows('profiles', [profile]);
  expect(weight()).toBeNull();

  const announced: unknown[] = [];
  const release = onChangesAnnounced((table) => {
    if (table === 'profiles') announced.push(weight());
  });
  share(null);
  await vi.waitFor(() => expect(announced).toContain(81.5));
  release();
});

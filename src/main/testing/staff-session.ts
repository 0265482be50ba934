import { asRecord, type UnknownRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import { type RunningMain, runMain } from './running-main';

/** Runs the main process for the tests of one file, signed in with this role. */
export function staffSession(role: string) {
  let app: RunningMain;
  beforeAll(async () => {
    app = await runMain();
    await app.signIn(role);
    // What a test finds in the mirror was then put there by the request under test.
    app.server.hints.muted = true;
  }, 60_000);
  afterEach(() => app.server.faults.clear());
  afterAll(() => app.release());

  const ask = async (channel: string, ...args: unknown[]) =>
    asRecord(await app.ask(channel, ...args));
  const companyId = () => String(app.server.database.find('companies')[0]?.id);
  return {
    get app() {
      return app;
    },
    get userId() {
      return app.server.account(role).userId;
    },
    get companyId() {
      return companyId();
    },
    ask,
    /** The `data` of a request that must succeed. */
    async data(channel: string, ...args: unknown[]) {
      const response = await ask(channel, ...args);
      expect(response).toMatchObject({ success: true });
      return asRecord(response.data);
    },
    /** Writes a row of the company on the server. */
    write: (table: TableName, row: UnknownRecord) =>
      app.server.database.write(table, { company_id: companyId(), ...row }),
    /** An active contract, as the server has it. */
    contract: () =>
      asRecord(app.server.database.find('client_contracts', (row) => row.status === 'active')[0]),
    repository: async (table: TableName) =>
      (await import('../services/sdk/main-sdk-service')).mainSdkService.getOfflineRepo(table),
    /** The payloads that the main window has received. */
    events: async (channel: string) => (await app.shown('window')).page.received(channel),
  };
}

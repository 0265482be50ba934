import type { ArgsOf, DataOf, RequestName, ResponseOf } from '@main/testing/request-signature';
import { type RunningMain, runMain } from '@main/testing/running-main';
import type { BridgeMember } from '@shared/bridge/member';
import { memberNamed } from '@shared/bridge/member-names';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import { afterAll, afterEach, beforeAll, vi } from 'vitest';

/** A signed-in trainer, one of whose clients the tests of a file work on. */
export function trainingApp() {
  // Starting and restarting load the whole main process.
  vi.setConfig({ hookTimeout: 60_000, testTimeout: 60_000 });
  let main: RunningMain;
  let contract = { id: '', clientId: '' };

  /** The modules of the running application; a restart reloads them. */
  const modules = async () => ({
    ...(await import('../../persistence/sdk-storage')),
    ...(await import('../../sdk/main-sdk-service')),
    ...(await import('../../sync/sdk-sync-service')),
    ...(await import('../../sync/side-queues')),
  });

  const call = <Name extends RequestName>(name: Name, ...args: ArgsOf<Name>) => {
    const member: BridgeMember = memberNamed(name);
    return main.ask(member.channel, ...args) as Promise<
      ResponseOf<Name> & { readonly error?: string }
    >;
  };

  beforeAll(async () => {
    main = await runMain();
    await main.signIn('trainer');
    const { database } = main.server;
    const trainerId = main.server.account('trainer').userId;
    const [assigned] = database.find(
      'client_trainer_assignments',
      (row) => row.trainer_id === trainerId,
    );
    const row = database.live('client_contracts', assigned?.client_contract_id);
    contract = { id: String(row?.id), clientId: String(row?.client_id) };
  });
  afterEach(() => main.server.faults.clear());
  afterAll(() => main.release());

  return {
    get main() {
      return main;
    },
    get server() {
      return main.server;
    },
    get contract() {
      return contract;
    },
    modules,
    call,

    /** The data of a request that must succeed. */
    async data<Name extends RequestName>(name: Name, ...args: ArgsOf<Name>) {
      const response = asRecord(await call(name, ...args));
      if (!response.success) throw new Error(`${name} failed: ${JSON.stringify(response)}`);
      return response.data as DataOf<Name>;
    },

    /** Writes a row as another device would, and mirrors it. */
    async given(table: TableName, columns: UnknownRecord) {
      const row = main.server.database.write(table, {
        company_id: main.server.companyId,
        ...columns,
      });
      await (await modules()).sdkSyncService.applyCommittedRows(table, [row]);
      return { ...row, id: String(row.id) };
    },

    mirrored: async (table: string) => (await modules()).sdkStorage.getRows(table),

    /** The payloads of an event that the main window has received. */
    received: async (event: string) => (await main.shown('window')).page.received(event),

    /** What a realtime reconnect does, without waiting for the broker. */
    async drain() {
      const { sideQueues } = await modules();
      await Promise.all(sideQueues().map((queue) => queue.drain()));
    },

    async restart() {
      main = await runMain(main);
    },

    /** The session ends without the user's choice, and the same user signs in again. */
    async forceSignOutAndReturn(meanwhile?: () => Promise<void>) {
      const { handleAuthenticationFailure } = await import('../../../session/sign-out');
      await handleAuthenticationFailure('expired');
      await meanwhile?.();
      await main.signIn('trainer');
    },
  };
}

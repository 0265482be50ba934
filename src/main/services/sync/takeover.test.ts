/*
 * Runs the app against a test server and checks that a client newly assigned to the signed-in
 * trainer arrives together with their records, and that these aren't reported as news. The setup
 * gives each chosen client one record per table before the sign-in. The cases share the app and
 * the page, one with hints on, the other with hints muted and a sync asked for.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { asRecord } from '@shared/core/guards';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { Row } from '../../../../demo/tables/stored-table';

/** The last come latest. */
const RECORDS = ['workout_sessions', 'supplement_completions', 'day_overrides'] as const;

let app: RunningMain;
let page: Awaited<ReturnType<RunningMain['signIn']>>['page'];
/** Contracts of a colleague's clients who have trained and taken a dose. */
let contracts: Row[];

beforeAll(async () => {
  app = await runMain();
  const { database, companyId } = app.server;
  const me = app.server.account('trainer').userId;
  // Two contracts, since each of the two cases takes one away with `pop`.
  contracts = database
    .find('client_trainer_assignments', (row) => row.trainer_id !== me)
    .flatMap((row) => database.get('client_contracts', row.client_contract_id) ?? [])
    .filter(({ status }) => status === 'active')
    .slice(0, 2);
  for (const { client_id: user_id } of contracts)
    for (const table of RECORDS)
      database.write(table, { company_id: companyId, user_id, status: 'completed' });
  ({ page } = await app.signIn('trainer'));
}, 60_000);
afterAll(() => app.release());

it.each(['hints', 'a pass'])(
  'brings a client who is taken over with their history, none of which is news, through %s',
  async (path) => {
    const { sdkStorage } = await import('../persistence/sdk-storage');
    const { database, faults, hints, companyId } = app.server;
    const contract = contracts.pop() ?? expect.unreachable();
    // The delays are 200, 600 and 1800 ms, so the tables answer apart from each other.
    const slow = RECORDS.map((table, index) =>
      faults.everywhere({ before: 200 * 3 ** index }, (_, route) =>
        route.endsWith(`/sync/${table.replace('_', '-')}`),
      ),
    );
    // Client notes fail throughout, and the takeover has to come through all the same.
    const busy = faults.everywhere({ answer: { status: 503 } }, (_, route) =>
      route.endsWith('/sync/client-notes'),
    );
    hints.muted = path !== 'hints';
    database.write('client_trainer_assignments', {
      company_id: companyId,
      client_contract_id: contract.id,
      trainer_id: app.server.account('trainer').userId,
    });
    if (hints.muted) void app.ask('sync:now');
    const rows = (table: string, person: string) =>
      sdkStorage.getRows(table).filter((row) => row[person] === contract.client_id);
    await vi.waitUntil(() => rows('client_contracts', 'client_id').length > 0, 20_000);
    // Without any further wait: as soon as the contract shows, the records of even the slowest
    // table must be there.
    expect(RECORDS.map((table) => rows(table, 'user_id').length)).toEqual([1, 1, 1]);
    for (const end of [...slow, busy]) end();
    // The last message must list the dose as an insert and still leave `news` empty.
    const heard = page.received('sync:changes:supplement_completions').map(asRecord);
    expect(heard.at(-1)).toMatchObject({ inserts: [{ user_id: contract.client_id }], news: [] });
  },
);

/*
 * Runs the roster service against a real test store with a fixed clock and a session that tests
 * can alter. The shared setup stores a small company, and each test adds rows, moves the clock or
 * changes the roles before it asks again. The first tests cover what a page contains: order,
 * trainers, standing, search and substitutions. The later ones count reads of the store to show
 * when a loaded roster is reused, shared between requests or dropped.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import { testId } from '@main/testing/test-id';
import type { ClientRosterQuery } from '@shared/clients/roster';
import { beforeEach, expect, it, vi } from 'vitest';
import { HealthErasureState } from '../persistence/health/erasure-state';
import { installHealthProtection } from '../persistence/health/install';
import { StateBook } from '../persistence/health/state-book';
import type { MirrorRow } from '../persistence/sdk-storage';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { ClientRosterService } from './client-roster-service';

const [COMPANY, ME, KAI, STRANGER] = [testId(900), testId(901), testId(902), testId(903)];

const test = eachTestStore();
let now: number;
let roles: string[];
let service: ClientRosterService;

/**
 * Gives each row a fresh id and the company unless the row brings its own, so passing an `id`
 * addresses a particular row.
 */
const given = (table: string, ...rows: MirrorRow[]) =>
  test.store.storeRows(
    table,
    rows.map((row) => ({ id: crypto.randomUUID(), company_id: COMPANY, ...row })),
  );

/**
 * Every call adds a new contract, so calling it twice with the same number gives one person two
 * contracts.
 */
function client(n: number, name: string, status: string, ...trainers: string[]) {
  const [first_name, last_name] = name.split(' ');
  const id = crypto.randomUUID();
  given('profiles', { id: testId(n), first_name, last_name });
  given('client_contracts', { id, client_id: testId(n), status });
  for (const trainer_id of trainers) {
    given('client_trainer_assignments', { client_contract_id: id, trainer_id });
  }
}

const names = async (query?: ClientRosterQuery) =>
  (await service.getRoster(query)).items.map(({ firstName }) => firstName);

beforeEach(() => {
  now = Date.parse('2026-06-15T12:00:00Z');
  roles = ['trainer'];
  test.store.bindOwner(ME);
  // The session and the clock are read through closures at each request, so assigning `roles` or
  // `now` later takes effect without a new service.
  service = new ClientRosterService(
    test.store,
    () => ({ userId: ME, companyId: COMPANY, roles }),
    () => now,
  );
  given('user_company_roles', { user_id: KAI, role: 'trainer' });
  // This client and Kai both have active contracts yet must stay out of the roster: one is flagged
  // as a coach, the other holds a trainer role.
  client(9, 'Coach Extern', 'active');
  given('profiles', { id: testId(9), is_coach: true });
  client(902, 'Kai Kollege', 'active');
  client(1, 'Jörg Zander', 'active', ME);
  // The second contract repeats `ME`, who must still be listed once, and adds `STRANGER`, who has
  // no profile and so appears as "Trainer".
  client(1, 'Jörg Zander', 'pending', ME, STRANGER);
  client(2, 'Anna Zeller', 'active', KAI);
  client(3, 'Ben Öhler', 'pending', KAI);
  client(4, 'Cem Adler', 'ended', ME);
});

// Cem's only contract has ended, so the assignment to `ME` no longer makes him an own client. The
// other three follow by last name: Adler, Öhler, Zeller. The match also fixes the length of the
// list, which keeps the coach and Kai out.
it('lists own clients first, then by name, with the trainers of current contracts', async () => {
  expect((await service.getRoster()).items).toMatchObject([
    { firstName: 'Jörg', isMine: true, trainers: [{ id: ME }, { name: 'Trainer' }] },
    { firstName: 'Cem', isMine: false, trainers: [] },
    { firstName: 'Ben', trainers: [{ name: 'Kai Kollege' }] },
    { firstName: 'Anna' },
  ]);
});

it('shows the badge of the group that a client joined last', async () => {
  // The ids descend while the memberships are added in this order, so picking by group id would
  // give another badge. The group joined last has no abbreviation and is passed over, which leaves
  // B.
  const groups = [82, 81, 80].map(testId);
  const [first, last, plain] = groups;
  given('client_groups', { id: first, abbreviation: 'A' }, { id: last, abbreviation: 'B' });
  given('client_groups', { id: plain });
  given(
    'client_group_memberships',
    ...groups.map((group_id) => ({ client_id: testId(1), group_id })),
  );
  expect((await service.getRoster()).items[0]?.groupAbbreviation).toBe('B');
});

it('keeps a client with the trainers of a contract until the one that renewed it begins', async () => {
  const [id, renewed_at] = [testId(60), '2026-06-10T09:00:00.000Z'];
  const of = { client_id: testId(2), start_date: '2026-01-01' };
  // The first contract is archived by its renewal but runs until 30 June, and its successor starts
  // on 1 July without `ME`. Anna is therefore an own client on 15 June and no longer on 1 July.
  given(
    'client_contracts',
    { ...of, id, status: 'archived', end_date: '2026-06-30', ended_at: renewed_at },
    { ...of, status: 'active', start_date: '2026-07-01', renewed_from_id: id, renewed_at },
  );
  given('client_trainer_assignments', { client_contract_id: id, trainer_id: ME });
  const mine = () => names({ onlyMine: true });
  expect(await mine()).toEqual(['Jörg', 'Anna']);
  now = Date.parse('2026-07-01T12:00:00Z');
  expect(await mine()).toEqual(['Jörg']);
});

it('names no trainer of a contract that is over beside one that runs', async () => {
  const trainers = async () => (await service.getRoster({ search: 'Dana' })).items[0]?.trainers;
  client(5, 'Dana Neu', 'active', KAI);
  const old = test.store.getRows('client_contracts').find((row) => row.client_id === testId(5));
  // Reuses the id of the stored contract, so this dates that contract instead of adding another.
  // It ended yesterday but is Dana's only one, so Kai is still named; the running contract added
  // below then displaces it, trainer included.
  given('client_contracts', { ...old, start_date: '2026-01-01', end_date: '2026-06-14' });
  expect(await trainers()).toMatchObject([{ id: KAI }]);
  client(5, 'Dana Neu', 'active');
  expect(await trainers()).toEqual([]);
});

it('tells who has left, and who is being prepared', async () => {
  const of = { client_id: testId(4), status: 'active' };
  // `join` prints a missing standing as nothing, so a name with a trailing space means a client
  // without a special standing.
  const standing = async () =>
    (await service.getRoster()).items.map((item) => [item.firstName, item.standing].join(' '));
  client(4, 'Cem Adler', 'terminated');
  const [ended] = test.store.getRows('client_contracts').filter((row) => row.status === 'ended');
  // The status says active, but the last day was 14 June, so Cem remains a former client until a
  // contract that begins today is added.
  given('client_contracts', { ...ended, ...of, start_date: '2026-01-01', end_date: '2026-06-14' });
  expect(await standing()).toEqual(['Cem former', 'Jörg ', 'Ben pending', 'Anna ']);
  given('client_contracts', { ...of, start_date: '2026-06-15' });
  expect(await standing()).toContain('Cem ');
});

// In the third case "z" finds Zander and Zeller: `matchingTotal` counts both, while `total`
// follows `onlyMine`. In the last, `total` stays 4 although the page holds two clients.
it.each([
  [{ search: ' JÖR ' }, ['Jörg'], { total: 1, matchingTotal: 1, otherTotal: 0 }],
  [{ search: 'Jörg Zander' }, ['Jörg'], { total: 1, companyTotal: 4 }],
  [{ search: 'z', onlyMine: true }, ['Jörg'], { total: 1, matchingTotal: 2, otherTotal: 1 }],
  [{ offset: 1, limit: 2 }, ['Cem', 'Ben'], { total: 4, myTotal: 1 }],
])('filters and pages by %j', async (query, expected, totals) => {
  expect(await names(query)).toEqual(expected);
  expect(await service.getRoster(query)).toMatchObject(totals);
});

it('marks the clients of an absent colleague while the substitution lasts', async () => {
  const covering = { substitute_trainer_id: ME, status: 'active' };
  // Kai is covered until 12:01. The second substitution has no end and so does not count as
  // running.
  given(
    'trainer_substitutions',
    { ...covering, absent_trainer_id: KAI, ends_at: '2026-06-15T12:01:00.000Z' },
    { ...covering, absent_trainer_id: STRANGER },
  );
  const covered = async () =>
    (await service.getRoster()).items.filter((item) => item.substitutingForNames);
  // Ben is Kai's client as well, but his contract is still pending, and only active ones are
  // covered.
  expect(await covered()).toMatchObject([
    { firstName: 'Anna', isMine: false, substitutingForNames: ['Kai Kollege'] },
  ]);
  expect((await service.getRoster()).absentTrainerNames).toEqual([
    { id: KAI, name: 'Kai Kollege' },
  ]);
  // Two minutes later, with nothing written, the cover is gone: the period is judged when a page
  // is made, not when the roster is loaded.
  now += 120_000;
  expect(await covered()).toEqual([]);
});

it('reads the store again only after a write or five minutes, and returns copies', async () => {
  // Changes the returned object on purpose; the next answer must still name `ME`.
  Object.assign((await service.getRoster()).items[0]?.trainers[0] ?? {}, { id: 'changed' });
  const reads = vi.spyOn(test.store, 'warnIfScanning');
  expect((await service.getRoster()).items[0]?.trainers[0]?.id).toBe(ME);
  expect(reads).not.toHaveBeenCalled();
  // 300,000 ms are the five minutes after which even an unchanged store is read again.
  now += 300_000;
  await names();
  expect(reads).toHaveBeenCalled();
  client(5, 'Dana Neu', 'active');
  expect(await names()).toContain('Dana');
});

it('is loaded again after a change in each of its tables, and no other', async () => {
  const reads = [vi.spyOn(test.store, 'getRowsSql'), vi.spyOn(test.store, 'subjectsLosingRows')];
  // The first argument of both spied methods is the table, so this collects what a load really
  // touched.
  const readTables = () => new Set(reads.flatMap(({ mock }) => mock.calls.map(([table]) => table)));
  await names();
  const tables = readTables();
  // Without this, spies that recorded nothing would leave just `tasks` in the loop and the test
  // would prove little.
  expect(tables.size).toBeGreaterThan(1);
  for (const table of [...tables, 'tasks']) {
    given(table, {});
    for (const read of reads) read.mockClear();
    await names();
    // The table name stands on both sides so that a failure tells which table caused it. `tasks`
    // is the counterexample: writing to it must cause no read.
    expect([table, readTables()]).toEqual([table, table === 'tasks' ? new Set() : tables]);
  }
});

/** Calls `act` in every turn of the event loop, as a busy sync would, until `work` is done. */
async function whileBusy<T>(work: Promise<T>, act: () => void): Promise<T> {
  // `turn` is replaced on each round, so the `finally` below cancels the latest callback;
  // otherwise the writes would go on after the test.
  let turn = setImmediate(function again() {
    act();
    turn = setImmediate(again);
  });
  return work.finally(() => clearImmediate(turn));
}

it('loads once while a sync keeps writing, and never gives a later request the older rows', async () => {
  const reads = vi.spyOn(test.store, 'getRowsSql');
  const first = names();
  await nextTurn();
  // Written while the first load is under way. The searches that follow were asked after this
  // write, so they must find Dana.
  client(5, 'Dana Neu', 'active', ME);
  const typed = ['d', 'da', 'dan'].map((search) => names({ search, onlyMine: true }));
  const results = await whileBusy(Promise.all([first, ...typed]), () => given('client_groups', {}));
  expect(results.at(-1)).toEqual(['Dana']);
  // Four requests and a write in every turn still lead to just two reads of this table.
  expect(reads.mock.calls.filter(([table]) => table === 'client_groups')).toHaveLength(2);
});

it('starts over when rights change between two steps', async () => {
  const loading = names();
  // Lets the load get through some of its steps first, so that the change below falls in the
  // middle of it.
  await nextTurn();
  await nextTurn();
  given('profiles', { id: testId(2), deleted_at: '2026-06-15T12:00:00Z' });
  test.store.moveAnalyticsScope();
  expect(await loading).not.toContain('Anna');
});

it('keeps the roster while a consent hides rows, until the consents change', async () => {
  installHealthProtection(
    test.store,
    new HealthErasureState(test.store, { changes() {}, unsentChanged() {} }),
  );
  const book = new StateBook(test.store);
  book.save(ME, { ...book.read(ME), deniedMedia: [testId(70)] });
  // Confirms the precondition: with a denied medium this store no longer allows paging ahead of
  // the health check, and the roster must be kept all the same.
  expect(test.store.canPageBeforeHealthAdmission('profiles')).toBe(false);
  await names();
  const reads = vi.spyOn(test.store, 'warnIfScanning');
  await names({ search: 'a' });
  expect(reads).not.toHaveBeenCalled();
  book.save(ME, { ...book.read(ME), deniedMedia: [testId(71)] });
  await names();
  expect(reads).toHaveBeenCalled();
});

it('keeps nothing of a load that a reset interrupted', async () => {
  // Resets in every turn, so no stage of the load escapes one. The next request must then go back
  // to the store.
  await whileBusy(names(), () => service.clearCache());
  const reads = vi.spyOn(test.store, 'warnIfScanning');
  await names();
  expect(reads).toHaveBeenCalled();
});

it('refuses a bad page, and an account without a staff role', async () => {
  for (const page of [{ offset: -1 }, { offset: 1.5 }, { limit: 0 }]) {
    await expect(names(page)).rejects.toThrow('Invalid roster page');
  }
  // The service already exists; its identity closure picks up the new role at the next request.
  roles = ['client'];
  await expect(names()).rejects.toThrow('Company session is unavailable');
});

import type { ClientRosterQuery } from '@shared/clients/roster';
import { beforeEach, expect, it, vi } from 'vitest';
import type { MirrorRow } from '../persistence/sdk-storage';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { ClientRosterService } from './client-roster-service';

const uuid = (n: number) => `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`;
const [COMPANY, ME, KAI, STRANGER] = [uuid(900), uuid(901), uuid(902), uuid(903)];

const test = eachTestStore();
let now: number;
let roles: string[];
let service: ClientRosterService;

const given = (table: string, ...rows: MirrorRow[]) =>
  test.store.storeRows(
    table,
    rows.map((row) => ({ id: crypto.randomUUID(), company_id: COMPANY, ...row })),
  );

function client(n: number, name: string, status: string, ...trainers: string[]) {
  const [first_name, last_name] = name.split(' ');
  const id = crypto.randomUUID();
  given('profiles', { id: uuid(n), first_name, last_name });
  given('client_contracts', { id, client_id: uuid(n), status });
  for (const trainer_id of trainers) {
    given('client_trainer_assignments', { client_contract_id: id, trainer_id });
  }
}

const names = (query?: ClientRosterQuery) =>
  service.getRoster(query).items.map(({ firstName }) => firstName);

beforeEach(() => {
  now = Date.parse('2026-06-15T12:00:00Z');
  roles = ['trainer'];
  test.store.bindOwner(ME);
  service = new ClientRosterService(
    test.store,
    () => ({ userId: ME, companyId: COMPANY, roles }),
    () => now,
  );
  given('user_company_roles', { user_id: KAI, role: 'trainer' });
  client(9, 'Coach Extern', 'active');
  given('profiles', { id: uuid(9), is_coach: true });
  client(902, 'Kai Kollege', 'active');
  client(1, 'Jörg Zander', 'active', ME);
  client(1, 'Jörg Zander', 'pending', ME, STRANGER);
  client(2, 'Anna Zeller', 'active', KAI);
  client(3, 'Ben Öhler', 'pending', KAI);
  client(4, 'Cem Adler', 'ended', ME);
});

it('lists own clients first, then by name, with the trainers of current contracts', () => {
  expect(service.getRoster().items).toMatchObject([
    { firstName: 'Jörg', isMine: true, trainers: [{ id: ME }, { name: 'Trainer' }] },
    { firstName: 'Cem', isMine: false, trainers: [] },
    { firstName: 'Ben', trainers: [{ name: 'Kai Kollege' }] },
    { firstName: 'Anna' },
  ]);
});

it.each([
  [{ search: ' JÖR ' }, ['Jörg'], { total: 1, matchingTotal: 1, otherTotal: 0 }],
  [{ search: 'Jörg Zander' }, [], { total: 0, companyTotal: 4 }],
  [{ search: 'z', onlyMine: true }, ['Jörg'], { total: 1, matchingTotal: 2, otherTotal: 1 }],
  [{ offset: 1, limit: 2 }, ['Cem', 'Ben'], { total: 4, myTotal: 1 }],
])('filters and pages by %j', (query, expected, totals) => {
  expect(names(query)).toEqual(expected);
  expect(service.getRoster(query)).toMatchObject(totals);
});

it('marks the clients of an absent colleague while the substitution lasts', () => {
  const covering = { substitute_trainer_id: ME, status: 'active' };
  given(
    'trainer_substitutions',
    { ...covering, absent_trainer_id: KAI, ends_at: '2026-06-15T12:01:00.000Z' },
    { ...covering, absent_trainer_id: STRANGER },
  );
  const covered = () => service.getRoster().items.filter((item) => item.substitutingForNames);
  expect(covered()).toMatchObject([
    { firstName: 'Anna', isMine: false, substitutingForNames: ['Kai Kollege'] },
  ]);
  expect(service.getRoster().absentTrainerNames).toEqual([{ id: KAI, name: 'Kai Kollege' }]);
  now += 120_000;
  expect(covered()).toEqual([]);
});

it('reads the store again only after a write or five minutes, and hands out copies', () => {
  Object.assign(service.getRoster().items[0]?.trainers[0] ?? {}, { id: 'changed' });
  const reads = vi.spyOn(test.store, 'warnIfScanning');
  expect(service.getRoster().items[0]?.trainers[0]?.id).toBe(ME);
  expect(reads).not.toHaveBeenCalled();
  now += 300_000;
  names();
  expect(reads).toHaveBeenCalled();
  client(5, 'Dana Neu', 'active');
  expect(names()).toContain('Dana');
});

it('preloads in steps, and starts over when a client arrives between two of them', async () => {
  const preloading = service.preload();
  client(5, 'Dana Neu', 'active', ME);
  await preloading;
  const reads = vi.spyOn(test.store, 'warnIfScanning');
  expect(names({ onlyMine: true })).toEqual(['Dana', 'Jörg']);
  expect(reads).not.toHaveBeenCalled();
});

it('keeps nothing of a preload that a reset interrupted', async () => {
  const preloading = service.preload();
  service.clearCache();
  await preloading;
  const reads = vi.spyOn(test.store, 'warnIfScanning');
  names();
  expect(reads).toHaveBeenCalled();
});

it('refuses a bad page, and an account without a staff role', () => {
  for (const page of [{ offset: -1 }, { offset: 1.5 }, { limit: 0 }]) {
    expect(() => names(page)).toThrow('Invalid roster page');
  }
  roles = ['client'];
  expect(names).toThrow('Company session is unavailable');
});

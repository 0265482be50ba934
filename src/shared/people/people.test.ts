/*
 * Checks the people helpers against small hand-made tables, without any mocks. Coaches and
 * supervisors are picked from profiles and role rows, trainer rosters are built from assignments
 * and contracts, and open invitations are filtered and counted. Results are mostly compared as
 * lists of ids, so the order is checked along with the selection. The tables are only read, and
 * the cases of a group share them.
 */
import { describe, expect, it } from 'vitest';
import { selectCoaches } from './coaching-roles';
import { joinName } from './display-name';
import { countOpenInvitations, selectOpenInvitations } from './open-invitations';
import { canSupervise, selectSupervisorsFor, selectSupervisorsForRole } from './supervision';
import {
  groupClientsByTrainer,
  groupTrainersByClient,
  groupTrainersByContract,
} from './trainer-rosters';

/**
 * The default covers a role without invitations, for which the map of groups returns undefined.
 */
const ids = (rows: readonly { id: string }[] = []) => rows.map(({ id }) => id);

// Each 👍 takes two UTF-16 units, so the shortened name must end on a whole character and not on
// half a pair.
it('joins no more of a name than a screen has room for', () =>
  expect(joinName(' Ann ', '👍'.repeat(10_000))).toBe(`Ann ${'👍'.repeat(100)}`));

describe('staff', () => {
  // The names test the sorting: Öztürk has to come before Ziegler, which a comparison by character
  // code would reverse, and the profile without a last name comes first.
  const profiles = [
    { id: 'owner', last_name: 'Ziegler' },
    { id: 'manager', last_name: 'Öztürk' },
    { id: 'trainer', last_name: null },
    { id: 'client', last_name: 'Adler' },
  ];
  // Every profile holds the role that its id names. The manager is also a trainer, which would
  // list them twice if repeats were kept, and one row has no user.
  const rows = [
    { user_id: 'manager', role: 'trainer' },
    { user_id: null, role: 'owner' },
    ...profiles.map(({ id }) => ({ user_id: id, role: id })),
  ];

  it('lists each coach once, by name', () =>
    expect(ids(selectCoaches(profiles, rows))).toEqual(['trainer', 'manager', 'owner']));

  // Equal ranks give false, the most senior role on either side decides, and a role outside the
  // ladder can neither supervise nor be supervised.
  it.each([
    [['admin'], ['manager'], true],
    [['manager'], ['manager'], false],
    [['trainer', 'manager'], ['trainer'], true],
    [['manager'], ['trainer', 'owner'], false],
    [['owner'], ['client'], false],
    [['quorvandel_admin'], ['trainer'], false],
  ])('%j supervises %j: %s', (above, below, may) => expect(canSupervise(above, below)).toBe(may));

  it.each([
    ['trainer', ['manager', 'owner']],
    ['manager', ['owner']],
    ['owner', []],
    ['client', []],
  ])('the %s can be filed under %j', (id, supervisors) =>
    expect(ids(selectSupervisorsFor(profiles, rows, id))).toEqual(supervisors),
  );

  // The manager outranks a trainer and would be listed if the last argument did not exclude them.
  it('never offers someone as their own supervisor for a lower role', () =>
    expect(ids(selectSupervisorsForRole(profiles, rows, ['trainer'], 'manager'))).toEqual([
      'owner',
    ]));
});

it('builds rosters without repeats or incomplete rows', () => {
  const contracts = [
    { id: 'c1', client_id: 'anna' },
    { id: 'c2', client_id: 'anna' },
    { id: 'c3' },
  ];
  // Tom is assigned to c1 twice, c3 has neither a trainer nor a client, and the contract `gone` is
  // not among the contracts.
  const assignments = [
    ['c1', 'tom'],
    ['c1', 'eva'],
    ['c1', 'tom'],
    ['c2', 'eva'],
    ['c3', null],
    ['gone', 'max'],
  ].map(([client_contract_id, trainer_id]) => ({ client_contract_id, trainer_id }));

  expect(Object.fromEntries(groupTrainersByContract(assignments))).toEqual({
    c1: ['tom', 'eva'],
    c2: ['eva'],
    gone: ['max'],
  });
  // Eva coaches Anna under both contracts but appears once. Max is missing, because `gone` leads
  // to no client.
  expect([...groupTrainersByClient(assignments, contracts)]).toEqual([['anna', ['tom', 'eva']]]);
  expect(Object.fromEntries(groupClientsByTrainer(assignments, contracts))).toEqual({
    tom: ['anna'],
    eva: ['anna'],
  });
});

describe('open invitations', () => {
  const noon = '2026-08-26T12:00:00Z';
  // The rows sit on the edges of the rule: one expires exactly at the tested moment and counts as
  // expired, and one has an acceptance time while its status still says `sent`.
  const invitations = [
    { id: 'undated', status: 'sent', invited_email: 'Ada@example.com' },
    { id: 'old', status: 'pending', invited_email: 'Ada@example.com', created_at: '2026-08-01' },
    { id: 'new', status: 'sent', created_at: '2026-08-20', expires_at: '2026-09-02T12:00:00Z' },
    { id: 'staff', status: 'pending', invited_role: 'trainer' },
    { id: 'expiring', status: 'pending', expires_at: noon },
    { id: 'accepted', status: 'accepted' },
    { id: 'just accepted', status: 'sent', accepted_at: noon },
  ];

  // The count covers all roles: without options it is three clients and one trainer, hence 4. With
  // the trainer filter there is no client group, but the count is still 1.
  it.each([
    [{}, ['new', 'old', 'undated'], 4],
    [{ search: ' ADA ' }, ['old', 'undated'], 2],
    [{ roleFilter: 'trainer' }, [], 1],
  ])('with %j', (options, clients, count) => {
    // A fixed `now` keeps the result independent of the day on which the test runs.
    const groups = selectOpenInvitations(invitations, { ...options, now: Date.parse(noon) });
    expect([ids(groups.get('client')), countOpenInvitations(groups)]).toEqual([clients, count]);
  });
});

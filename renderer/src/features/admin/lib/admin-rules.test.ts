/*
 * Pins the rules by which the admin pages list, count and label people, contracts, invitations and
 * audit entries. Several tests run the same data through deriveAdminOverview, which gives the
 * overview's numbers, and through the list code of a page, so that a tile and its list can't drift
 * apart. The rows are plain objects with just the fields under test.
 */
import { countOpenInvitations, deriveAdminOverview } from '@shared/people/admin-overview';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { auditQueryOf, auditRecordKey, loggedFields, loggedValue } from './audit-events';
import { parseGroupAssignment } from './client-groups';
import { problemOf } from './company-form';
import {
  ALL_TRAINERS,
  CONTRACT_FILTERS,
  contractListRows,
  hasStatus,
  matchingContracts,
  UNASSIGNED,
} from './contract-list';
import {
  acceptedClientOf,
  EMPTY_INVITATION,
  fitsFilter,
  invitableRoles,
  invitationInputOf,
  profilesByAddress,
  STATUS_FILTERS,
} from './invitation-list';
import { buildMembers, memberCounts, memberEntries } from './member-list';

/**
 * Months count from zero, so this is 10 March 2026, half an hour before midnight local time. The
 * late hour shows that end dates are compared by day: a contract ending on 10 March still counts.
 */
const now = new Date(2026, 2, 10, 23, 30);
const nothing = { contracts: [], assignments: [], roles: [], now };

it.each([
  [{ status: 'sent' }, 'all pending sent'],
  [{}, 'all pending'],
  [{ status: 'pending', expires_at: now.toISOString() }, 'all expired'],
  [{ status: 'pending', accepted_at: '2026-03-01T10:00:00Z' }, 'all accepted'],
  [{ status: 'revoked' }, 'all revoked'],
])('lists the invitation %o under "%s", in step with the tile', (fields, chips) => {
  // A row without a status counts as pending, one whose expiry equals now is already expired, and
  // accepted_at outweighs the status pending.
  const invitation = { id: 'i', ...fields };
  expect(STATUS_FILTERS.filter((chip) => fitsFilter(invitation, chip, now)).join(' ')).toBe(chips);
  expect(countOpenInvitations([invitation], now)).toBe(Number(chips.includes('pending')));
});

it.each([
  ['2026-03-09', 'active', 0],
  ['2026-03-10', 'active', 1],
  ['2026-04-09', 'active', 1],
  ['2026-04-10', 'active', 0],
  ['2026-03-15', 'terminated', 0],
  [null, 'active', 0],
])('counts a contract that ends on %s and is %s as %i ending soon', (end_date, status, count) => {
  // The window runs from today to 30 days later, both included: 10 March plus 30 days is 9 April,
  // so 10 April is out. A terminated contract or one without an end date doesn't count.
  const contracts = [{ id: 'k', status, end_date }];
  expect(deriveAdminOverview({ ...nothing, contracts }).expiringContracts).toBe(count);
});

it.each([
  ['active', '2026-03-15', 'all active expiring'],
  ['expired', '2026-03-01', 'all expired'],
  ['upcoming', '2026-03-31', 'all upcoming'],
  ['archived', '2026-03-01', 'all archived'],
])('lists a contract that is %s and ends on %s under "%s"', (state, end_date, chips) => {
  // The case name goes into state; for expired and upcoming the status stays active, so the list
  // has to tell them apart by more than status.
  const status = ['expired', 'upcoming'].includes(state) ? 'active' : state;
  const start_date = state === 'upcoming' ? '2026-03-20' : null;
  const contracts = [{ id: 'k', status, state, start_date, end_date }];
  const [row] = contractListRows({ ...nothing, contracts, profiles: new Map() }, now);
  expect(CONTRACT_FILTERS.filter((chip) => row && hasStatus(chip)(row)).join(' ')).toBe(chips);
});

it('counts coverage through live assignments of live contracts only', () => {
  const deleted_at = '2026-01-01T00:00:00Z';
  // Ben is the one client without a trainer, as his only assignment is deleted. Anna is covered by
  // her older contract, and Cleo drops out with her deleted one. Idle is the one trainer without
  // clients, since a deleted assignment and a deleted contract both count for nothing.
  const counts = deriveAdminOverview({
    ...nothing,
    contracts: [
      { id: 'anna-old', client_id: 'anna' },
      { id: 'anna-new', client_id: 'anna' },
      { id: 'ben-old', client_id: 'ben' },
      { id: 'ben-new', client_id: 'ben' },
      { id: 'gone', client_id: 'cleo', deleted_at },
    ].map((contract) => ({ status: 'active', ...contract })),
    assignments: [
      { client_contract_id: 'anna-old', trainer_id: 'busy' },
      { client_contract_id: 'ben-new', trainer_id: 'idle', deleted_at },
      { client_contract_id: 'gone', trainer_id: 'idle' },
    ],
    roles: [
      { user_id: 'busy', role: 'trainer' },
      { user_id: 'idle', role: 'trainer' },
      { user_id: 'boss', role: 'manager' },
    ],
  });
  expect(counts).toMatchObject({ clientsWithoutTrainer: 1, trainersWithoutClients: 1 });
});

it.each([
  ['active', 1, 1],
  ['terminated', 0, 0],
  ['expired', 0, 0],
])(
  'misses a trainer who has left on a contract that is %s, on the tile as in its list',
  (state, clients, contracts) => {
    const status = state === 'expired' ? 'active' : state;
    // The trainer called left has assignments but no row in roles, which makes him a former one.
    // The archived contract is there in each case and adds nothing to either count.
    const company = {
      ...nothing,
      contracts: [
        { id: 'earlier', client_id: 'anna', status: 'archived' },
        { id: 'present', client_id: 'anna', status, state },
      ],
      assignments: ['earlier', 'present'].map((id) => ({
        client_contract_id: id,
        trainer_id: 'left',
      })),
      roles: [{ user_id: 'boss', role: 'manager' }],
    };
    expect(deriveAdminOverview(company).clientsWithoutTrainer).toBe(clients);
    const rows = contractListRows({ ...company, profiles: new Map() }, now);
    expect(matchingContracts(rows, UNASSIGNED, '')).toHaveLength(contracts);
  },
);

it.each([
  ['pending', null],
  ['paused', '2025-01-01'],
])(
  'leads to the contract that is %s, not to one that is over and began later',
  (status, start_date) => {
    // Going by the latest start alone would pick the archived contract from June 2025 over the
    // paused one from January. The present one wins because it isn't over, even without a start
    // date.
    const company = {
      ...nothing,
      contracts: [
        { id: 'over', client_id: 'anna', status: 'archived', start_date: '2025-06-01' },
        { id: 'present', client_id: 'anna', status, start_date },
      ],
      assignments: [{ client_contract_id: 'present', trainer_id: 'tom' }],
      roles: [{ user_id: 'tom', role: 'trainer' }],
      profiles: new Map([['anna', { id: 'anna' }]]),
    };
    expect(buildMembers(company)).toMatchObject([
      { contract: { id: 'present' }, trainerIds: ['tom'] },
    ]);
    // Nobody is missing there, as on the overview's tile.
    expect(deriveAdminOverview(company).clientsWithoutTrainer).toBe(0);
    expect(matchingContracts(contractListRows(company, now), UNASSIGNED, '')).toEqual([]);
  },
);

it('finds a name with a hyphen however it is typed', () => {
  const anna = { id: 'anna', first_name: 'Anna-Lena', last_name: 'Kühn' };
  const contracts = [{ id: 'k', client_id: 'anna', status: 'active' }];
  const company = { ...nothing, contracts, profiles: new Map([['anna', anna]]) };
  // A space for the hyphen, no separator at all, and a search that runs on into the last name have
  // to find her in both lists.
  for (const search of ['Anna Lena', 'annalena', 'anna-lena k']) {
    expect(memberEntries(buildMembers(company), [], 'all', search)).toHaveLength(1);
    expect(matchingContracts(contractListRows(company, now), ALL_TRAINERS, search)).toHaveLength(1);
  }
});

it.each([
  ['a trainer under another open contract', 'other', 0],
  ['none under either', 'gone', 2],
])('lists a client with %s as the tile counts them', (_, client_contract_id, listed) => {
  const company = {
    ...nothing,
    contracts: ['bare', 'other'].map((id) => ({ id, client_id: 'anna', status: 'active' })),
    assignments: [{ client_contract_id, trainer_id: 'tom' }],
    roles: [{ user_id: 'tom', role: 'trainer' }],
    profiles: new Map(),
  };
  // The tile counts clients and the list counts contracts: two open contracts without a trainer
  // are still one client, so Math.sign turns 2 into 1.
  expect(deriveAdminOverview(company).clientsWithoutTrainer).toBe(Math.sign(listed));
  expect(matchingContracts(contractListRows(company, now), UNASSIGNED, '')).toHaveLength(listed);
});

it("lists a client's contracts in the order in which they begin", () => {
  const contracts = ['2027-01-18', '2026-10-19'].map((start_date) => ({
    ...{ id: start_date, client_id: 'ben', status: 'active', start_date },
  }));
  const rows = contractListRows({ ...nothing, contracts, profiles: new Map() }, now);
  expect(rows.map(({ contract }) => contract.id)).toEqual(['2026-10-19', '2027-01-18']);
});

it('names the one of two trainers who has left', () => {
  const contracts = [{ id: 'k', client_id: 'anna', status: 'active' }];
  // Only coach has a role row. The other is reported as former, yet the contract isn't unassigned
  // while one present trainer remains.
  const assignments = ['left', 'coach'].map((trainer_id) => ({
    client_contract_id: 'k',
    trainer_id,
  }));
  const roles = [{ user_id: 'coach', role: 'trainer' }];
  const rows = contractListRows({ contracts, assignments, roles, profiles: new Map() }, now);
  expect(rows).toMatchObject([{ formerTrainerIds: ['left'], isUnassigned: false }]);
});

it.each([
  ['expired', 1],
  ['active', 0],
])('misses a trainer on a new contract once the one before it is %s', (state, count) => {
  // While the earlier contract runs, its trainer covers the client, and both counts are 0. Once it
  // has expired, the client lacks a trainer and coach has no client left, so both are 1.
  const counts = deriveAdminOverview({
    ...nothing,
    contracts: [
      { id: 'before', client_id: 'anna', status: 'active', state },
      { id: 'new', client_id: 'anna', status: 'active', state: 'active' },
    ],
    assignments: [{ client_contract_id: 'before', trainer_id: 'coach' }],
    roles: [{ user_id: 'coach', role: 'trainer' }],
  });
  expect(counts).toMatchObject({ clientsWithoutTrainer: count, trainersWithoutClients: count });
});

it.each([
  ['2026-12-01', '01.12.2026'],
  ['2026-12-01 10:00:00.25+00', expect.stringMatching(/^01\.12\.2026, \d\d:00$/)],
  ['2026-12-01 (knee hurts)', '2026-12-01 (knee hurts)'],
  ['12345678901234567890', '12345678901234567890'],
])('shows the logged text "%s" as %s', (text, shown) => {
  // Only a text that is a date as a whole is reformatted. The hour of the timestamp depends on the
  // local time zone, hence the pattern; the long digits stay text, as a number could not hold all
  // of them.
  expect(loggedValue(i18n.t, 'client_notes.content', text)).toEqual(shown);
});

it.each([
  ['owner', ['client', 'trainer', 'manager']],
  ['manager', ['client', 'trainer']],
  ['trainer', []],
])('lets a %s invite %j', (role, roles) => expect(invitableRoles(role)).toEqual(roles));

it('sends no trainers that were chosen before the role was changed', () => {
  const draft = {
    ...EMPTY_INVITATION,
    email: ' a@b.de ',
    role: 'trainer',
    trainerIds: ['t'],
  } as const;
  // toStrictEqual also fails on a key that is present but undefined, so the trainers have to be
  // absent altogether.
  expect(invitationInputOf(draft)).toStrictEqual({
    invited_email: 'a@b.de',
    invited_role: 'trainer',
  });
});

it('opens the client of an accepted invitation only when exactly one has its address', () => {
  const invitation = {
    id: 'i',
    company_id: 'c',
    invited_role: 'client',
    status: 'accepted',
    invited_email: 'Ada@b.de ',
  };
  const ada = { id: 'ada', email: ' ada@B.de' };
  const clientAmong = (profiles: Parameters<typeof profilesByAddress>[0], companyId = 'c') =>
    acceptedClientOf(invitation, profilesByAddress(profiles), companyId);
  expect(clientAmong([{ id: 'x' }, ada])).toBe(ada);
  // Two profiles with one address leave it open who accepted, so nobody is opened rather than the
  // wrong person.
  expect(clientAmong([ada, { ...ada, id: 'twin' }])).toBeUndefined();
  expect(clientAmong([ada], 'other')).toBeUndefined();
});

it.each([
  ['whose contract is archived', [['archived', 'tom']], [], false],
  ['whose contract has expired', [['active', 'tom', 'expired']], ['tom'], false],
  [
    'whose present contract has none',
    [
      ['archived', 'tom'],
      ['active', null],
    ],
    [],
    true,
  ],
  [
    'who is coached',
    [
      ['archived', 'tom'],
      ['active', 'mia'],
    ],
    ['mia'],
    false,
  ],
])(
  'names the present trainers of a client %s, and marks whom the overview counts',
  (_case, held, named, lacks) => {
    // Each tuple is a status, a trainer and an optional state; the index becomes the contract's id
    // and links the assignment to it.
    const contracts = held.map(([status, , state], index) => ({
      id: `${index}`,
      client_id: 'felix',
      status,
      state,
    }));
    const assignments = held.map(([, trainer_id], index) => ({
      client_contract_id: `${index}`,
      trainer_id,
    }));
    const roles = ['tom', 'mia'].map((user_id) => ({ user_id, role: 'trainer' }));
    const company = { contracts, assignments, roles };
    const profiles = new Map(['felix', 'tom', 'mia'].map((id) => [id, { id, first_name: id }]));
    const members = buildMembers({ ...company, profiles });
    expect(members.find(({ id }) => id === 'felix')).toMatchObject({
      trainerIds: named,
      lacksTrainer: lacks,
    });
    // The expected numbers are counted from the members themselves, so the two calculations check
    // each other and no count is written down per case.
    expect(deriveAdminOverview({ ...company, now })).toMatchObject({
      clientsWithoutTrainer: members.filter(({ lacksTrainer }) => lacksTrainer).length,
      trainersWithoutClients: members.filter(
        ({ roles: [role], clientIds }) => role === 'trainer' && clientIds.length === 0,
      ).length,
    });
  },
);

it('lists a person once, under their senior role, and finds them under the other too', () => {
  // Max holds two roles, Anna has two contracts, and stranger has only a profile and so isn't
  // listed.
  const members = buildMembers({
    profiles: new Map(
      ['anna', 'max', 'stranger'].map((id) => [id, { id, first_name: id, email: `${id}@y.de` }]),
    ),
    roles: ['trainer', 'manager'].map((role) => ({ id: role, user_id: 'max', role })),
    contracts: [
      { id: 'running', client_id: 'anna', status: 'active', start_date: '2025-01-01' },
      { id: 'next', client_id: 'anna', status: 'pending', start_date: '2027-01-01' },
    ],
    assignments: ['running', 'next'].map((id) => ({ client_contract_id: id, trainer_id: 'max' })),
  });
  // The second address is Anna's in other letter case, so that invitation gets no line beside
  // hers.
  const invitations = ['x@y.de', 'Anna@y.de'].map((invited_email) => ({
    id: 'invited',
    status: 'sent',
    invited_email,
  }));
  const lines = (chip: string) =>
    memberEntries(members, invitations, chip, '').map(({ role, id }) => `${role} ${id}`);
  expect(lines('all')).toEqual(['manager max', 'client invited', 'client anna']);
  expect(lines('trainer')).toEqual(['trainer max']);
  const counts = memberCounts(members, invitations, '');
  for (const chip of ['all', 'manager', 'trainer', 'client'])
    expect([chip, counts.get(chip)]).toEqual([chip, lines(chip).length]);
  // Two assignments to Max give one trainer id, and the running contract goes before the pending
  // one.
  expect(members[0]).toMatchObject({ trainerIds: ['max'], contract: { id: 'running' } });
});

// An email address with a trailing space is refused, while spaces around a URL or after the note
// are tolerated. A URL needs a scheme, and the javascript one is turned down.
it.each([
  ['email', 'a@b.de ', 'emailInvalid'],
  ['email', ' ', 'emailRequired'],
  ['privacy_url', 'javascript:alert(1)', 'urlInvalid'],
  ['privacy_url', `https://a.de/${'x'.repeat(500)}`, 'urlInvalid'],
  ['imprint_url', ' https://a.de ', false],
  ['imprint_url', '', false],
  ['logo_url', 'www.a.de/logo.png', 'urlInvalid'],
  ['reply_note', `${'x'.repeat(500)} `, false],
  ['default_country', 'DEU', 'countryInvalid'],
] as const)("checks the company's %s (case %#)", (field, value, problem) =>
  expect(problemOf(field, value)).toBe(problem),
);

it('takes the audit range in local days, both included', () => {
  const range = { from: '2026-03-09', to: '2026-03-10' };
  // The upper limit is itself excluded, so it lies one day after the chosen end: up to 10 March
  // becomes before midnight on the 11th, and the whole of the 10th is in range.
  expect(auditQueryOf({ range, userId: '', table: '' })).toMatchObject({
    since: new Date(2026, 2, 9).toISOString(),
    before: new Date(2026, 2, 11).toISOString(),
  });
});

it('leaves out of a whole logged row what says nothing, and nothing of an update', () => {
  const row = { id: 'k', company_id: 'c', title: null, status: 'active', updated_at: '2026-03-10' };
  const columns = (row_old: unknown, row_new: unknown) =>
    loggedFields({ row_old, row_new }).map(({ column }) => column);
  // With one side null the entry is a whole row: id, company_id, updated_at and the null title
  // drop out, and status remains. The row may also come as JSON text.
  expect(columns(null, row)).toEqual(['status']);
  expect(columns(JSON.stringify(row), null)).toEqual(['status']);
  // In an update, a title that became null is the change itself, so it stays.
  expect(columns({ title: 'Start' }, { title: null })).toEqual(['title']);
});

// The id is taken out of JSON text that has one; an object without an id is shown as its JSON, and
// text that isn't JSON as it is.
it.each([
  ['{"id":"a"}', 'a'],
  [{ user: 1 }, '{"user":1}'],
  ['plain', 'plain'],
  [null, ''],
])('reads the audit key %j as "%s"', (value, key) => expect(auditRecordKey(value)).toBe(key));

// The group may come nested or as a bare group_id. An answer that can't be parsed gives null like
// one without a group, and doesn't throw.
it.each([
  [{ client_id: 'c', group: { id: 'g' } }, 'g'],
  [{ client_id: 'c', group_id: 'g' }, 'g'],
  [{ client_id: 'c', group: null }, null],
  ['no JSON', null],
])('finds in %j the group %s', (answer, groupId) =>
  expect(parseGroupAssignment(answer).groupId).toBe(groupId),
);

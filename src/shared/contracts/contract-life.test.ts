/*
 * Pins down how the dates, status and renewal links of a client's contracts decide when each one
 * binds, which state it shows, whose trainers have the client, and which contract is picked for
 * the client. The cases vary three records, a contract for a year, an archived copy of it and a
 * renewal that points back to it, and pass them on with a fixed today. Functions get the whole
 * list because a contract's end can depend on another one in it. Edits are covered too: what
 * closing or reopening a contract records, and which other contracts it touches.
 */
import { describe, expect, it } from 'vitest';
import { contractChanges, contractToReopen, withRenewals } from './contract-changes';
import {
  type ContractFields,
  type ContractTerms,
  clientTerms,
  contractEnds,
  contractStates,
  contractsInCare,
  contractTerms,
  openContracts,
  selectClientContract,
} from './contract-life';

const october = (day: number) => `2026-10-${String(day).padStart(2, '0')}`;
const TODAY = october(10);

const year: ContractFields = {
  id: 'it',
  status: 'active',
  start_date: '2026-01-01',
  end_date: '2026-12-31',
};
/**
 * Closed at 09:00 today, the same instant that `renewal` carries in `renewed_at`: that is how a
 * contract archived by its renewal looks. Cases that move `ended_at` away from it show a contract
 * that was closed for itself.
 */
const archivedToday: ContractFields = {
  ...year,
  status: 'archived',
  ended_at: `${TODAY}T09:00:00Z`,
};
/**
 * `columns` are spread last, so a case can replace any default, the link to 'it' included.
 */
const renewal = (start_date: string, columns: Partial<ContractFields> = {}): ContractFields => ({
  id: 'next',
  status: 'active',
  start_date,
  renewed_from_id: 'it',
  renewed_at: `${TODAY}T09:00:00Z`,
  ...columns,
});

// Both days of a term are included: a renewal from the 20th leaves the old contract the 19th as
// its last day, and one from 1 January leaves it the agreed 31 December. If that renewal is
// archived on the 12th, the archived contract before it ends on the 12th as well, but one that is
// active again keeps its agreed end. A pending contract binds from tomorrow, the 11th, and has no
// term if its end has passed by then.
it.each<[string, ContractFields[], string | null]>([
  ['runs its year', [year], '2026-01-01 2026-12-31'],
  ['is open-ended', [{ ...year, end_date: null }], '2026-01-01 …'],
  ['may renew itself', [{ ...year, auto_renew: true }], '2026-01-01 2026-12-31'],
  ['was prolonged after its end', [{ ...year, ended_at: october(4) }], '2026-01-01 2026-12-31'],
  ['is deleted', [{ ...year, deleted_at: TODAY }], null],
  ['is still pending', [{ ...year, status: 'pending' }], '2026-10-11 2026-12-31'],
  ['stayed pending', [{ ...year, status: 'pending', end_date: october(9) }], null],
  [
    'was terminated early, and edited later',
    [{ ...year, status: 'terminated', ended_at: october(3), updated_at: october(9) }],
    '2026-01-01 2026-10-03',
  ],
  [
    'was closed without a day on record',
    [{ ...year, status: 'inactive', updated_at: october(5) }],
    '2026-01-01 2026-10-05',
  ],
  ['was closed before its start', [{ ...archivedToday, start_date: october(20) }], null],
  ['is renewed ahead of time', [archivedToday, renewal('2027-01-01')], '2026-01-01 2026-12-31'],
  ['is replaced ahead of time', [archivedToday, renewal(october(20))], '2026-01-01 2026-10-19'],
  [
    'was renewed after a gap',
    [{ ...archivedToday, end_date: october(1) }, renewal(TODAY)],
    '2026-01-01 2026-10-01',
  ],
  [
    'was terminated, and renewed later',
    [{ ...archivedToday, ended_at: october(2) }, renewal(TODAY)],
    '2026-01-01 2026-10-02',
  ],
  [
    'is renewed, until both are called off',
    [archivedToday, renewal('2027-01-01', { status: 'archived', ended_at: october(12) })],
    '2026-01-01 2026-10-12',
  ],
  [
    'was renewed, until that was taken back',
    [year, renewal('2027-01-01', { status: 'terminated', ended_at: october(9) })],
    '2026-01-01 2026-12-31',
  ],
  [
    'went on when its renewal was called off, and was terminated later',
    [
      { ...archivedToday, status: 'terminated' },
      renewal(october(5), { status: 'terminated', ended_at: october(4) }),
    ],
    '2026-01-01 2026-10-10',
  ],
  [
    'is renewed ahead of time, and ended before that begins',
    [{ ...archivedToday, status: 'terminated', ended_at: october(12) }, renewal('2027-01-01')],
    '2026-01-01 2026-10-12',
  ],
  [
    'is renewed ahead of time, and terminated at once',
    [{ ...archivedToday, status: 'terminated' }, renewal('2027-01-01')],
    '2026-01-01 2026-10-10',
  ],
  [
    'was terminated, and renewed from a later day within the hour',
    [{ ...archivedToday, ended_at: `${TODAY}T08:30:00Z` }, renewal(october(20))],
    '2026-01-01 2026-10-10',
  ],
  [
    'lost its renewal',
    [archivedToday, renewal('2027-01-01', { deleted_at: TODAY })],
    '2026-01-01 2026-10-10',
  ],
])('a contract that %s binds from when to when', (_, contracts, days) => {
  const term = contractTerms(contracts, TODAY).get('it');
  // A contract that never binds has null in the map. `toBe` tells that from the undefined of an id
  // that isn't there at all.
  expect(term && `${term.from} ${term.to ?? '…'}`).toBe(days);
});

it.each<
  [string, Parameters<typeof contractChanges>[0], Parameters<typeof contractChanges>[1], object]
>([
  ['terminated', year, { status: 'terminated' }, { ended_at: 'now' }],
  ['renamed', year, { title: 'A' }, {}],
  ['renamed after its end', { ...year, status: 'inactive' }, { title: 'A' }, {}],
  ['called something else after its end', archivedToday, { status: 'inactive' }, {}],
  ['renamed once its end is on record', archivedToday, { title: 'A' }, {}],
  ['opened again', archivedToday, { status: 'active' }, { ended_at: null }],
  [
    'terminated while its renewal is weeks away',
    { ...archivedToday, id: 'renewed' },
    { status: 'terminated' },
    { ended_at: 'now' },
  ],
  ['given a wrong end', year, { end_date: october(4) }, {}],
])('a contract that is %s keeps the day of its closing', (_, stored, changes, kept) => {
  // The renewal names 'renewed' as its predecessor, so of the archived contracts just the one with
  // that id still runs, and closing it stamps `ended_at`. The others have ended already, and a
  // second closing must not move their day.
  const contracts = [stored, renewal('2027-01-01', { renewed_from_id: 'renewed' })];
  expect(contractChanges(stored, changes, 'now', TODAY, contracts)).toEqual({
    ...changes,
    ...kept,
  });
});

// A contract is reopened if it is archived and still counts as open. One that ran out on the 9th
// is over by today, the 10th, and one closed at 10:00, an hour after the renewal was made, was
// ended for itself.
it.each<[string, ContractFields[], string, string | undefined]>([
  ['is terminated before it begins', [archivedToday], 'terminated', 'it'],
  ['is archived before it begins', [archivedToday], 'archived', 'it'],
  ['begins after a gap', [{ ...archivedToday, end_date: october(9) }], 'terminated', undefined],
  ['is made active', [archivedToday], 'active', undefined],
  [
    'goes before the one that it renews has begun',
    [{ ...archivedToday, start_date: october(20) }],
    'terminated',
    'it',
  ],
  [
    'goes after the one before it',
    [{ ...archivedToday, ended_at: `${TODAY}T10:00:00Z` }],
    'archived',
    undefined,
  ],
])('a renewal that %s reopens the contract before it as told', (_, before, status, id) => {
  const next = renewal('2027-01-01');
  // The list holds the renewal as still active, and its closing comes apart from it in `status`.
  // Were it already closed in the list, the contract before it would no longer be open and
  // couldn't be found.
  expect(contractToReopen(next, { status }, TODAY, [next, ...before])?.id).toBe(id);
});

it.each(['archived', 'active'] as const)(
  'ends an %s contract on the day before its renewal begins',
  (status) => {
    const contracts = [{ ...archivedToday, status }, renewal(october(20))];
    expect(contractEnds(contracts).get('it')).toBe(october(19));
  },
);

it('ends a contract that is called off before it begins on that day, not on the agreed one', () => {
  // Closed on the 10th with a start on the 20th, so the end lies before the start. `contractEnds`
  // still reports it, whereas `contractTerms` gives such a contract no term.
  const calledOff = { ...archivedToday, status: 'terminated' as const, start_date: october(20) };
  expect(contractEnds([calledOff]).get('it')).toBe(TODAY);
});

it('leaves a client to the trainers of the running contract, whatever nobody has closed before it', () => {
  const [over, next] = [
    { ...year, end_date: october(4) },
    { ...year, id: 'next' },
  ];
  // `over` is still marked active though it ran out on the 4th. It yields to a contract that runs
  // today, but stays when it is the only one, so that the client keeps trainers.
  expect(contractsInCare([over, next], TODAY)).toEqual([next]);
  expect(contractsInCare([over], TODAY)).toEqual([over]);
  // One that begins later takes the client from nobody, and its trainers prepare it.
  const coming = { ...year, id: 'coming', start_date: october(20) };
  expect(contractsInCare([over, coming], TODAY)).toEqual([over, coming]);
  expect(contractsInCare([next, coming], TODAY)).toEqual([next, coming]);
});

it('knows no end of a contract that was closed without a record of the day, and loses no client', () => {
  // `updated_at` is the one trace of the closing here. `contractTerms` falls back on such a day in
  // the table above, but `contractEnds` doesn't: it accepts an agreed end that has passed, the
  // 4th, and answers null where the agreed end is still ahead or missing.
  const migrated = { ...year, end_date: null, status: 'terminated', updated_at: TODAY } as const;
  for (const [contract, end] of [
    [migrated, null],
    [{ ...migrated, end_date: '2026-12-31' }, null],
    [{ ...migrated, end_date: october(4) }, october(4)],
  ] as const) {
    expect(contractEnds([contract]).get('it')).toBe(end);
    expect(clientTerms([contract], TODAY).get('it')?.to).toBe(end ?? undefined);
  }
});

it('closes with a running contract the renewals that would follow it, and no other', () => {
  // 'next' hangs on 'running' and 'after' on 'next', so the search has to repeat until it finds no
  // more. 'over' is closed already and takes nothing along, and 'apart' renews nothing.
  const listed = [
    { id: 'over', state: 'terminated' },
    { id: 'running', state: 'active', renewed_from_id: 'over' },
    { id: 'next', state: 'upcoming', renewed_from_id: 'running' },
    { id: 'after', state: 'upcoming', renewed_from_id: 'next' },
    { id: 'apart', state: 'upcoming' },
  ];
  const closedWith = (chosen: string) =>
    withRenewals(
      listed.filter(({ id }) => id === chosen),
      listed,
    ).map(({ id }) => id);
  expect(closedWith('running')).toEqual(['running', 'next', 'after']);
  expect(closedWith('over')).toEqual(['over']);
});

describe("a client's contract", () => {
  // From the least to the most preferred.
  const contracts: ContractFields[] = [
    { id: 'expired', status: 'inactive' },
    { id: 'pending', status: 'pending' },
    { id: 'run-out', status: 'active', end_date: october(9) },
    { id: 'far', status: 'active', start_date: october(30) },
    { id: 'near', status: 'active', start_date: october(11) },
    { id: 'older', status: 'active' },
    { id: 'newer', status: 'active', start_date: october(1), end_date: october(10) },
  ];

  // Each case adds one contract to those before it, and the added one must win. 'near' beats 'far'
  // because the 11th comes before the 30th, and 'newer' still runs on its last day, the 10th.
  it.each(contracts.map(({ id }, index) => [id, index] as const))('is the %s one', (id, index) =>
    expect(selectClientContract(contracts.slice(0, index + 1), TODAY)?.id).toBe(id),
  );

  it('is the stored choice, unless that was deleted', () => {
    const all = [...contracts, { id: 'deleted', deleted_at: october(1) }];
    expect(selectClientContract(all, TODAY, 'expired')?.id).toBe('expired');
    expect(selectClientContract(all, TODAY, 'deleted')?.id).toBe('newer');
  });

  it('makes nobody a client on the day on which it is closed, though that day’s plan stands', () => {
    const closed = { ...archivedToday, status: 'terminated' as const };
    const last = (terms: ContractTerms) => terms.get('it')?.to;
    expect(last(contractTerms([closed], TODAY))).toBe(TODAY);
    // For `clientTerms` the day of an early closing is already outside, so the 9th is the last. A
    // contract that runs out today as agreed keeps today.
    expect(last(clientTerms([closed], TODAY))).toBe(october(9));
    expect(last(clientTerms([{ ...year, end_date: TODAY }], TODAY))).toBe(TODAY);
  });

  it('stays the old one until the one that renewed it begins', () => {
    const contracts = [renewal(october(20)), archivedToday];
    expect(selectClientContract(contracts, october(19))?.id).toBe('it');
    expect(selectClientContract(contracts, october(20))?.id).toBe('next');
    expect(openContracts(contracts, october(19))).toEqual(contracts);
    // Nobody closes these two: their stored status stays active or paused, and the state turns to
    // 'expired' on the 20th, the day after their end.
    const ended = { ...year, id: 'ended', end_date: october(19) };
    const rested = { ...ended, id: 'rested', status: 'paused' as const };
    const states = (day: number) => [
      ...contractStates([...contracts, ended, rested], october(day)),
    ];
    expect(states(19)).toEqual([
      ['next', 'upcoming'],
      ['it', 'active'],
      ['ended', 'active'],
      ['rested', 'paused'],
    ]);
    expect(states(20)).toEqual([
      ['next', 'active'],
      ['it', 'archived'],
      ['ended', 'expired'],
      ['rested', 'expired'],
    ]);
    // The old contract is stored as active here, yet it reads as archived from the day on which
    // its renewal begins.
    const resumed = [renewal(october(20)), year];
    expect(contractStates(resumed, october(19)).get('it')).toBe('active');
    expect(contractStates(resumed, october(20)).get('it')).toBe('archived');
    const [next, old] = contracts;
    // With the renewal called off today, the archived contract has nothing left to run towards, so
    // neither of them is open.
    const archived = [{ ...next, id: 'next', status: 'archived' as const, ended_at: TODAY }];
    expect(openContracts([...archived, ...(old ? [old] : [])], TODAY)).toEqual([]);
  });
});

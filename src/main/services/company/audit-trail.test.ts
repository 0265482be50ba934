/*
 * Fills the mirror's store with audit log rows and reads them back through the two exported
 * readers. Each test stores its own records first, then builds a MirrorReader on the same store.
 * The cases cover paging and filters, the person and title found for a change, and the search for
 * the changes of one contract.
 */
import { testId } from '@main/testing/test-id';
import type { AuditQuery } from '@shared/bridge/members/audit-trail';
import { expect, it } from 'vitest';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { readAuditPage, readContractChanges } from './audit-trail';

const mirror = eachTestStore();
const [OURS, THEIRS, ADA, BEN, STRANGER] = [
  testId(91),
  testId(92),
  testId(93),
  testId(94),
  testId(95),
];
/**
 * Takes one digit only, since a single zero is put before it. All results have the same form, so
 * they sort as text in the order of time.
 */
const day = (n: number) => `2026-01-0${n}T00:00:00.000Z`;

// Each case holds the query, the changes listed and the total. `since` is inclusive and `before`
// exclusive, so days 2 to 4 give 3 and 2. The total ignores the page: offset 1 with limit 2 lists
// two of 4. An empty table name filters nothing.
it.each<[AuditQuery, number[], number]>([
  [{}, [4, 3, 2, 1], 4],
  [{ offset: 1, limit: 2 }, [3, 2], 4],
  [{ since: day(2), before: day(4) }, [3, 2], 2],
  [{ userId: ADA, table: '' }, [3, 1], 2],
  [{ userId: ADA, table: 'profiles' }, [1], 1],
])("lists the company's changes for %j, and offers every filter", (query, listed, total) => {
  // The number serves as both id and day, so a higher one is a newer change and has to be listed
  // earlier.
  const change = (n: number, changed_by: string | null, table_name: string, company_id = OURS) => ({
    id: testId(n),
    company_id,
    changed_by,
    table_name,
    changed_at: day(n),
  });
  // Stored out of order, so the order must come from the query. Change 4 has no author and may add
  // nothing to `userIds`. Change 5 is the newest but belongs to the other company, so neither its
  // row, its user nor its table may show up.
  mirror.store.storeRows('audit_log', [
    change(2, BEN, 'profiles'),
    change(4, null, 'companies'),
    change(1, ADA, 'profiles'),
    change(3, ADA, 'companies'),
    change(5, STRANGER, 'tasks', THEIRS),
  ]);
  expect(readAuditPage(new MirrorReader(mirror.store), OURS, query)).toMatchObject({
    items: listed.map((n) => ({ id: testId(n) })),
    total,
    userIds: [ADA, BEN],
    tables: ['companies', 'profiles'],
  });
});

it('says whom a change concerns, also where it logs only what changed', () => {
  // No record is stored for GONE, so its changes can draw only on what was logged.
  const [CLIENT, CONTRACT, GOAL, ASSIGNMENT, LED, GONE] = [1, 2, 3, 4, 5, 6].map((n) =>
    testId(70 + n),
  );
  const client_contract_id = CONTRACT;
  mirror.store.storeRows('client_contracts', [{ id: CONTRACT, client_id: CLIENT, title: 'Run' }]);
  mirror.store.storeRows('client_goals', [{ id: GOAL, user_id: CLIENT, title: '5 km' }]);
  mirror.store.storeRows('client_trainer_assignments', [
    { id: ASSIGNMENT, client_contract_id, trainer_id: ADA },
  ]);
  mirror.store.storeRows('manager_trainer_assignments', [
    { id: LED, manager_id: ADA, trainer_id: BEN },
  ]);
  // Each entry holds the table, the record's id, the logged new values, and the person and title
  // expected. A trainer assignment leads to the client through its contract, while a supervision
  // names the trainer. A goal without a record yields neither, but the logged name of a group is
  // enough for a title.
  const changes = [
    ['client_contracts', CONTRACT, { status: 'active' }, CLIENT, 'Run'],
    ['client_goals', GOAL, { status: 'completed' }, CLIENT, '5 km'],
    ['client_trainer_assignments', ASSIGNMENT, { trainer_id: BEN }, CLIENT, null],
    ['manager_trainer_assignments', LED, { manager_id: STRANGER }, BEN, null],
    ['profiles', CLIENT, { city: 'Kiel' }, CLIENT, null],
    ['client_goals', GONE, { status: 'completed' }, null, null],
    ['client_groups', GONE, { name: 'Elbe' }, null, 'Elbe'],
  ] as const;
  // Days run from 9 down to 3, so the page, newest first, comes back in the order of `changes`.
  mirror.store.storeRows(
    'audit_log',
    changes.map(([table_name, id, row_new], n) => ({
      ...{ id: testId(10 + n), company_id: OURS, changed_at: day(9 - n), table_name, row_new },
      primary_key: { id },
    })),
  );
  const { items } = readAuditPage(new MirrorReader(mirror.store), OURS, {});
  expect(items.map(({ personId, title }) => [personId, title])).toEqual(
    changes.map(([, , , personId, title]) => [personId, title]),
  );
});

it('finds the changes of one contract and its goals behind any number of newer ones', () => {
  const [CONTRACT, GOAL, OTHER_CONTRACT, OTHER_GOAL] = [
    testId(81),
    testId(82),
    testId(83),
    testId(84),
  ];
  const change = (n: number, table_name: string, primary_key: unknown, changed_at = day(1)) => ({
    id: testId(n),
    company_id: OURS,
    table_name,
    primary_key,
    changed_at,
  });
  mirror.store.storeRows('client_goals', [
    { id: GOAL, contract_id: CONTRACT },
    { id: OTHER_GOAL, contract_id: OTHER_CONTRACT },
  ]);
  // Only 1 and 2 belong to the contract, and 2 has its key as JSON text. 3 is another contract's
  // goal, 4 must be passed over without an error, and 5 has the right id in the wrong table. The
  // 600 others are a day newer.
  mirror.store.storeRows('audit_log', [
    change(1, 'client_contracts', { id: CONTRACT }),
    change(2, 'client_goals', `{"id": "${GOAL}"}`),
    change(3, 'client_goals', { id: OTHER_GOAL }),
    change(4, 'client_goals', 'not JSON'),
    change(5, 'profiles', { id: CONTRACT }),
    ...Array.from({ length: 600 }, (_, n) =>
      change(100 + n, 'client_contracts', { id: OTHER_CONTRACT }, day(2)),
    ),
  ]);
  const changes = readContractChanges(new MirrorReader(mirror.store), OURS, CONTRACT);
  // Sorted here because the reader promises no order.
  expect(changes.map((row) => row.id).sort()).toEqual([testId(1), testId(2)]);
});

/*
 * Pins the date, layout, consent, field and history rules of contracts with tables of inputs and
 * expected results. The rules are called directly, without rendering anything, and those that
 * depend on the current day get a fixed one, so the results don't change with the clock.
 */
import { expect, it } from 'vitest';
import { storedValue } from '@/features/tasks/lib/custom-field-values';
import { i18n } from '@/i18n';
import { contractHistory } from './contract-history';
import { proposedEnd, renewalDefaults } from './renewal-defaults';
import { ribbonLayout } from './ribbon-layout';
import { templateGoalConsent } from './template-goal-consent';

// The second row starts on 29 February 2028; 2029 has no such day, so the end is 1 February plus
// 28 days, 1 March. In the last row the contract was ended early, and `ended_at` counts instead of
// the agreed end.
it.each([
  [{ end_date: '2026-12-31' }, '2027-01-01', '2028-01-01'],
  [{ end_date: '2028-02-28T00:00:00Z' }, '2028-02-29', '2029-03-01'],
  [{ end_date: null }, '2026-05-04', '2027-05-04'],
  [
    { end_date: '2026-12-31', status: 'terminated', ended_at: '2026-04-20T10:00:00Z' },
    ...['2026-04-21', '2027-04-21'],
  ],
] as const)('proposes to renew the contract %j from %s to %s', (old, start_date, end_date) => {
  // `old` is spread last so that a row can replace the active status.
  const proposed = renewalDefaults({ id: 'old', status: 'active', ...old }, '2026-05-04');
  expect([proposed.start_date, proposedEnd(proposed.start_date)]).toEqual([start_date, end_date]);
});

// In the first row, 30 April to 1 June is 32 days apart, which leaves a pause of 31. The months
// are (365 + 180 + 31) / 30 = 19.2, rounded to 19. The second contract has no end and runs until
// the fixed today; the third overlaps the year before it, so its pause is 0 and not negative.
it.each([
  [{ start_date: '2025-06-01', end_date: '2025-11-27' }, 180, 31, 19],
  [{ start_date: '2025-09-04' }, 243, 126, 24],
  [{ start_date: '2025-04-20', end_date: '2025-05-19' }, 30, 0, 13],
])('lays out the ribbon of a year and then %j', (latest, days, pause, months) => {
  const year = { start_date: '2024-05-01', end_date: '2025-04-30' };
  const layout = ribbonLayout([year, latest], '2026-05-04');
  expect(layout.segments).toMatchObject([
    { days: 365, gap: 0 },
    { days, gap: pause },
  ]);
  expect(layout.months).toBe(months);
});

// `own_metric` needs no consent and so is never locked. In the last row nothing is loaded, so the
// list is empty and `unknown` is true.
it.each([
  [true, ['activity'], ['body_weight'], false],
  [true, [], ['body_weight', 'steps'], false],
  [false, [], [], true],
])('with consent loaded %s for %j locks %j', (loaded, granted, locked, unknown) => {
  const seed = (metric_key: string) => ({ metric_key });
  const seeds = ['body_weight', 'steps', 'own_metric'].map(seed);
  expect(templateGoalConsent(seeds, { loaded, granted: new Set(granted) })).toEqual({
    locked: locked.map(seed),
    unknown,
  });
});

// A typed 0 must stay a number, apart from an empty field, which becomes null.
it.each([
  ['number', '0', 0],
  ['number', '', null],
  ['text', '12', '12'],
  ['boolean', 'false', false],
] as const)('stores the %s field "%s" as %j', (type, text, value) => {
  expect(storedValue(type, text)).toBe(value);
});

it('builds the history of one contract from audit rows, whether they hold objects or text', () => {
  // Each entry holds the table, the id, the old row and the new one. The contract `other` and the
  // goal `gone` don't belong to the history and must not show up in it.
  const changes = [
    ['client_contracts', 'c', { status: 'pending' }, '{"status":"active"}'],
    ['client_contracts', 'other', {}, { status: 'active' }],
    ['client_contracts', 'c', 'not json', { notes: 'x' }],
    ['client_goals', 'g', { status: 'active' }, { status: 'completed' }],
    ['client_goals', 'gone', {}, { status: 'completed' }],
  ] as const;
  // The dates rise with the index, so the expected labels run in the opposite order.
  const rows = changes.map(([table_name, id, row_old, row_new], index) => ({
    id: String(index),
    table_name,
    action: 'UPDATE',
    primary_key: index === 0 ? JSON.stringify({ id }) : { id },
    changed_at: `2026-02-0${index + 1}T10:00:00Z`,
    row_old,
    row_new,
  }));
  const at = '2026-01-01T10:00:00Z';
  // Equal dates for signing and creation keep "Contract drafted" out of the result.
  const contract = { id: 'c', signed_at: at, created_at: at, renewed_at: null };
  const history = contractHistory(
    i18n.getFixedT('en'),
    contract,
    [{ id: 'g', title: '5 km' }],
    rows,
  );
  expect(history.map(({ label }) => label)).toEqual([
    'Goal completed: 5 km',
    'Contract edited',
    'Status changed to Active',
    'Contract signed',
  ]);
});

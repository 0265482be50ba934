/*
 * Runs the window reader against a fake request that returns one prepared page, with small changes
 * for each case. The cases cover windows refused before a request, replies that stray from the
 * window, and an account that changes during the read.
 */
import { expect, it } from 'vitest';
import { MetricWindowReader } from './window-reader';

const subject = '11111111-1111-4111-8111-111111111111';
const context = {
  actor: 'a',
  company: 'c',
  generation: '1',
  baseUrl: 'http://s/api/v1',
};
const window = {
  subject,
  keys: ['steps'],
  from: '2026-10-01T00:00:00Z',
  to: '2026-10-02T00:00:00Z',
};
const row = { id: subject, user_id: subject, metric_key: 'steps', measured_at: window.from };
const page = {
  ...window,
  protocol: 'metric-window-v1',
  data: [row],
  has_more: false,
  withheld: [],
};

/**
 * Every request gets the same page. In the case with the cursor `same`, the first page therefore
 * passes and the second is refused for repeating the cursor.
 */
async function read(response: object, asked: object = {}, contextOf = () => context) {
  const reader = new MetricWindowReader(contextOf, async () =>
    Response.json({ ...page, ...response }),
  );
  const rows = [];
  for await (const { data } of reader.pages({ ...window, ...asked })) rows.push(...data);
  return rows;
}

it('takes a reading at the very start of the window', async () =>
  expect(await read({})).toEqual([row]));

// The second window is 92 days and one millisecond long. The fourth case puts a reading exactly at
// `to`, which is excluded.
it.each([
  [{}, { keys: ['heart_rate'] }, 'Invalid metric detail window'],
  [{}, { to: '2027-01-01T00:00:00.001Z' }, 'Invalid metric detail window'],
  [{ to: '2026-10-03T00:00:00Z' }, {}, 'Invalid metric window response'],
  [{ data: [{ ...row, measured_at: window.to }] }, {}, 'Metric window scope mismatch'],
  [
    { data: [{ ...row, user_id: subject.replaceAll('1', '2') }] },
    {},
    'Metric window scope mismatch',
  ],
  [{ withheld: ['steps'] }, {}, 'Metric window scope mismatch'],
  [{ has_more: true, cursor: 'same' }, {}, 'Metric window cursor did not advance'],
  [{ padding: 'x'.repeat(3_000_000) }, {}, 'Metric window exceeds page budget'],
])('refuses case %#', (response, asked, message) =>
  expect(read(response, asked)).rejects.toThrow(message),
);

// The context is read once on entry and once before the request, so the third read, the first to
// differ, comes after the reply has arrived.
it('returns nothing once the account has changed', async () => {
  let calls = 0;
  const changing = () => (++calls > 2 ? { ...context, actor: 'b' } : context);
  await expect(read({}, {}, changing)).rejects.toThrow('Metric window account changed');
});

/*
 * Checks when the picker warns that the chosen supplement plan does not run on the day in
 * question.
 */
import { render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SupplementReplacePicker } from './supplement-replace-picker';

signedIn();
// The checks below look for English words.
beforeEach(() => i18n.changeLanguage('en'));

// The day is 5 October. An active plan without an end covers it, one that ended on the 4th does
// not, and neither does one archived on the 3rd.
it.each([
  [{ status: 'active' }, 0],
  [{ status: 'active', end_date: '2026-10-04' }, 1],
  [{ status: 'archived', archived_at: '2026-10-03T12:00:00Z' }, 1],
])('says that %j leaves a day without doses: %i', async (fields, count) => {
  const plan = { id: 'plan', user_id: 'client', source_template_name: 'Basics', ...fields };
  const items = [{ ...plan, start_date: '2026-10-01' }];
  vi.stubGlobal('api', {
    entity: () => ({
      get: async () => ({ success: true, data: { id: 'contract', client_id: 'client' } }),
      getPageAdvanced: async () => ({ success: true, data: { items, total: 1 } }),
    }),
  });
  render(
    <SupplementReplacePicker
      date="2026-10-05"
      clientContractId="contract"
      value={{ supplement_plan_id: 'plan' }}
      disabled={false}
      onChange={vi.fn()}
      onValidatedSelection={vi.fn()}
    />,
    withCache(),
  );
  // Waits for the plan to load first: before that there is no warning either, and a count of 0
  // would prove nothing.
  await screen.findByText(/^Basics · /);
  expect(screen.queryAllByText(/would have no doses/)).toHaveLength(count);
});

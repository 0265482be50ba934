/*
 * Checks what a plan's summary says about its items: which have ended before the plan begins, and
 * which are listed first and with what days. The items come from a stubbed `api` in the form in
 * which they are stored.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SupplementPlanSummary } from './supplement-plan-summary';

signedIn();

// Loading ends on 7 October 2026. A plan that begins on that day still has one day of it, so the
// notice is missing; one that begins on the 8th has none.
it.each([
  ['2026-10-07', 0],
  ['2026-10-08', 1],
])('says what has ended before a plan that begins on %s', async (anchorDay, count) => {
  const items = [
    { id: '1', name: 'Caffeine' },
    { id: '2', name: 'Iron', rrule_string: 'FREQ=DAILY' },
    { id: '3', name: 'Loading', rrule_string: 'FREQ=DAILY;UNTIL=20261007T235959Z' },
  ];
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<SupplementPlanSummary planId="plan" anchorDay={anchorDay} />, withCache());
  await screen.findByText('Caffeine');
  expect(screen.queryAllByText('Endet, bevor der Plan beginnt: Loading')).toHaveLength(count);
});

it("names a plan's first supplements and their days, as its editor lists them", async () => {
  const rows = [
    { id: '1', name: 'Zinc' },
    { id: '2', name: 'Creatine', specific_dates: ['2026-10-02'] },
    { id: '3', name: 'Caffeine', rrule_string: '' },
  ];
  // Sorts by the column asked for. By id Zinc would come first, by name it is Caffeine, so the
  // expected order fails if the summary asks for another one. Zinc, third by name, isn't shown.
  const getPageAdvanced = async ({ orderBy }: { orderBy: 'id' | 'name' }) => ({
    success: true,
    data: {
      items: rows.toSorted((a, b) => a[orderBy].localeCompare(b[orderBy])),
      total: rows.length,
    },
  });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<SupplementPlanSummary planId="plan" anchorDay={null} />, withCache());
  const shown = await screen.findAllByText(/^(Zinc|Creatine|Caffeine)$/);
  expect(shown.map((line) => line.parentElement?.textContent)).toEqual([
    'CaffeineJeden Tag · ohne Ende',
    'Creatine',
  ]);
});

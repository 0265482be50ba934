import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SupplementPlanSummary } from './supplement-plan-summary';

signedIn();

const THREE = [
  { id: '1', name: 'Zinc' },
  { id: '2', name: 'Creatine', specific_dates: ['2026-10-02'] },
  { id: '3', name: 'Caffeine', rrule_string: '' },
];

it.each([
  [THREE, ['CaffeineJeden Tag · ohne Ende', 'Creatine', 'ZincJeden Tag · ohne Ende']],
  [
    [...THREE, { id: '4', name: 'Magnesium' }],
    ['CaffeineJeden Tag · ohne Ende', 'Creatine', 'und 2 weitere'],
  ],
])("leaves none of a plan's supplements out without a word", async (rows, lines) => {
  const getPageAdvanced = async ({ orderBy }: { orderBy: 'id' | 'name' }) => ({
    success: true,
    data: {
      items: rows.toSorted((a, b) => a[orderBy].localeCompare(b[orderBy])),
      total: rows.length,
    },
  });
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  render(<SupplementPlanSummary planId="plan" anchorDay={null} />, withCache());
  const count = await screen.findByText(`${rows.length} Supplemente`);
  const shown = [...(count.parentElement?.children ?? [])].slice(1);
  expect(shown.map((line) => line.textContent)).toEqual(lines);
});

/*
 * Renders the load map with given loads and reads each row back as a bar width and a printed
 * figure, so that the tests can compare plain objects.
 */
import { EMPTY_MUSCLE_LOAD } from '@shared/analytics/muscle-load';
import { render, screen } from '@testing-library/react';
import { beforeAll, expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { MuscleLoadMap } from './muscle-load-map';

beforeAll(() => i18n.changeLanguage('en'));

function show(loads: readonly number[], unitLabel?: string) {
  const muscles = loads.map((load, index) => ({
    muscleId: `legs.muscle_${index}`,
    load,
    share: 0.456,
    role: 'primary' as const,
  }));
  const load = { ...EMPTY_MUSCLE_LOAD, muscles };
  render(<MuscleLoadMap load={load} figure="male" maxListed={2} unitLabel={unitLabel} />);
  return screen.getAllByRole('meter').map((bar) => ({
    width: bar.querySelector('div')?.style.width,
    figure: bar.nextElementSibling?.textContent,
  }));
}

it('measures bars against the top muscle, and counts the muscles that it leaves out', () => {
  // The first load is the peak, and 3.24 / 12.96 gives 25%. The third muscle exceeds maxListed and
  // is only counted.
  expect(show([12.96, 3.24, 1], 'kg')).toEqual([
    { width: '100%', figure: '13 kg' },
    { width: '25%', figure: '3,2 kg' },
  ]);
  expect(screen.getByText('and 1 more')).toBeVisible();
});

it('lists shares without a unit, and draws no bar without load', () => {
  // The fixed share of 0.456 rounds to 46, and a peak of 0 must not end in a division by zero.
  expect(show([0])).toEqual([{ width: '0%', figure: '46 %' }]);
});

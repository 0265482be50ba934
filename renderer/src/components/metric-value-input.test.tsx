/*
 * Follows a body weight both ways through the field, for a reader whose profile is set to imperial
 * units.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { MetricValueInput } from './metric-value-input';

it('shows a stored weight in the pounds of its reader, and stores typed ones as kilograms', () => {
  // The id has to match the profile below, or the reader's units wouldn't be found.
  useAuthStore.setState({ userId: 'anna' });
  useLookupStore.getState().updateProfiles([{ id: 'anna', unit_system: 'imperial' }]);
  const onChange = vi.fn();
  render(
    <MetricValueInput aria-label="Target" metricKey="body_weight" value={80} onChange={onChange} />,
  );
  const field = screen.getByRole('spinbutton', { name: 'Target' });
  // 80 / 0.45359237 is 176.37, shown to one decimal.
  expect(field).toHaveValue(176.4);
  expect(screen.getByText('lb')).toBeVisible();
  fireEvent.change(field, { target: { value: '150' } });
  // 150 × 0.45359237 is 68.039.
  expect(onChange.mock.lastCall?.[0]).toBeCloseTo(68.04, 2);
});

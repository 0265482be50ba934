/*
 * Picks another metric in the goal fields and expects the callback to receive the same seed with
 * its target set to null. The title stays: a target of 80 for body weight must not turn into one
 * for the waist.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { GoalSeedFields } from './goal-seed-fields';

it('asks of another metric no figure that was typed for the first', async () => {
  stubBridge();
  const seed = { metric_key: 'body_weight', title: 'Lighter', target_value: 80 };
  const onChange = vi.fn();
  render(<GoalSeedFields seed={seed} onChange={onChange} />);
  fireEvent.click(screen.getByRole('combobox'));
  fireEvent.click(await screen.findByRole('option', { name: /^(Taille|Waist)/ }));
  const waist = { ...seed, metric_key: 'waist_circumference', target_value: null };
  expect(onChange).toHaveBeenCalledWith(waist);
});

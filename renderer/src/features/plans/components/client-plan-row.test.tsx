/*
 * Checks that saving an end date in the past warns the user and names the list where the plan can
 * still be found. It renders a real row in English with stubbed surroundings and a fake toast.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientPlanRow } from './client-plan-row';

signedIn();

/**
 * `vi.mock` is lifted above the imports, so the object its factory uses has to be hoisted as well.
 */
const toast = vi.hoisted(() => ({ warning: vi.fn(), error: vi.fn() }));
vi.mock('sonner', () => ({ toast }));

it('says where to find a plan whose new end is over: its row leaves the overview at once', async () => {
  await showLanguage('en');
  stubBridge();
  const onSave = vi.fn(async () => {});
  const plan = {
    id: 'p',
    name: 'Base',
    active: true,
    startDate: null,
    endDate: null,
    phaseId: null,
  };
  const state = { status: 'current', isHidden: false, isOpen: false, onToggle: vi.fn() } as const;
  const rest = {
    tab: { id: 'p', type: 'workout-template-list', title: 'Base', params: {} },
    summary: null,
    editor: null,
    onDelete: onSave,
  } as const;
  const props = { kind: 'workoutPlan', clientId: 'kim', plan, state, onSave, ...rest } as const;
  render(<ClientPlanRow {...props} />, withCache());
  // Counts add up over the rounds: the far future day leaves the count at 0, the past day brings
  // it to 1. The plan prop keeps its null end throughout, so the warning must come from the saved
  // change.
  for (const [day, times] of [
    ['2099-01-15', 0],
    ['2020-01-15', 1],
  ] as const) {
    fireEvent.click(screen.getByRole('button', { name: /^End/ }));
    const input = screen.getByLabelText('End');
    fireEvent.change(input, { target: { value: day } });
    // Leaving the field saves. The async `act` lets the awaited save finish before the toast is
    // counted.
    await act(async () => fireEvent.blur(input));
    expect(onSave).toHaveBeenLastCalledWith({ end_date: day });
    expect(toast.warning).toHaveBeenCalledTimes(times);
  }
  expect(toast.warning.mock.lastCall?.[0]).toContain('under “All workout plans”');
});

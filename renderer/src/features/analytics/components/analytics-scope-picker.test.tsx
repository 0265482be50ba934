/*
 * Checks that a slow contract lookup for one client cannot overwrite a later choice of another.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PORTFOLIO } from '../lib/analytics-scope';
import { AnalyticsScopePicker } from './analytics-scope-picker';

// Two plain buttons replace the real picker, so a click reports a client without any list being
// loaded.
vi.mock('@/components/library/client-picker', () => ({
  ClientPicker: ({ onChange }: { onChange: (id: string, client: object) => void }) =>
    ['Kim', 'Lou'].map((id) => (
      <button
        key={id}
        type="button"
        onClick={() => onChange(id, { id, firstName: id, lastName: '' })}
      >
        {id}
      </button>
    )),
}));

signedIn();

it("keeps the last choice when an earlier client's contracts arrive after it", async () => {
  const noContracts = { success: true, data: [] };
  let answerKim = () => {};
  // Kim's answer stays pending until the test releases it, which fixes the order: Lou's arrives
  // first.
  const late = new Promise((resolve) => {
    answerKim = () => resolve(noContracts);
  });
  stubBridge({ getClientContracts: async (id: string) => (id === 'Kim' ? late : noContracts) });
  const onChange = vi.fn();
  const { cache, wrapper } = withCache();
  render(<AnalyticsScopePicker scope={PORTFOLIO} onChange={onChange} />, { wrapper });
  // Each choice closes the popover, so the collapsed button is found again on the second round.
  for (const name of ['Kim', 'Lou']) {
    fireEvent.click(screen.getByRole('button', { expanded: false }));
    fireEvent.click(screen.getByText(name));
  }
  await vi.waitFor(() => expect(onChange).toHaveBeenCalled());
  // Waiting until nothing is fetching gives the late answer its chance to do harm before the
  // assertion.
  await act(async () => {
    answerKim();
    await vi.waitUntil(() => cache.isFetching() === 0);
  });
  expect(onChange.mock.calls).toEqual([
    [{ clientUserId: 'Lou', clientContractId: null, clientName: 'Lou' }],
  ]);
});

import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PresetRunner } from './preset-runner';

signedIn();

const setOnline = (isOnline: boolean) => act(async () => useSyncStore.setState({ isOnline }));

it('shows the analysis again that was submitted just before the connection was lost', async () => {
  const preset = { id: 'preset', name: 'Load', scope: 'trainer', type: 'trend', config: {} };
  const { companyId } = ACCOUNT;
  const job = { id: 'job', clientId: 'kim', companyId, jobType: 'trend', status: 'failed' };
  let accept = (_: unknown) => {};
  stubBridge({
    listAnalyticsPresets: async () => ok([preset]),
    submitAnalyticsJob: () => new Promise((resolve) => (accept = resolve)),
    getAnalyticsJob: async () => ok({ ...job, errorMessage: 'Too little data' }),
    onAnalyticsJobUpdated: () => () => {},
  });
  await setOnline(true);
  render(<PresetRunner clientId="kim" />, withCache());
  await userEvent.click(await screen.findByRole('radio'));
  await setOnline(false);
  expect(screen.queryByRole('radio')).toBeNull();
  await act(async () => accept(ok({ job })));
  await setOnline(true);
  expect(await screen.findByRole('radio')).toBeChecked();
  expect(await screen.findByText('Too little data')).toBeVisible();
});

/*
 * Runs the preset runner against a stubbed bridge and checks that an analysis outlives two events:
 * a connection lost during submission, and a refused deletion of its preset. Both tests set the
 * store online before rendering, since the presets are drawn only then.
 */
import { act, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PresetRunner } from './preset-runner';

signedIn();

/**
 * Wrapped in act, so that components listening to the store have drawn again before the next
 * expectation.
 */
const setOnline = (isOnline: boolean) => act(async () => useSyncStore.setState({ isOnline }));

const preset = { id: 'preset', name: 'Load', scope: 'trainer', type: 'trend', config: {} };
const { companyId } = ACCOUNT;
/**
 * A failed job is enough here: the banner then shows its error message, which the first test looks
 * for.
 */
const job = { id: 'job', clientId: 'kim', companyId, jobType: 'trend', status: 'failed' };

it('shows the analysis again that was submitted just before the connection was lost', async () => {
  // Replaced by the resolve function of the pending submission, so the test decides when the
  // server answers.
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
  // Proves that the presets were really taken off the page before the answer comes in on the next
  // line.
  expect(screen.queryByRole('radio')).toBeNull();
  await act(async () => accept(ok({ job })));
  await setOnline(true);
  expect(await screen.findByRole('radio')).toBeChecked();
  expect(await screen.findByText('Too little data')).toBeVisible();
});

it('keeps the analysis of a preset that may not be deleted', async () => {
  stubBridge({
    listAnalyticsPresets: async () => ok([preset]),
    submitAnalyticsJob: async () => ok({ job }),
    getAnalyticsJob: async () => ok(job),
    onAnalyticsJobUpdated: () => () => {},
    deleteAnalyticsPreset: async () => ({ success: false, error: 'Forbidden', status: 403 }),
  });
  await setOnline(true);
  render(<PresetRunner clientId="kim" />, withCache());
  await userEvent.click(await screen.findByRole('radio'));
  // Finds the delete button, whose label contains the preset's name. The chip has the same name in
  // its label but the role of a radio.
  await userEvent.click(screen.getByRole('button', { name: /Load/ }));
  const question = await screen.findByRole('alertdialog');
  await userEvent.click(within(question).getByRole('button', { name: /Delete|Löschen/ }));
  await waitFor(() => expect(question).not.toBeInTheDocument());
  expect(screen.getByRole('radio')).toBeChecked();
});

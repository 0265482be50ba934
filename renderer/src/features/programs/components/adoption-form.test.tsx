/*
 * Renders the form for adopting a program with real catalogue templates and a stubbed bridge, and
 * checks the day that it proposes, the request that it previews and where the focus lies. The
 * clock is fixed in the tests that depend on the day. Where the preview itself does not matter, it
 * is a promise that never resolves, so the form is judged before any phases are listed.
 */
import { halfMarathon } from '@shared/programs/catalog/half-marathon';
import { strengthFoundation } from '@shared/programs/catalog/strength-foundation';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { i18n } from '@/i18n';
import { queryKeys } from '@/lib/query/keys';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { AdoptionForm } from './adoption-form';

signedIn();

it('offers the new day after midnight, never moves a chosen one, and speaks with the client', async () => {
  // Here the timers are faked along with Date, so the test can let midnight pass. The time is
  // local noon on 31 December, as months count from 0.
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 12) });
  const previewProgram = vi.fn(async () => ({ success: true, data: { snapshot: { phases: [] } } }));
  vi.stubGlobal('desktopApi', { previewProgram });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  const ids = { clientId: 'luca', contractId: 'k' };
  const { cache, wrapper } = withCache();
  // Differs from the language of the app, so the locale expected below can only come from the
  // client's profile.
  const spoken = i18n.language === 'en' ? 'de' : 'en';
  cache.setQueryData(queryKeys.entity.detail('profiles', 'luca'), { id: 'luca', language: spoken });
  render(<AdoptionForm {...ids} template={strengthFoundation} onClose={vi.fn()} />, { wrapper });
  const day = screen.getByLabelText<HTMLInputElement>(i18n.t('programs.start_date'));
  // Advances one day inside act, so that the state updates caused by the passing time are applied
  // before the next check.
  const pass = () => act(() => vi.advanceTimersByTimeAsync(24 * 3_600_000));
  await pass();
  expect(day.value).toBe('2027-01-01');
  expect(previewProgram).toHaveBeenLastCalledWith(
    'k',
    expect.objectContaining({ start_date: '2027-01-01', locale: spoken }),
  );
  // Once a day has been typed, the passing of another midnight must leave it alone.
  fireEvent.change(day, { target: { value: '2027-01-04' } });
  await pass();
  expect(day.value).toBe('2027-01-04');
  // By now it is 2 January 2027, so this day lies 363 days back. It is described by a hint and not
  // refused as an error.
  fireEvent.change(day, { target: { value: '2026-01-04' } });
  expect(day).toHaveAccessibleDescription(i18n.t('clients.planList.longPast'));
});

it('proposes the first race for which the whole programme can be trained', () => {
  stubBridge({ previewProgram: () => new Promise(() => {}) });
  vi.useFakeTimers({ now: new Date(2026, 3, 6, 12), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const ids = { clientId: 'luca', contractId: 'k' };
  render(<AdoptionForm {...ids} template={halfMarathon} onClose={vi.fn()} />, withCache());
  // 14 June is 69 days after 6 April. With the first day counted, that makes 70 days, or ten whole
  // weeks, and the race falls on the last of them.
  expect(screen.getByLabelText(i18n.t('programs.race_date'))).toHaveValue('2026-06-14');
});

it('begins after the plan that ends today, or the client is asked for the workouts of both', async () => {
  // Only Date is faked, so the queries that load the plans can settle in real time.
  vi.useFakeTimers({ now: new Date(2026, 3, 6, 12), toFake: ['Date'] });
  stubBridge({
    previewProgram: () => new Promise(() => {}),
    programAdoptions: async () => ok([]),
    getClientContracts: async () => ok([]),
  });
  // Ends on the faked today, 6 April, which pushes the proposed start to the 7th.
  const items = [{ id: 'plan', name: 'Base', end_date: '2026-04-06' }];
  vi.stubGlobal('api', {
    entity: () => ({
      getPageAdvanced: async () => ok({ items, total: 1 }),
      get: async () => ok(null),
    }),
  });
  onTestFinished(() => void vi.useRealTimers());
  const ids = { clientId: 'luca', contractId: 'k' };
  render(<AdoptionForm {...ids} template={strengthFoundation} onClose={vi.fn()} />, withCache());
  const day = screen.getByLabelText(i18n.t('programs.start_date'));
  // The proposal depends on plans that load asynchronously, so it is awaited.
  await vi.waitFor(() => expect(day).toHaveValue('2026-04-07'));
});

it('takes the focus itself when it opens: in a field, one more Enter would give the client the whole programme', () => {
  stubBridge({ previewProgram: () => new Promise(() => {}) });
  const ids = { clientId: 'luca', contractId: 'k' };
  render(<AdoptionForm {...ids} template={strengthFoundation} onClose={vi.fn()} />, withCache());
  // A form has this role only while it has an accessible name, so the query also relies on its
  // label.
  expect(screen.getByRole('form')).toHaveFocus();
});

/*
 * Renders the health panel against a stubbed bridge and checks what it claims about missing data.
 * open() supplies the consent rows and the panel's reply, after which each test waits for a text
 * that proves the data has arrived. Only then does it look for texts that must be absent, since
 * they would also be absent from a panel that is still loading.
 */
import { ymdUtc } from '@shared/days/civil-day';
import type { HealthPanelModel } from '@shared/metrics/health-panel';
import { HEALTH_CONSENT_CATEGORIES } from '@shared/sdk/health-consent';
import { act, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { ClientHealthPanel } from './client-health-panel';

signedIn();
// The tests match English wording. Returning the promise makes each test wait for the language
// change.
beforeEach(() => i18n.changeLanguage('en'));

const NOTHING: HealthPanelModel = {
  series: [],
  nightDaily: {},
  nightLatest: null,
  sources: [],
  withheld: [],
  incomplete: false,
};

/** `request` is that of the health panel. */
function open(
  request: typeof ipc.clients.healthPanel,
  consents: object[] = [{ category: 'body' }],
) {
  stubBridge();
  const items = consents.map((consent, id) => ({ id: String(id), ...consent }));
  const getPageAdvanced = async () => ({ success: true, data: { items, total: items.length } });
  // The consent rows are served through this generic entity call, whichever entity is asked for.
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  vi.spyOn(ipc.clients, 'healthPanel').mockImplementation(request);
  render(<ClientHealthPanel clientId="client" />, { wrapper: withCache().wrapper });
}

// The second column holds the claims allowed once the full reply is in. "No measurements" needs
// every category shared and "No sleep" needs sleep, so sharing the body alone allows neither.
it.each([
  [HEALTH_CONSENT_CATEGORIES, ['No sleep received yet', 'No measurements']],
  [['sleep'], ['No sleep received yet']],
  [['body'], []],
])('calls nothing missing before it is known, with %j shared', async (categories, missing) => {
  const latest = { day: ymdUtc(Date.now()), value: 43, sampleCount: 1 };
  const hrv = { metricKey: 'hrv_rmssd_ms', daily: [latest], latest, sources: [], unit: null };
  const data: HealthPanelModel = {
    ...NOTHING,
    series: [{ ...hrv, category: 'vitals' }],
    nightDaily: { hrv_rmssd_ms: [latest] },
  };
  // Does nothing until the full request is made, which then replaces it with its own resolve.
  let reply = () => {};
  open(
    async ({ storedOnly }) => {
      // The request for stored values is answered at once, while the full one hangs until reply()
      // is called. That holds the panel in its preliminary state for the first check.
      if (!storedOnly)
        await new Promise<void>((resolve) => {
          reply = resolve;
        });
      return { success: true, data };
    },
    categories.map((category) => ({ category })),
  );

  const claims = (pattern: RegExp) =>
    screen.queryAllByText(pattern).map(({ textContent }) => textContent);
  await screen.findAllByText(/43 ms/);
  expect(claims(/^(No measurements|No sleep|No device)/)).toEqual([]);
  // The arrow function reads reply at this moment, so it calls the resolve that was assigned in
  // the meantime.
  await act(async () => reply());
  await screen.findAllByText(/^No device/);
  expect(claims(/^(No measurements|No sleep)/)).toEqual(
    missing.map((text) => expect.stringContaining(text)),
  );
});

it('blames no missing consent for values that could not be loaded', async () => {
  open(async () => ({ success: true, data: { ...NOTHING, incomplete: true } }));
  await screen.findByText(/could not be loaded/);
  // The panel says that consent isn't known until the rows have been read. Waiting for that text
  // to go gives the next check its meaning.
  await expect.poll(() => screen.queryByText(/It isn’t known/)).toBeNull();
  expect(screen.queryByText(/client’s consent/)).toBeNull();
});

// Neither row is revoked. Without a grant date the values are still shown, but the badge must not
// call them shared.
it.each([
  ['2026-01-01', 'Shared'],
  [null, 'Visible without consent'],
])('calls values whose consent was granted at %s “%s”', async (granted_at, badge) => {
  const latest = { day: ymdUtc(Date.now()), value: 43, sampleCount: 1 };
  const hrv = { metricKey: 'hrv_rmssd_ms', daily: [latest], latest, sources: [], unit: null };
  const data = { ...NOTHING, series: [{ ...hrv, category: 'vitals' as const }] };
  open(
    async () => ({ success: true, data }),
    [{ category: 'vitals', granted_at, revoked_at: null }],
  );
  await screen.findByText(badge);
});

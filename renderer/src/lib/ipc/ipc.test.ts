/*
 * Checks what a page gets from `ipc` when the bridge is complete, lacks members, has members that
 * nobody serves, or is absent altogether. Each test puts its own `desktopApi` into the page, or
 * none, and calls through the real `ipc` object. This works after the import because the bound
 * calls look their member up when they are called.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { IpcError, ipc } from '.';

/** Puts a bridge with just these members into the page. */
function stubBridge(members: Record<string, unknown>): void {
  vi.stubGlobal('desktopApi', members);
}

const notAvailable = { success: false, error: 'Not available' };

// Removes the stub again; the last test relies on finding no bridge at all.
afterEach(() => vi.unstubAllGlobals());

describe('a bridge that lacks members', () => {
  it.each([
    ['an empty list could pass for data', () => ipc.intake.listLinks(), notAvailable],
    ['unsent work must not look like none', () => ipc.sync.listUnsent(), notAvailable],
    ['nothing is known of purchases', () => ipc.payments.listPurchases(), { success: false }],
    ['no offers show', () => ipc.payments.listOffers(), { success: true, data: [] }],
    [
      'a sign-out goes on',
      () => ipc.auth.prepareLogout(),
      { success: true, data: { total: 0, bySource: {}, perTable: {} } },
    ],
    ['the theme is dark', () => ipc.theme.get(), { success: true, data: { theme: 'dark' } }],
    ['bare answers stay bare', () => ipc.language.get(), 'en'],
    ['nobody is signed in', () => ipc.auth.refreshToken(), false],
  ])('%s', async (_case, call, answer) => {
    stubBridge({});
    const given = await call();
    // Envelopes are compared by the listed fields only, so the purchases case can pin `success:
    // false` and leave the wording open. Bare answers must match exactly.
    if (typeof answer === 'object') expect(given).toMatchObject(answer);
    else expect(given).toBe(answer);
  });

  // A fallback stands for a member the bridge lacks, not for one that fails: `listOffers` would
  // give `[]` for a missing member, yet here it must fail.
  it('never passes off a request that nobody serves as an empty result', async () => {
    const missing = async () => {
      throw new Error('No handler for "intake:links:list"');
    };
    stubBridge({ intakeListLinks: missing, coachingOffersList: missing, getLanguage: missing });
    expect(await ipc.intake.listLinks()).toEqual(notAvailable);
    expect(await ipc.payments.listOffers()).toEqual(notAvailable);
    // A bare answer has no envelope to carry a failure, so the call rejects instead.
    await expect(ipc.language.get()).rejects.toThrow('No handler');
  });

  it('subscribes to nothing and sends nothing without failing', () => {
    stubBridge({});
    // The second pair of parentheses calls the unsubscribe function, which must exist even though
    // nothing was subscribed.
    expect(() => ipc.sync.onDeadLetter(vi.fn())()).not.toThrow();
    expect(() => ipc.language.set('de')).not.toThrow();
  });
});

describe('calls', () => {
  it.each([
    ['getTrainerClients', () => ipc.clients.getTrainerClients(), []],
    ['foodSearch', () => ipc.food.search('Quark'), ['Quark', undefined, undefined, undefined]],
    [
      'updateCompanyNotificationDefaults',
      () => ipc.staffNotifications.updateCompanyDefaults({ client_alert: false }),
      [{ defaults: { client_alert: false } }],
    ],
    [
      'setCompanyCycleTracking',
      () => ipc.companySettings.setCycleTracking('company', null),
      [{ companyId: 'company', enabled: null }],
    ],
  ])(
    '%s gets exactly its arguments, and its response comes back unchanged',
    async (name, call, args) => {
      const answer = { success: true };
      const member = vi.fn(async () => answer);
      stubBridge({ [name]: member });
      // `toBe` demands the very same object, so a copied or rewrapped response fails the test.
      expect(await call()).toBe(answer);
      expect(member.mock.calls).toEqual([args]);
    },
  );

  it('never uploads past the server', async () => {
    stubBridge({ upload: vi.fn(), uploadFile: vi.fn() });
    expect(await ipc.files.upload('/tmp/a.png', 'company')).toEqual(notAvailable);
  });

  it('fails at the call itself outside the desktop application', () => {
    // `toThrow` on a plain function proves that the error comes synchronously, not as a rejected
    // promise.
    expect(() => ipc.auth.getSession()).toThrow(IpcError);
    expect(() => ipc.entity('clientNotes')).toThrow(IpcError);
  });
});

/*
 * Opens emailed sign-in links the way the operating system does and checks who is signed in
 * afterwards, which windows remain and what was asked or reported. The tests form one story on a
 * shared `app`: the trainer signs in first, the owner takes over, then the manager, and each test
 * starts from the account the last one left. Most expectations are polled, because opening a link
 * returns before the sign-in that follows it is complete.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';

const VERIFY = 'POST /api/v2/auth/magic-link/verify';
const REVOKE = 'POST /api/v2/auth/logout';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
});
afterAll(() => app.release());
// Only the questions already shown are cleared, so that each test counts its own. The signed-in
// account stays.
beforeEach(() => {
  app.desktop.dialogs.messages.length = 0;
});

const signedInUser = async () => {
  const answer = await app.ask('auth:getSession');
  // The round trip through JSON gives a plain value whose fields can be read without a cast.
  return JSON.parse(JSON.stringify(answer)).data.userId;
};

/** The operating system opens an emailed link that just arrived, and was clicked twice. */
async function openLink(role: string, code?: string): Promise<void> {
  // A code passed in is used as it stands and no mail is sent, which is how a wrong code gets into
  // a link. Otherwise a fresh one is requested and read from the mail.
  const { server, desktop } = app;
  const { email } = server.account(role);
  if (!code) server.codes.send(email);
  const query = new URLSearchParams({ email, code: code ?? server.codes.sentTo(email) ?? '' });
  // Earlier tests have verified links too, so the wait below is for one request more than there
  // were.
  const before = server.journal.of(VERIFY).length;
  for (let click = 0; click < 2; click += 1)
    desktop.app.openAddress(`quorvandel://auth/callback?${query}`);
  // Only the check of the code has ended here. Windows and session change later, and callers have
  // to wait for them.
  await server.journal.ended(VERIFY, before + 1);
}

/** An editor that holds a draft until it is asked to save. */
function holdDraft(title: string): void {
  // The task does not exist until the editor is asked to save. Finding it on the server therefore
  // proves that the request was made and that the result was sent. The former handler returns
  // first, so the draft is saved once.
  const { windows, requests } = app.desktop;
  const { onEvent } = windows;
  windows.onEvent = async (window, { event, payload }) => {
    if (event !== 'editor-save:request') return;
    windows.onEvent = onEvent;
    await app.ask('tasks:create', { title });
    await requests.invokeFrom(window, 'editor-save:complete', payload, true);
  };
}

const tasksOnServer = (title: string) =>
  app.server.database.find('tasks', (task) => task.title === title);

describe('an emailed link', () => {
  it('signs in from the sign-in window', async () => {
    await openLink('trainer');
    await app.shown('window');
    expect(app.server.journal.of(VERIFY)).toHaveLength(1);
    expect(await signedInUser()).toBe(app.server.account('trainer').userId);
    await vi.waitFor(() => expect(app.windowsOf('sign-in')).toEqual([]));
  });

  it('asks before another account takes over, and changes nothing when declined', async () => {
    await app.ask('sync:startInitialSync');
    await openLink('owner');
    const [question] = await vi.waitFor(() => {
      // One question, although the link was clicked twice.
      expect(app.desktop.dialogs.messages).toHaveLength(1);
      return app.desktop.dialogs.messages;
    });
    const { owner, trainer } = {
      owner: app.server.account('owner'),
      trainer: app.server.account('trainer'),
    };
    // Both the default and the cancel button are number 0, 'Abbrechen', so neither Enter nor
    // Escape can switch the account.
    expect(question).toMatchObject({
      message: `Du bist als ${trainer.email} angemeldet. Mit diesem Link zu ${owner.email} wechseln?`,
      buttons: ['Abbrechen', 'Konto wechseln'],
      defaultIndex: 0,
      cancelIndex: 0,
    });
    expect(question?.detail).toContain(
      'Noch nicht synchronisierte Änderungen gehen dabei verloren.',
    );
    expect(await signedInUser()).toBe(trainer.userId);
    const main = await app.shown('window');
    expect(main.page.received('auth:magic-link-error')).toEqual([]);
    expect(main.page.received('auth:logout')).toEqual([]);
  });

  it("keeps whoever is signed in, unasked, when it is a client's", async () => {
    const main = await app.shown('window');
    await openLink('client');
    // The refusal goes to the window already open, and no question is asked, since this account
    // could not take over anyway.
    await vi.waitFor(() =>
      expect(main.page.received('auth:magic-link-error')).toMatchObject([
        { code: 'DESKTOP_STAFF_ONLY' },
      ]),
    );
    expect(app.desktop.dialogs.messages).toEqual([]);
    expect(await signedInUser()).toBe(app.server.account('trainer').userId);
  });

  it('hands the desktop over when the user agrees, once what is open is saved and sent', async () => {
    const former = await app.shown('window');
    holdDraft('Halb getippt');
    // Queues the answer to the coming question: 1 is the position of 'Konto wechseln', 0 would
    // decline.
    app.desktop.dialogs.answers.push(1);
    await openLink('owner');
    await vi.waitFor(() => expect(former.destroyed).toBe(true), 5_000);
    // Checked without waiting: by the time the old window is gone, its draft must already be on
    // the server.
    expect(tasksOnServer('Halb getippt')).toHaveLength(1);
    await vi.waitFor(async () =>
      expect(await signedInUser()).toBe(app.server.account('owner').userId),
    );
    await app.shown('window');
    await vi.waitFor(() => expect(app.desktop.windows.all()).toHaveLength(1));
  });

  it('asks nothing of the account that is signed in already', async () => {
    const main = await app.shown('window');
    await openLink('owner');
    // The third such line of the run: the trainer's sign-in, the switch to the owner, and this
    // link. It shows that the sign-in went through although nothing visible changes.
    await vi.waitFor(() =>
      expect(app.log.lines().filter((line) => line.includes('SDK re-initialized'))).toHaveLength(3),
    );
    expect(app.desktop.dialogs.messages).toEqual([]);
    // The same window object, so it was neither closed nor opened anew.
    expect(app.windowsOf('window')).toEqual([main]);
  });

  it('tells the open windows why it was refused, and never logs the link', async () => {
    const main = await app.shown('window');
    await openLink('owner', '123');
    await vi.waitFor(() =>
      expect(main.page.received('auth:magic-link-error')).toMatchObject([
        { code: 'AUTH_OTP_INVALID', status: 401 },
      ]),
    );
    // The address carries its code as `code=`, so that text in any line would mean the link was
    // logged.
    expect(app.log.lines().join('\n')).not.toContain('code=');
  });

  it('is not mistaken for a lost session while the switch revokes the old one', async () => {
    const former = await app.shown('window');
    const { sdkAuthService } = await import('../services/sdk/auth/sdk-auth-service');
    let finishRevoke = () => {};
    // Keeps the switch waiting at the point where the old session is being revoked, so that the
    // failure below falls right into it.
    const after = new Promise<void>((resolve) => {
      finishRevoke = resolve;
    });
    const revoked = app.server.journal.of(REVOKE).length;
    app.server.faults.next(REVOKE, { after });
    app.desktop.dialogs.answers.push(1);
    await openLink('manager');
    await app.server.journal.arrived(REVOKE, revoked + 1);
    // Reports a lost session by hand while the revocation is still open. The old window must hear
    // nothing of it, and the manager must still get in.
    sdkAuthService.handleAuthFailure('AUTH_SESSION_REVOKED');
    finishRevoke();
    await vi.waitFor(() => expect(former.destroyed).toBe(true), 5_000);
    await app.shown('window');
    expect(former.page.received('auth:session-expired')).toEqual([]);
    expect(await signedInUser()).toBe(app.server.account('manager').userId);
  });

  it('signs in after a sign-out that was under way when it came', async () => {
    await app.shown('window');
    let finishRevoke = () => {};
    const after = new Promise<void>((resolve) => {
      finishRevoke = resolve;
    });
    const revoked = app.server.journal.of(REVOKE).length;
    app.server.faults.next(REVOKE, { after });
    // Not awaited, so the link and the sign-out run at the same time. The revocation is held until
    // the code is verified, which puts the link's arrival in the middle of the sign-out.
    const verified = openLink('manager');
    const signedOut = app.signOut();
    await app.server.journal.arrived(REVOKE, revoked + 1);
    await verified;
    finishRevoke();
    expect(await signedOut).toEqual({ success: true });
    await app.shown('window');
    await vi.waitFor(() => expect(app.desktop.windows.all()).toHaveLength(1));
    expect(await app.ask('mutations:getQueueCount')).toMatchObject({ success: true });
  });

  it('closes the windows of an account that has lost its staff role', async () => {
    // A sign-in window left from the previous test would otherwise be taken for the one that this
    // test expects.
    await vi.waitFor(() => expect(app.windowsOf('sign-in')).toEqual([]));
    app.server.people.change(app.server.account('manager').userId, { roles: ['client'] });
    await openLink('manager');
    const signIn = await app.shown('sign-in');
    await vi.waitFor(() => expect(app.windowsOf('window')).toEqual([]));
    app.desktop.requests.tellFrom(signIn, 'auth:loginReady');
    // Takes the last message, since the window may have received others before.
    await vi.waitFor(() =>
      expect(signIn.page.received('auth:magic-link-error').at(-1)).toMatchObject({
        code: 'DESKTOP_STAFF_ONLY',
      }),
    );
    expect(await signedInUser()).toBeNull();
  });

  it('saves what is open when the account that is signed in comes with another role', async () => {
    const former = await app.signIn('trainer');
    holdDraft('Vor der neuen Rolle');
    // The roles are part of the rights that the local mirror was filled under. With 'manager' in
    // place of 'trainer' they no longer match, so the account is cleared out as if another had
    // come, and open drafts must be saved first.
    app.server.people.change(app.server.account('trainer').userId, { roles: ['manager'] });
    await openLink('trainer');
    await vi.waitFor(() => expect(former.destroyed).toBe(true), 5_000);
    // Unlike at a switch of account, the draft may reach the server after the old window is gone,
    // so it is given up to ten seconds.
    await vi.waitFor(() => expect(tasksOnServer('Vor der neuen Rolle')).toHaveLength(1), 10_000);
  });
});

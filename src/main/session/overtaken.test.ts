/*
 * Runs the whole main process and lets the end of a session collide with work still under way,
 * such as a sync request, an opening window or a silent credential store. A held promise stops one
 * step, the session ends meanwhile, and the late step must then leave no rows, window or session
 * behind. The tests share `app` and run in order: the start without a server relies on the session
 * and mirror that the test before it left.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { StandInWindow } from '../platform/testing/stand-in-windows';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
});
afterAll(() => app.release());

/** Blocks until it is released. */
function gate() {
  // The promise runs its executor at once, so `open` is already the real `resolve` when it is
  // returned.
  let open = () => {};
  const until = new Promise<void>((resolve) => {
    open = resolve;
  });
  return { until, open };
}

/** The user sees one window, and it is the sign-in page. */
const onlySignIn = () =>
  vi.waitFor(() => {
    expect(app.windowsOf('sign-in')).toHaveLength(1);
    expect(app.desktop.windows.all()).toHaveLength(1);
  }, 5_000);

describe('steps that a sign-out overtakes', () => {
  it('the first synchronisation brings no rows any more', async () => {
    const { server, ask } = app;
    const { email, password } = server.account('trainer');
    const { until, open } = gate();
    // Holds back the answer to the next such request, which stops the synchronisation in the
    // middle.
    server.faults.next('GET /api/v1/sync/profiles', { after: until });
    await ask('login', email, password);
    const synced = ask('sync:startInitialSync');
    // Signing out before the request has reached the server would leave nothing to overtake.
    await server.journal.arrived('GET /api/v1/sync/profiles');
    expect(await app.signOut()).toEqual({ success: true });
    open();
    await synced;
    // The held answer could set off further requests, so the rows are checked only when the server
    // is quiet.
    await server.journal.idle();
    await onlySignIn();
    expect(await ask('profiles:getPage', {})).not.toHaveProperty('data.items.0');
    expect(await ask('sync:getStatus')).toMatchObject({ data: { initialSyncComplete: false } });
  });

  it('the main window that was just opening closes again', async () => {
    const { server, desktop, ask } = app;
    const { email, password, userId } = server.account('trainer');
    const { until, open } = gate();
    let opening: StandInWindow | undefined;
    desktop.windows.onCreate = (window) => {
      opening = window;
      // Bound before the property is replaced, so the wrapper can still call the original on its
      // window.
      const load = window.load.bind(window);
      window.load = async (page) => {
        await until;
        await load(page);
      };
    };
    const signedIn = ask('login', email, password);
    await vi.waitFor(() => expect(opening).toBeDefined());
    // Later windows, such as the sign-in page, must load without waiting for the gate.
    desktop.windows.onCreate = () => {};
    server.sessions.endAllOf(userId);
    // This request lets the app find out that its session is over while the login still waits for
    // the window.
    await ask('profiles:sync');
    await vi.waitFor(async () =>
      expect(await ask('auth:getSession')).toMatchObject({ data: { userId: null } }),
    );
    open();
    expect(await signedIn).toMatchObject({ success: false });
    await onlySignIn();
  });
});

describe('a start', () => {
  it('resumes the session of the last run', async () => {
    const { userId } = app.server.account('trainer');
    await app.signIn('trainer');
    // The new run starts from what the old one stored, and replaces it in `app` for the tests that
    // follow.
    app = await runMain(app);
    await app.shown('window');
    expect(await app.ask('auth:getSession')).toMatchObject({ data: { userId } });
    expect(app.desktop.windows.all()).toHaveLength(1);
  });

  it('shows the mirror of the last run at once, also without a server', async () => {
    await app.server.goOffline();
    app = await runMain(app);
    await app.shown('window');
    expect(await app.ask('sync:startInitialSync')).toEqual({ success: true });
    expect(await app.ask('profiles:getPage', {})).toHaveProperty('data.items.0');
    await app.server.goOnline();
  });

  it('resumes no session that ended while the credential store was silent', async () => {
    await app.signIn('trainer');
    const { credentialStore } = app.desktop;
    let refuse = () => {};
    // While this is pending the store gives no answer; rejecting it later plays a cancelled
    // prompt.
    credentialStore.delay = new Promise((_, reject) => {
      refuse = () => reject(new Error('The prompt was cancelled'));
    });
    // Only the timeouts are faked, so real input and output goes on between the steps.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const leaving = app.signOut();
    // Sixty steps of one second also reach timers that the sign-out sets as it goes on, without a
    // real minute passing.
    for (let second = 0; second < 60; second += 1) await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
    await leaving;
    expect(await app.ask('profiles:getPage', {})).not.toHaveProperty('data.items.0');
    // The store refuses only after the sign-out has returned, so the next start cannot rely on the
    // store having forgotten the session.
    refuse();
    credentialStore.delay = null;
    app = await runMain(app);
    await onlySignIn();
  });

  it('opens one sign-in window, which says why, when the server has ended that session meanwhile', async () => {
    // Set before the sign-in, so that it applies to the session created there.
    app.server.sessions.accessSeconds = 30;
    await app.signOut();
    await app.signIn('trainer');
    app.server.sessions.endAllOf(app.server.account('trainer').userId);
    app = await runMain(app);
    await onlySignIn();
    // The page reports that it is ready, and exactly one message with the reason is expected in
    // return.
    app.desktop.requests.tell('auth:loginReady');
    const [signIn] = app.windowsOf('sign-in');
    const code = 'AUTH_SESSION_REVOKED';
    expect(signIn?.page.received('auth:magic-link-error')).toEqual([{ error: code, code }]);
    expect(await app.ask('profiles:getPage', {})).not.toHaveProperty('data.items.0');
  });
});

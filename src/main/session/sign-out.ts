import type { PreparedSignOut } from '@shared/bridge/members/session';
import { logger } from '../logger';
import { broadcast } from '../services/broadcast';
import { sdkStorage } from '../services/persistence/sdk-storage';
import { errorSignalFrom } from '../services/sdk/auth/auth-failure';
import { jsonBody } from '../services/sdk/auth/auth-requests';
import { sdkAuthService } from '../services/sdk/auth/sdk-auth-service';
import { captureIdentity } from '../services/sdk/identity-guard';
import { callServer } from '../services/sdk/server-call';
import { API_BASE_URL } from '../services/server-address';
import { withRefusedWrites } from '../services/sync/refused-writes';
import { loginErrorDelivery } from '../windows/login-error-delivery';
import { showLoginWindow } from '../windows/login-window';
import { mainWindowRef } from '../windows/main-window';
import { shellWindows } from '../windows/shell-windows';
import { forgetTabWindows } from '../windows/tab-windows';
import {
  EditorSaveRefused,
  type LeaseChecks,
  saveWhatEditorsCan,
  withSavedEditorWindows,
} from './editor-save-lease';
import { countPendingWork, flushPendingWork } from './pending-work';
import { isTearingDown, performFullTeardown, removePreviousAccount } from './teardown';

/**
 * The sign-in window opens first: with the last window gone the application would quit. The others
 * learn of it only when they close, or they would show a second sign-in form until then.
 */
async function swapToLoginWindow(): Promise<void> {
  const open = new Set(shellWindows());
  // One that is only just opening shows no page yet.
  const main = mainWindowRef();
  if (main) open.add(main);
  forgetTabWindows();
  await showLoginWindow().finally(() => broadcast('onAuthLogout'));
  await Promise.all(
    [...open].map(async (window) => {
      // The account is gone: a page that still refuses to unload has nothing left to protect.
      if (!window.destroyed && (await window.close()) === 'refused') window.destroy();
    }),
  );
}

/** Its user has had it deleted: nothing of it is kept, and its session ends without a reason. */
let deletedAccount: string | null = null;

/** How much unsent work the user was told of; null until a sign-out is prepared. */
let toldUnsent: number | null = null;

async function releaseAccount({ keepOutbox = false } = {}): Promise<void> {
  await performFullTeardown({ keepOutbox, deletedAccount });
  deletedAccount = null;
  toldUnsent = null;
}

export async function performSavedUserLogout(): Promise<void> {
  logger.info('[Logout] Handling logout');
  await releaseAccount();
  logger.info('[Logout] Teardown complete');
  await swapToLoginWindow();
  logger.info('[Logout] Sent auth:logout event to renderer');
  logger.info('[Logout] Complete');
}

/** Set while a user ends the session: the server is then expected to reject it. */
let isUserLeaving = false;

async function asUserLeaves<T>(leave: () => Promise<T>): Promise<T> {
  isUserLeaving = true;
  try {
    return await leave();
  } finally {
    isUserLeaving = false;
  }
}

/** The account's window signs out a little later, unless the server rejects the session first. */
export const requestAccountDeletion = <T>(send: () => Promise<T>): Promise<T> =>
  asUserLeaves(async () => {
    const account = sdkAuthService.getUserId();
    const response = await send();
    deletedAccount = account;
    return response;
  });

/** Sends what was written since; refuses where more would be lost than the user knows. */
async function sendLatestWork({ assertCurrent }: LeaseChecks): Promise<void> {
  // Of a deleted account, nothing can be sent any more.
  if (toldUnsent === null || deletedAccount !== null) return;
  if (countPendingWork().total <= toldUnsent) return;
  const { total } = await flushPendingWork();
  assertCurrent();
  if (total > toldUnsent) throw new EditorSaveRefused('More is unsent than the user was told');
}

export const performUserLogout = (): Promise<void> =>
  withSavedEditorWindows(async (checks) => {
    await sendLatestWork(checks);
    await asUserLeaves(performSavedUserLogout);
  });

/** When no shell window is open, the next account's own sign-in arranges the windows. */
async function makeRoomForNextAccount(): Promise<void> {
  if (mainWindowRef() || shellWindows().length > 0) await swapToLoginWindow();
  else broadcast('onAuthLogout');
}

export async function teardownForAccountSwitch(): Promise<void> {
  // A signed-in user has agreed to lose what can't be sent, and nothing else.
  await keepWhatIsTyped();
  const isSignedIn = sdkAuthService.getUserId() !== null;
  if (isSignedIn) await flushPendingWork();
  await releaseAccount({ keepOutbox: !isSignedIn });
  await makeRoomForNextAccount();
}

/** Somebody has signed in over an account, or with other rights, without a teardown in between. */
export async function evictPreviousAccount(): Promise<void> {
  logger.warn('[Login] The local data was fetched for another account or role; removing it');
  // Its own windows may still be open. Those of another account must not save under this session.
  if (sdkStorage.getMirrorOwner() === sdkAuthService.getUserId()) await keepWhatIsTyped();
  await removePreviousAccount();
  await makeRoomForNextAccount();
}

let isHandlingAuthFailure = false;

/** A teardown revokes the tokens itself; acting on that would keep work that the user dropped. */
const isLeaving = (): boolean => isUserLeaving || isTearingDown();

/** Has the editors save. What can't be saved any more is offered to its author later. */
export async function keepWhatIsTyped(): Promise<void> {
  const identity = captureIdentity();
  const texts = await saveWhatEditorsCan();
  try {
    if (identity.userId && identity.isSame())
      sdkStorage.pageItems.keepWords(identity.userId, texts);
  } catch (error) {
    logger.warn('[Auth] Could not keep unsaved texts:', error);
  }
}

/** The server ended the session: unsent work stays for the account's next sign-in. */
export async function handleAuthenticationFailure(reason?: string): Promise<void> {
  if (isHandlingAuthFailure || isLeaving()) {
    logger.info('[Auth] Auth failure already being handled, skipping');
    return;
  }
  isHandlingAuthFailure = true;
  logger.info('[Auth] Authentication failure detected, showing login window');
  const identity = captureIdentity();
  const keepOutbox = !identity.userId || identity.userId !== deletedAccount;
  try {
    if (keepOutbox) await keepWhatIsTyped();
    if (!identity.isSame() || isLeaving()) return;
    broadcast('onSessionExpired');
    await releaseAccount({ keepOutbox });
    await swapToLoginWindow();
    if (reason && keepOutbox) loginErrorDelivery.report({ error: reason, code: reason });
  } catch (error) {
    logger.error('[Auth] Error during auth failure handling:', error);
  } finally {
    isHandlingAuthFailure = false;
  }
}

/** Saves the editors and pushes what it can. Returns what a sign-out would still lose. */
export async function prepareLogout(): Promise<PreparedSignOut> {
  const [left, refused] = await withRefusedWrites(() =>
    withSavedEditorWindows(async ({ assertCurrent }) => {
      const counts = await flushPendingWork();
      assertCurrent();
      return counts;
    }),
  );
  toldUnsent = left.total;
  logger.info(`[Logout] Push attempt before logout done, ${left.total} unsent item(s) left`);
  return refused.length > 0 ? { ...left, refused } : left;
}

export const deleteAccount = (): Promise<void> =>
  withSavedEditorWindows((checks) => asUserLeaves(() => deleteSavedAccount(checks)));

async function deleteSavedAccount({ assertCurrent, assertIdentity }: LeaseChecks): Promise<void> {
  // Renewed where it has expired; a rejected token would look like a rejected deletion.
  const token = await sdkAuthService.getAccessToken();
  assertCurrent();
  logger.info('[DeleteAccount] Deleting account');
  const response = await callServer(`${API_BASE_URL}/api/v2/me`, {
    method: 'DELETE',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
  });
  if (!response.ok) {
    const { errorCode } = errorSignalFrom(response, await jsonBody(response));
    logger.warn('[DeleteAccount] Server returned', response.status, errorCode);
    throw new Error(`Server error: ${response.status}`);
  }
  logger.info('[DeleteAccount] Account deleted on server, triggering logout');
  assertIdentity();
  deletedAccount = sdkAuthService.getUserId();
  await performSavedUserLogout();
}

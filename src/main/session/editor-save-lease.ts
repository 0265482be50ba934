import { randomUUID } from 'node:crypto';
import type { LostWords } from '@shared/bridge/members/page-storage';
import type { DesktopWindow } from '../platform/desktop';
import { sendEvent } from '../services/broadcast';
import { captureIdentity } from '../services/sdk/identity-guard';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { bringForward } from '../windows/bring-forward';
import { openingMainWindow } from '../windows/main-window';
import { shellWindows } from '../windows/shell-windows';

const SAVE_TIMEOUT_MS = 10_000;

/** Why a sign-out or deletion did not begin: an editor still holds unsaved work. */
export class EditorSaveRefused extends Error {
  readonly code = 'EDITOR_SAVE_REFUSED';
}

interface Reply {
  readonly saved: boolean;
  /** The texts that its editors could not save. */
  readonly unsaved?: LostWords | undefined;
}

interface Lease {
  readonly id: string;
  readonly answers: Map<number, (reply: Reply) => void>;
}

export interface LeaseChecks {
  /** The same account and exactly the same editor windows. */
  assertCurrent(): void;
  assertIdentity(): void;
}

let lease: Lease | null = null;

/** Takes a window's reply to the running lease. Returns false when none was expected from it. */
export async function completeEditorSave(
  window: DesktopWindow,
  leaseId: string,
  reply: Reply,
): Promise<boolean> {
  const settle = leaseId === lease?.id ? lease.answers.get(window.page.id) : undefined;
  if (!settle) return false;
  settle(reply);
  if (!reply.saved) await bringForward(window);
  return true;
}

/** Runs `action` once every editor has saved; refuses when one has not, or anything changed. */
export const withSavedEditorWindows = <T>(
  action: (checks: LeaseChecks) => Promise<T>,
): Promise<T> =>
  withLease((replies, checks) => {
    if (!replies.every(({ saved }) => saved))
      throw new EditorSaveRefused('A window could not save its editors');
    checks.assertCurrent();
    return action(checks);
  });

/** Before a session that ends in any case. Resolves to the texts that no editor could save. */
export async function saveWhatEditorsCan(): Promise<LostWords> {
  // A running lease has them save already.
  if (lease || !mainSdkService.getUserId()) return {};
  // A window that is only just opening holds no draft, and would not respond.
  const opening = openingMainWindow();
  const windows = shellWindows().filter((window) => window !== opening);
  return withLease(
    async (replies) => Object.assign({}, ...replies.map(({ unsaved }) => unsaved)),
    windows,
  );
}

async function withLease<T>(
  action: (replies: readonly Reply[], checks: LeaseChecks) => Promise<T>,
  windows = shellWindows(),
): Promise<T> {
  const identity = captureIdentity();
  if (lease || !identity.userId) throw new EditorSaveRefused('Editors cannot be saved right now');
  const sdk = mainSdkService.getSDK();
  const running: Lease = { id: randomUUID(), answers: new Map() };
  lease = running;

  const assertIdentity = () => {
    if (!identity.isSame() || mainSdkService.getSDK() !== sdk)
      throw new EditorSaveRefused('The account changed while the editors were saving');
  };
  const assertCurrent = () => {
    assertIdentity();
    const now = shellWindows();
    if (now.length !== windows.length || !windows.every((window) => now.includes(window)))
      throw new EditorSaveRefused('A window was opened or closed while the editors were saving');
  };

  try {
    const replies = await Promise.all(windows.map((window) => askToSave(running, window)));
    return await action(replies, { assertCurrent, assertIdentity });
  } finally {
    lease = null;
    for (const window of windows)
      if (!window.destroyed) sendEvent(window.page, 'onEditorSaveRelease', running.id);
  }
}

function askToSave({ id, answers }: Lease, window: DesktopWindow): Promise<Reply> {
  return new Promise((resolve) => {
    const settle = (reply: Reply) => {
      answers.delete(window.page.id);
      clearTimeout(timer);
      stopWatching();
      resolve(reply);
    };
    const patience = window.page.crashed ? 0 : SAVE_TIMEOUT_MS;
    const timer = setTimeout(() => {
      void bringForward(window);
      settle({ saved: false });
    }, patience).unref();
    const stopWatching = window.on('closed', () => settle({ saved: false }));
    answers.set(window.page.id, settle);
    sendEvent(window.page, 'onEditorSaveRequest', id);
  });
}

import { randomUUID } from 'node:crypto';
import type { DesktopWindow } from '../platform/desktop';
import { serveMembers } from '../services/ipc/serve-members';
import { captureIdentity } from '../services/sdk/identity-guard';
import { mainSdkService } from '../services/sdk/main-sdk-service';
import { bringForward } from '../windows/bring-forward';

const SAVE_TIMEOUT_MS = 10_000;

/** Why a sign-out or deletion did not begin: an editor still holds unsaved work. */
export class EditorSaveRefused extends Error {
  readonly code = 'EDITOR_SAVE_REFUSED';
}

interface Lease {
  readonly id: string;
  readonly answers: Map<number, (saved: boolean) => void>;
}

export interface LeaseChecks {
  /** The same account and exactly the same editor windows. */
  assertCurrent(): void;
  assertIdentity(): void;
}

let editorWindows: () => readonly DesktopWindow[] = () => [];
let lease: Lease | null = null;

export function registerEditorSaveLease(getWindows: () => readonly DesktopWindow[]): void {
  editorWindows = getWindows;
  serveMembers({
    completeEditorSave: async ({ window, mainFrame }, id, saved) => {
      const known = window && !window.destroyed && editorWindows().includes(window);
      const answer = known && mainFrame && id === lease?.id && lease?.answers.get(window.page.id);
      if (!answer || typeof saved !== 'boolean') return { success: false };
      answer(saved);
      if (!saved) await bringForward(window);
      return { success: true };
    },
  });
}

/** Runs `action` once every editor has saved; refuses when one has not, or anything moved. */
export async function withSavedEditorWindows<T>(
  action: (checks: LeaseChecks) => Promise<T>,
): Promise<T> {
  const identity = captureIdentity();
  if (lease || !identity.userId) throw new EditorSaveRefused('Editors cannot be saved right now');
  const sdk = mainSdkService.getSDK();
  const windows = [...editorWindows()];
  const running: Lease = { id: randomUUID(), answers: new Map() };
  lease = running;

  const assertIdentity = () => {
    if (!identity.isSame() || mainSdkService.getSDK() !== sdk)
      throw new EditorSaveRefused('The account changed while the editors were saving');
  };
  const assertCurrent = () => {
    assertIdentity();
    const now = editorWindows();
    if (now.length !== windows.length || !windows.every((window) => now.includes(window)))
      throw new EditorSaveRefused('A window was opened or closed while the editors were saving');
  };

  try {
    const saved = await Promise.all(windows.map((window) => askToSave(running, window)));
    if (saved.includes(false)) throw new EditorSaveRefused('A window could not save its editors');
    assertCurrent();
    return await action({ assertCurrent, assertIdentity });
  } finally {
    lease = null;
    for (const window of windows)
      if (!window.destroyed) window.page.send('editor-save:release', running.id);
  }
}

function askToSave({ id, answers }: Lease, window: DesktopWindow): Promise<boolean> {
  return new Promise((resolve) => {
    const settle = (saved: boolean) => {
      answers.delete(window.page.id);
      clearTimeout(timer);
      stopWatching();
      resolve(saved);
    };
    const timer = setTimeout(() => {
      void bringForward(window);
      settle(false);
    }, SAVE_TIMEOUT_MS).unref();
    const stopWatching = window.on('closed', () => settle(false));
    answers.set(window.page.id, settle);
    window.page.send('editor-save:request', id);
  });
}

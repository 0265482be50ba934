import { randomUUID } from 'node:crypto';
import type { DesktopWindow } from '../platform/desktop';
import { serveMembers } from '../services/ipc/serve-members';
import { mainSdkService } from '../services/sdk/main-sdk-service';

const SAVE_TIMEOUT_MS = 10_000;

/** Why a sign-out or deletion did not begin: an editor still holds unsaved work. */
export class EditorSaveRefused extends Error {
  readonly code = 'EDITOR_SAVE_REFUSED';
}

interface Lease {
  readonly id: string;
  readonly answers: Map<number, (saved: boolean) => void>;
}

interface LeaseChecks {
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
      lease?.answers.delete(window.page.id);
      if (!saved) await bringForward(window);
      answer(saved);
      return { success: true };
    },
  });
}

async function bringForward(window: DesktopWindow): Promise<void> {
  if (window.destroyed) return;
  if (window.minimized) await window.restore();
  await window.show();
  await window.focus();
}

/** Runs `action` once every editor has saved; refuses when one has not, or anything moved. */
export async function withSavedEditorWindows<T>(
  action: (checks: LeaseChecks) => Promise<T>,
): Promise<T> {
  const userId = mainSdkService.getUserId();
  if (lease || !userId) throw new EditorSaveRefused('Editors cannot be saved right now');
  const sdk = mainSdkService.getSDK();
  const companyId = mainSdkService.getEffectiveTenantId();
  const windows = [...editorWindows()];
  const running: Lease = { id: randomUUID(), answers: new Map() };
  lease = running;

  const assertIdentity = () => {
    const same =
      mainSdkService.getUserId() === userId &&
      mainSdkService.getEffectiveTenantId() === companyId &&
      mainSdkService.getSDK() === sdk;
    if (!same) throw new EditorSaveRefused('The account changed while the editors were saving');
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
    const timer = setTimeout(() => {
      answers.delete(window.page.id);
      void bringForward(window);
      resolve(false);
    }, SAVE_TIMEOUT_MS);
    timer.unref();
    answers.set(window.page.id, (saved) => {
      clearTimeout(timer);
      resolve(saved);
    });
    window.page.send('editor-save:request', id);
  });
}

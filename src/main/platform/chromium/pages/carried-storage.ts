import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { logger } from '@main/logger';
import { asRecord, isText, parseJson } from '@shared/core/guards';
import { APP_ORIGIN } from '../../page-address';
import type { DevToolsSession } from '../browser/devtools-connection';

/** Runs beside a page before its first script; sent there as text. */
function fillStorage(origin: string, items: readonly (readonly [string, string])[]): void {
  if (location.origin !== origin || localStorage.length > 0) return;
  for (const [key, value] of items) localStorage.setItem(key, value);
}

/**
 * Carries local storage over the erasure of the browser's folder: whoever signs in after a
 * sign-out keeps their tabs and settings at the next start.
 */
export class CarriedStorage {
  /** What pages have stored since the last clearing; null while there was none. */
  #items: Map<string, string> | null = null;
  readonly #pages = new Set<DevToolsSession>();

  constructor(private readonly file: () => string) {}

  /** Call before a page's first script; the result ends it when the page is gone. */
  attach(session: DevToolsSession): () => void {
    session.on('DOMStorage.domStorageItemAdded', ({ storageId, key, newValue }) => {
      if (storageId.isLocalStorage) this.#items?.set(key, newValue);
    });
    session.on('DOMStorage.domStorageItemUpdated', ({ storageId, key, newValue }) => {
      if (storageId.isLocalStorage) this.#items?.set(key, newValue);
    });
    session.on('DOMStorage.domStorageItemRemoved', ({ storageId, key }) => {
      if (storageId.isLocalStorage) this.#items?.delete(key);
    });
    if (this.#items) session.attempt('DOMStorage.enable');
    this.#restore(session);
    this.#pages.add(session);
    return () => void this.#pages.delete(session);
  }

  /** The storage is empty now: from here on its changes are followed. */
  startOver(): void {
    this.#items = new Map();
    rmSync(this.file(), { force: true });
    for (const session of this.#pages) session.attempt('DOMStorage.enable');
  }

  save(): void {
    if (!this.#items?.size) return;
    try {
      writeFileSync(this.file(), JSON.stringify(Object.fromEntries(this.#items)), { mode: 0o600 });
    } catch (error) {
      logger.warn("[Desktop] The pages' settings could not be kept:", error);
    }
  }

  #restore(session: DevToolsSession): void {
    const file = this.file();
    if (!existsSync(file)) return;
    const stored = Object.entries(asRecord(parseJson(readFileSync(file, 'utf8'))));
    const items = stored.filter(([, value]) => isText(value));
    const installed = session.send('Page.addScriptToEvaluateOnNewDocument', {
      source: `(${fillStorage})(${JSON.stringify(APP_ORIGIN)}, ${JSON.stringify(items)})`,
      worldName: 'storage',
    });
    // Only once: after a later sign-out a reload must not bring the items back.
    const release = session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.securityOrigin !== APP_ORIGIN || frame.unreachableUrl) return;
      const stop = session.on('Page.domContentEventFired', () => {
        stop();
        rmSync(file, { force: true });
        installed.then(
          (script) => session.attempt('Page.removeScriptToEvaluateOnNewDocument', script),
          () => undefined,
        );
      });
      release();
    });
  }
}

/*
 * Puts the application's questions to the user and returns the answers. To save, it tries the
 * system's dialog program first; without one, a page offers a download under the proposed name,
 * and the place the browser reports becomes the answer. followDownload joins the two sides of
 * that: the page knows the download's address, progress events know only its guid, and the event
 * at the beginning links both. Choosing files to open, like the download, runs in a page and
 * therefore needs an open window.
 */
import { rm } from 'node:fs/promises';
import { basename, isAbsolute, join } from 'node:path';
import type { DesktopWindow, Dialogs, FileFilter, MessageBox } from '../../desktop';
import type { DevToolsSession } from '../browser/devtools-connection';
import { chooseFiles, offerFile } from '../page-scripts/file-choice';
import type { ChromiumPage } from '../pages/chromium-page';
import { showAlert } from '../system/alert';
import { askForFile } from '../system/ask-for-file';
import { askWhereToSave } from '../system/save-dialog';
import type { ChromiumWindows } from './chromium-windows';
import { askInWindow } from './question-window';

/**
 * Questions in a window of our own; files in the system's dialogs, which the browser or a
 * program of the system opens.
 */
export class BrowserDialogs implements Dialogs {
  constructor(
    private readonly windows: ChromiumWindows,
    private readonly downloads: string,
  ) {}

  message(box: MessageBox): Promise<number> {
    return askInWindow(this.windows, box);
  }

  async open({
    parent,
    multiple = false,
    filters = [],
  }: Parameters<Dialogs['open']>[0]): Promise<readonly string[] | null> {
    const paths = await this.#pageFor(parent).files(chooseFiles, acceptedTypes(filters), multiple);
    // Callers get null when nothing was chosen, not an empty list.
    return paths.length > 0 ? paths : null;
  }

  save({
    parent,
    title = '',
    proposed = '',
    filters = [],
  }: Parameters<Dialogs['save']>[0]): Promise<string | null> {
    const name = basename(proposed) || 'download';
    // A relative proposal keeps only its name: 'x/a.png' becomes a.png in the downloads folder.
    const path = isAbsolute(proposed) ? proposed : join(this.downloads, name);
    return askForFile(path, async (place) => {
      const chosen = await askWhereToSave({ title, path: place, filters });
      // A null result means that no dialog was available, a null path that the user cancelled.
      // Only the former may lead to a second dialog.
      return chosen ? chosen.path : this.#saveAsDownload(parent, basename(place));
    });
  }

  /** For systems without a dialog program. The browser's dialog takes nothing but a name. */
  async #saveAsDownload(parent: DesktopWindow | undefined, name: string): Promise<string | null> {
    const saving = followDownload(this.windows.browser);
    const address = await this.#pageFor(parent).run(offerFile, name);
    const path = await saving.pathOf(String(address));
    // The user has chosen the place; the caller writes the file.
    if (path) await rm(path, { force: true });
    return path;
  }

  alert(message: string, detail: string): Promise<void> {
    return showAlert(message, detail);
  }

  #pageFor(parent: DesktopWindow | undefined): ChromiumPage {
    const own = this.windows.ownWindows();
    // Without a parent, or with one that is no longer among the open windows, the first window
    // serves.
    const window = own.find((candidate) => candidate === parent) ?? own[0];
    if (!window) throw new Error('No window is open to choose a file in');
    return window.page;
  }
}

/** `.png,.jpg`; empty when any file will do. */
function acceptedTypes(filters: readonly FileFilter[]): string {
  const extensions = filters.flatMap((filter) => filter.extensions);
  // A single * lifts the limit for all filters together.
  return extensions.includes('*') ? '' : extensions.map((extension) => `.${extension}`).join(',');
}

/** Where the browser saves a page's download. Listens before the download starts. */
function followDownload(browser: DevToolsSession) {
  const addresses = new Map<string, string>();
  const outcomes = new Map<string, string | null>();
  // Does nothing until pathOf is called; events before that only fill the maps.
  let settle = () => {};
  const releases = [
    browser.on('Browser.downloadWillBegin', ({ guid, url }) => void addresses.set(url, guid)),
    browser.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
      if (state === 'inProgress') return;
      outcomes.set(guid, state === 'completed' ? (filePath ?? null) : null);
      settle();
    }),
  ];
  return {
    pathOf: (address: string) =>
      new Promise<string | null>((resolve) => {
        settle = () => {
          const outcome = outcomes.get(addresses.get(address) ?? '');
          // Undefined means still running, whereas null is a final outcome without a file.
          if (outcome === undefined) return;
          for (const release of releases) release();
          resolve(outcome);
        };
        // The download may have ended before the page returned its address, and no further event
        // would come.
        settle();
      }),
  };
}

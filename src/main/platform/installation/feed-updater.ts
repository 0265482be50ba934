import { spawn } from 'node:child_process';
import { logger } from '@main/logger';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Release } from '@shared/core/release';
import {
  feedAddress,
  manifestName,
  parseLatestManifest,
  type ReleaseManifest,
} from '@shared/updates/manifest';
import { isReleaseVersion, versionIsOlder } from '@shared/updates/version';
import type { DesktopApp, UpdateCheck, Updater, UpdaterEvents } from '../desktop';
import { Emitter } from '../emitter';
import { fetchManifest } from '../fetch-fresh';
import { downloadPackage } from './download-package';
import type { Installation } from './installation';
import { launchCommand } from './layout';
import { isSignedBy } from './package-signature';

/** Puts a newer version beside the running one, and switches to it when the application quits. */
export class FeedUpdater implements Updater {
  readonly #events = new Emitter<UpdaterEvents>();
  #download: Promise<void> | null = null;
  #downloaded: string | null = null;
  #restarts = false;

  constructor(
    private readonly installation: Installation,
    private readonly app: Pick<DesktopApp, 'onQuit' | 'quit'>,
    /** A download waits for it, so that it isn't tidied away. */
    private readonly tidied: () => Promise<void> = async () => {},
  ) {
    app.onQuit(() => {
      if (this.#downloaded) installation.activate(this.#downloaded);
    });
  }

  get folder(): string {
    return this.installation.folder;
  }

  on<E extends keyof UpdaterEvents>(
    event: E,
    listener: (payload: UpdaterEvents[E]) => void,
  ): Release {
    return this.#events.on(event, listener);
  }

  async checkForUpdates(feedUrl: string): Promise<UpdateCheck> {
    try {
      const name = manifestName(process.platform);
      const manifest = parseLatestManifest(await fetchManifest(feedAddress(feedUrl, name)));
      const { version } = manifest;
      // It will name a folder.
      if (!isReleaseVersion(version)) throw new Error(`${name} carries no version`);
      const isUpdateAvailable = versionIsOlder(this.installation.version, version);
      if (isUpdateAvailable) {
        this.#download ??= this.#fetchVersion(feedUrl, version, manifest)
          .catch((error: unknown) => this.#events.emit('error', error))
          .finally(() => {
            this.#download = null;
          });
      }
      return { version, isUpdateAvailable };
    } catch (error) {
      this.#events.emit('error', error);
      throw error;
    }
  }

  async quitAndInstall(): Promise<void> {
    this.#restarts = true;
    await this.app.quit();
    // Still running: a page has refused to close, and a later quit is a plain one.
    this.#restarts = false;
  }

  /** Call last before the process exits: the new one needs the data folder and the browser's. */
  restartIfAsked(): void {
    if (!this.#restarts) return;
    const [program, ...args] = launchCommand(this.installation.launcher, process.platform);
    spawn(program, args, { detached: true, stdio: 'ignore' })
      .once('error', (error) => logger.error('[AutoUpdater] The restart failed:', error))
      .unref();
  }

  async #fetchVersion(feedUrl: string, version: string, manifest: ReleaseManifest): Promise<void> {
    await this.tidied();
    // An earlier run may have been killed between the download and the switch.
    if (!this.installation.has(version)) {
      const { path = '', size, digest = '', signature = '' } = manifest;
      const claim = { flavorId: BRAND_CONFIG.flavorId, version, size: Number(size), digest };
      const { publicKey } = this.installation;
      if (!publicKey) throw new Error('This build has no key to verify updates with');
      if (!isSignedBy(publicKey, claim, signature)) {
        throw new Error("The package's signature is not the publisher's");
      }
      await this.installation.add(version, (scratch) =>
        downloadPackage(feedAddress(feedUrl, path), claim, scratch, (percent) =>
          this.#events.emit('progress', { percent }),
        ),
      );
    }
    this.#downloaded = version;
    this.#events.emit('downloaded', { version });
  }
}

import { join } from 'node:path';
import { logger } from '@main/logger';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Release } from '@shared/core/release';
import type { DesktopApp, InstanceHold } from '../../desktop';
import { Emitter } from '../../emitter';
import { Installation } from '../../installation/installation';
import { applicationPaths, applicationVersion, isPackaged } from './application-paths';
import { holdInstance } from './single-instance';

export interface Launch {
  /** The folder that holds `package.json` and `out/`. */
  readonly root: string;
  readonly args: readonly string[];
  /** The user's own folder of application data when absent. */
  readonly appData?: string;
}

export interface LifeHost {
  /** Brings the window system up. */
  start(): Promise<void>;
  /** Whether every page allows its window to close. */
  windowsAgree(): Promise<boolean>;
  /** `hangs`: something that was to be finished first hasn't ended. */
  end(hangs: boolean): Promise<void>;
}

/**
 * More than a slow credential store or server takes. What takes longer hangs, or waits for a person
 * who doesn't see it, as at the prompt of a locked keyring.
 */
const LAST_WORK_LIMIT_MS = 10_000;

/** From the launch, by a person, a second start or a link, to the end of the process. */
export class ApplicationLife implements DesktopApp {
  readonly name = BRAND_CONFIG.appName;
  readonly platform = process.platform;
  readonly version: string;
  readonly packaged: boolean;
  readonly paths: DesktopApp['paths'];
  userData: string;
  /** Another instance has the data folder, and looks after whatever there is only once. */
  isSecond = false;

  readonly #events = new Emitter<{ launch: readonly string[]; address: string; quit: undefined }>();
  readonly #quitRequests = new Set<() => Promise<void> | undefined>();
  readonly #args: readonly string[];
  /** Deep links that arrived before a listener was registered; null once there is one. */
  #heldAddresses: string[] | null;
  #started: Promise<void> | null = null;
  #quitting: Promise<void> | null = null;
  #releaseInstance: Release = () => {};

  constructor(
    { root, args, appData }: Launch,
    private readonly host: LifeHost,
  ) {
    this.#args = args;
    this.version = applicationVersion(root);
    this.packaged = isPackaged(root);
    this.paths = { ...applicationPaths(root), ...(appData && { appData }) };
    this.userData = join(this.paths.appData, `${BRAND_CONFIG.flavorId}-desktop`);
    this.#heldAddresses = args.filter(isOwnAddress);
  }

  get quitting(): boolean {
    return this.#quitting !== null;
  }

  lastingPath(path: string): string {
    return Installation.around(this.paths.root)?.lastingPath(path) ?? path;
  }

  async holdSingleInstance(): Promise<InstanceHold> {
    const hold = await holdInstance(this.userData, this.version, this.#args, (args) => {
      if (this.quitting) return false;
      this.#events.emit('launch', args);
      for (const address of args.filter(isOwnAddress)) this.#open(address);
      return true;
    });
    if (typeof hold === 'string') {
      this.isSecond = true;
      return hold;
    }
    this.#releaseInstance = hold;
    return 'held';
  }

  onSecondLaunch(listener: (args: readonly string[]) => void): Release {
    return this.#events.on('launch', listener);
  }

  onOpenAddress(listener: (url: string) => void): Release {
    const held = this.#heldAddresses ?? [];
    this.#heldAddresses = null;
    queueMicrotask(() => held.forEach(listener));
    return this.#events.on('address', listener);
  }

  #open(address: string): void {
    if (this.#heldAddresses) this.#heldAddresses.push(address);
    else this.#events.emit('address', address);
  }

  ready(): Promise<void> {
    this.#started ??= this.host.start();
    return this.#started;
  }

  onQuitRequest(listener: () => Promise<void> | undefined): Release {
    this.#quitRequests.add(listener);
    return () => void this.#quitRequests.delete(listener);
  }

  onQuit(listener: () => void): Release {
    return this.#events.on('quit', listener);
  }

  /** A page that refuses to unload stops the quit; nothing quits later by itself. */
  quit(): Promise<void> {
    this.#quitting ??= this.#quit();
    return this.#quitting;
  }

  async #quit(): Promise<void> {
    // Pages first: what drains below could not be undone after a refusal.
    if (!(await this.host.windowsAgree())) {
      this.#quitting = null;
      return;
    }
    const work = Promise.allSettled([...this.#quitRequests].map(async (listener) => listener()));
    const limit = new Promise<boolean>((resolve) => {
      setTimeout(resolve, LAST_WORK_LIMIT_MS, true).unref();
    });
    const hangs = await Promise.race([work.then(() => false), limit]);
    if (hangs) logger.warn('[Desktop] Quitting although some of its last work has not ended');
    this.#events.emit('quit', undefined);
    this.#releaseInstance();
    await this.host.end(hangs);
  }
}

const isOwnAddress = (arg: string) => arg.startsWith(`${BRAND_CONFIG.flavorId}://`);

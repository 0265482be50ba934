import type { Release } from '@shared/core/release';
import type { Desktop, SchemeHandler, SchemeResponse, Updater } from '../desktop';
import { Emitter } from '../emitter';
import { StandInApp } from './stand-in-app';
import { StandInCredentials, StandInEncryption } from './stand-in-credentials';
import { StandInRequests } from './stand-in-requests';
import {
  StandInDialogs,
  StandInNotifications,
  StandInOutside,
  StandInPageStorage,
  StandInPower,
  StandInResources,
} from './stand-in-system';
import { StandInWindows } from './stand-in-windows';

/**
 * A whole desktop in memory. Every part remembers what the application did with it and has plain
 * fields and methods that set its next result or raise its events.
 */
export class StandInDesktop implements Desktop {
  readonly app = new StandInApp();
  readonly windows = new StandInWindows();
  readonly requests = new StandInRequests(this.windows);
  readonly pageStorage = new StandInPageStorage();
  readonly dialogs = new StandInDialogs();
  readonly notifications = new StandInNotifications();
  readonly power = new StandInPower();
  readonly outside = new StandInOutside();
  readonly resources = new StandInResources();
  readonly userEncryption = new StandInEncryption();
  /** The store behind `credentials`, there even while the binding is missing. */
  readonly credentialStore = new StandInCredentials();
  credentialsMissing = false;
  online = true;
  updater: Updater | null = null;

  readonly #events = new Emitter<{ network: undefined; lost: undefined }>();
  readonly #schemes = new Map<string, SchemeHandler>();
  readonly #accelerators = new Map<string, () => void>();

  get credentials(): StandInCredentials | null {
    return this.credentialsMissing ? null : this.credentialStore;
  }

  onWindowsLost(listener: () => void): Release {
    return this.#events.on('lost', listener);
  }

  loseWindows(): void {
    this.#events.emit('lost', undefined);
  }

  registerScheme(scheme: string, handler: SchemeHandler): Release {
    if (this.#schemes.has(scheme)) throw new Error(`Scheme "${scheme}" has a handler`);
    this.#schemes.set(scheme, handler);
    return () => void this.#schemes.delete(scheme);
  }

  registerAccelerator(keys: string, action: () => void): Release {
    this.#accelerators.set(keys, action);
    return () => void this.#accelerators.delete(keys);
  }

  networkOnline(): boolean {
    return this.online;
  }

  onNetworkChange(changed: () => void): Release {
    return this.#events.on('network', changed);
  }

  changeNetwork(): void {
    this.#events.emit('network', undefined);
  }

  /** Requests an address as a page would. */
  async fetch(
    url: string,
    headers: Readonly<Record<string, string>> = {},
  ): Promise<SchemeResponse> {
    const handler = this.#schemes.get(new URL(url).protocol.slice(0, -1));
    if (!handler) throw new Error(`Nothing answers ${url}`);
    return handler({ url, headers });
  }

  press(keys: string): void {
    this.#accelerators.get(keys)?.();
  }
}

/** Fields to start with, for example `{ online: false }`; all can be changed later, too. */
export function createStandInDesktop(
  start: Partial<Pick<StandInDesktop, 'credentialsMissing' | 'online'>> = {},
): StandInDesktop {
  return Object.assign(new StandInDesktop(), start);
}

/*
 * Plays the application's lifecycle in memory for tests. A test sets fields to choose what the
 * methods return, and calls `launchAgain` and `openAddress` to raise the events that the
 * application subscribed to. `quit` first waits for the listeners of `onQuitRequest`, then marks
 * the application as quitted and emits the event to those of `onQuit`.
 */
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Release } from '@shared/core/release';
import type { DesktopApp, InstanceHold } from '../desktop';
import { Emitter } from '../emitter';

/** The application's lifecycle: launches, deep links and quitting. */
export class StandInApp implements DesktopApp {
  name = 'Quorvandel';
  version = '1.0.0';
  packaged = false;
  platform: NodeJS.Platform = 'linux';
  paths = {
    appData: join(tmpdir(), 'stand-in', 'app-data'),
    downloads: join(tmpdir(), 'stand-in', 'downloads'),
    temporary: tmpdir(),
    root: join(tmpdir(), 'stand-in', 'root'),
  };
  /** Nothing is created here; a test that writes files sets a folder of its own. */
  userData = join(tmpdir(), 'stand-in', 'user-data');
  /** The result for each folder that is asked for, in turn; then the folder is free. */
  otherInstances: Exclude<InstanceHold, 'held'>[] = [];
  /**
   * For a slow start, a test puts a pending promise here before `ready` is called, since that
   * returns whatever the field holds at the time.
   */
  readyWhen: Promise<void> = Promise.resolve();
  quitted = false;

  readonly #events = new Emitter<{ launch: readonly string[]; address: string; quit: undefined }>();
  readonly #quitRequests = new Set<() => Promise<void> | undefined>();

  get quitting(): boolean {
    return this.quitted;
  }

  lastingPath(path: string): string {
    return path;
  }

  async holdSingleInstance(): Promise<InstanceHold> {
    return this.otherInstances.shift() ?? 'held';
  }

  onSecondLaunch(listener: (args: readonly string[]) => void): Release {
    return this.#events.on('launch', listener);
  }

  onOpenAddress(listener: (url: string) => void): Release {
    return this.#events.on('address', listener);
  }

  ready(): Promise<void> {
    return this.readyWhen;
  }

  onQuitRequest(listener: () => Promise<void> | undefined): Release {
    this.#quitRequests.add(listener);
    return () => void this.#quitRequests.delete(listener);
  }

  onQuit(listener: () => void): Release {
    return this.#events.on('quit', listener);
  }

  async quit(): Promise<void> {
    if (this.quitted) return;
    // The `async` wrapper turns a listener that throws at once into a rejection, and `allSettled`
    // lets the quit go on in spite of it. `quitting` is still false while these listeners run.
    await Promise.allSettled([...this.#quitRequests].map(async (listener) => listener()));
    this.quitted = true;
    this.#events.emit('quit', undefined);
  }

  launchAgain(...args: string[]): void {
    this.#events.emit('launch', args);
  }

  openAddress(url: string): void {
    this.#events.emit('address', url);
  }
}

import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import {
  type BrowserSwitches,
  browserSwitches,
  initialPreferences,
  windowSwitches,
} from './browser-switches';
import { DevToolsConnection } from './devtools-connection';

export interface BrowserOptions extends BrowserSwitches {
  readonly program: string;
}

const START_ATTEMPTS = 5;
const RETRY_DELAY_MS = 300;
const END_TIMEOUT_MS = 5000;

/** The browser that shows the application's windows, for as long as the application runs. */
export class BrowserProcess {
  readonly connection: DevToolsConnection;
  /** Resolves when the browser has ended, whoever ended it. */
  readonly ended: Promise<void>;

  private constructor(
    private readonly options: BrowserOptions,
    private readonly child: ChildProcess,
  ) {
    const [, , , commands, answers] = child.stdio;
    this.connection = new DevToolsConnection(commands as Writable, answers as Readable);
    this.ended = new Promise((resolve) => {
      child.once('exit', () => resolve());
      child.once('error', () => resolve());
    });
  }

  static async start(options: BrowserOptions): Promise<BrowserProcess> {
    writeInitialPreferences(options.folder);
    for (let attempt = 1; ; attempt += 1) {
      const child = spawn(options.program, browserSwitches(options), {
        stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
      });
      const browser = new BrowserProcess(options, child);
      try {
        await browser.connection.browser.send('Browser.getVersion');
        return browser;
      } catch (error) {
        // A browser left over from a crash may still be letting go of the folder.
        if (attempt === START_ATTEMPTS) {
          throw new Error(`The browser ${options.program} did not start`, { cause: error });
        }
        await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
      }
    }
  }

  /** Asks for one more window; it arrives as a new target at `launchAddress(label)`. */
  requestWindow(label: string, isolated: boolean): void {
    // Else it would start a browser of its own.
    if (this.child.exitCode !== null || this.child.signalCode !== null) {
      throw new Error('The browser has ended');
    }
    const { program, folder } = this.options;
    const messenger = spawn(program, windowSwitches(folder, label, isolated), { stdio: 'ignore' });
    // Whoever waits for the window gives up by himself.
    messenger.once('error', () => undefined);
    messenger.unref();
  }

  /** Lets the browser write its storage; one that doesn't end by itself is ended. */
  async end(): Promise<void> {
    this.connection.browser.attempt('Browser.close');
    const timer = setTimeout(() => this.child.kill('SIGKILL'), END_TIMEOUT_MS);
    await this.ended;
    clearTimeout(timer);
  }
}

function writeInitialPreferences(folder: string): void {
  const profile = join(folder, 'Default');
  const file = join(profile, 'Preferences');
  if (existsSync(file)) return;
  mkdirSync(profile, { recursive: true, mode: 0o700 });
  writeFileSync(file, JSON.stringify(initialPreferences));
}

import { type ChildProcess, execFileSync, type StdioOptions, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { logger } from '@main/logger';
import { askRunningBrowser } from './ask-running-browser';
import { crashFolder, eraseFolder, isErasureDue, isHeld, prepareFolder } from './browser-folder';
import { type BrowserSwitches, browserSwitches, windowSwitches } from './browser-switches';
import { DevToolsConnection } from './devtools-connection';

export interface BrowserOptions extends BrowserSwitches {
  /** Best first. One that is installed may still be unable to start. */
  readonly programs: readonly string[];
}

/** Starts the program, be it as the browser or to ask that for a window. */
type Run = (switches: readonly string[]) => ChildProcess;

/** Only a browser that hangs reaches these two: on a busy machine each step takes many seconds. */
const END_TIMEOUT_MS = 20_000;
const ANSWER_TIMEOUT_MS = 120_000;
/** What still runs after that isn't a helper, but a program that the browser has started. */
const HELPERS_TIMEOUT_MS = 10_000;
const RETRY_DELAY_MS = 300;
/** Enough for an earlier browser of ours to exit, even if it has to be killed. */
const FOLDER_TIMEOUT_MS = END_TIMEOUT_MS + HELPERS_TIMEOUT_MS;

/** The browser that shows the application's windows, for as long as the application runs. */
export class BrowserProcess {
  readonly connection: DevToolsConnection;
  /** Resolves with its exit code, signal or error when the browser has exited. */
  readonly ended: Promise<unknown>;
  /** Its helpers share its output, and write to its folder until they have exited, too. */
  readonly #helpersEnded: Promise<void>;

  /** Starts of the program that have yet to hand their window over to this browser. */
  readonly #messengers = new Set<ChildProcess>();
  #ending = false;

  private constructor(
    private readonly folder: string,
    private readonly program: string,
    private readonly run: Run,
    private readonly child: ChildProcess,
  ) {
    const [, , , commands, responses] = child.stdio;
    this.connection = new DevToolsConnection(commands as Writable, responses as Readable);
    this.ended = new Promise((resolve) => {
      child.once('exit', (code, signal) => resolve(signal ?? code));
      child.once('error', resolve);
    });
    child.stdout?.resume();
    this.#helpersEnded = new Promise((resolve) => child.once('close', () => resolve()));
  }

  static async start(options: BrowserOptions): Promise<BrowserProcess> {
    // After a kill the last browser may still be writing. Once one of ours has run, it is gone.
    if (isErasureDue(options.folder)) await (await BrowserProcess.#launch(options)).end();
    return BrowserProcess.#launch(options);
  }

  static async #launch(options: BrowserOptions): Promise<BrowserProcess> {
    const { folder, programs } = options;
    const patientUntil = performance.now() + FOLDER_TIMEOUT_MS;
    for (const program of programs) {
      // Also after one that has failed: its mark would pass for that of a running browser.
      prepareFolder(folder);
      const run = runner(program, folder);
      let wasHeld: boolean;
      do {
        wasHeld = isHeld(folder);
        const browser = new BrowserProcess(folder, program, run, run(browserSwitches(options)));
        if (await browser.#responds()) return browser;
        browser.child.kill('SIGKILL');
        await wait(RETRY_DELAY_MS);
        // Any browser ends at once while an earlier one of ours is still releasing the folder.
      } while (wasHeld && performance.now() < patientUntil);
      logger.warn('[Desktop] This browser does not start:', program);
    }
    const tried = programs.length > 0 ? ` (tried: ${programs.join(', ')})` : '';
    const failure = new Error(`No browser starts here${tried}. Please install Google Chrome.`);
    // Whoever reads this in a terminal needs the sentence, and no lines of code below it.
    throw Object.assign(failure, { code: 'NO_BROWSER', stack: failure.message });
  }

  #responds(): Promise<boolean> {
    return Promise.race([
      this.connection.browser.send('Browser.getVersion').then(
        () => true,
        () => false,
      ),
      wait(ANSWER_TIMEOUT_MS, false, { ref: false }),
    ]);
  }

  /**
   * Asks for one more window; it arrives as a new target at `launchAddress(label)`. Rejects if the
   * browser can't be asked.
   */
  async requestWindow(label: string, isolated: boolean): Promise<void> {
    const { folder, program } = this;
    const switches = windowSwitches(folder, label, isolated);
    if (await askRunningBrowser(folder, program, switches)) return;
    // Else it would start a browser of its own.
    if (this.#ending || this.child.exitCode !== null || this.child.signalCode !== null) {
      throw new Error('The browser has ended');
    }
    const messenger = this.run(switches);
    this.#messengers.add(messenger);
    messenger.unref();
    await once(messenger, 'exit').finally(() => this.#messengers.delete(messenger));
  }

  /** Lets the browser write its storage; one that doesn't exit on its own is killed. */
  async end(): Promise<void> {
    this.#ending = true;
    // One that finds this browser gone would stay behind as a browser and keep the folder locked.
    for (const messenger of this.#messengers) messenger.kill('SIGKILL');
    this.connection.browser.attempt('Browser.close');
    const timer = setTimeout(() => this.child.kill('SIGKILL'), END_TIMEOUT_MS);
    await this.ended;
    clearTimeout(timer);
    await Promise.race([this.#helpersEnded, wait(HELPERS_TIMEOUT_MS, undefined, { ref: false })]);
    try {
      if (isErasureDue(this.folder)) eraseFolder(this.folder);
    } catch (error) {
      logger.error("[Desktop] The browser's folder could not be erased:", error);
    }
  }
}

function runner(program: string, folder: string): Run {
  const encoding = localeEncoding();
  const env = {
    ...process.env,
    // Where the session's locale isn't installed, the browser crashes over a home with an umlaut.
    ...(encoding && encoding !== 'UTF-8' && { LC_ALL: 'C.UTF-8' }),
    // By default it is the user's own browser's, where no sign-out would erase it.
    BREAKPAD_DUMP_LOCATION: crashFolder(folder),
  };
  const stdio: StdioOptions = ['ignore', 'pipe', 'ignore', 'pipe', 'pipe'];
  return (switches) => spawn(program, switches, { stdio, env });
}

/** Not awaited: the rest of the application is loading, and the browser would start after that. */
function localeEncoding(): string | null {
  try {
    return execFileSync('locale', ['charmap'], { encoding: 'utf8', stdio: 'pipe' }).trim();
  } catch {
    return null;
  }
}

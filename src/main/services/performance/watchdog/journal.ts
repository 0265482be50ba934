import {
  appendFileSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import type { Incident } from './protocol';

const MAX_FILE_BYTES = 2 * 1024 * 1024;
const OWNER_ONLY = { mode: 0o600 };

/** A full disk must not end the watch. */
function attempt<T>(work: () => T): T | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}

/** The watchdog's folder: a journal of two bounded files, and the stall that is going on. */
export class Journal {
  readonly writable: boolean;
  readonly #file: string;
  readonly #stallFile: string;

  constructor(directory: string) {
    this.#file = join(directory, 'journal.jsonl');
    this.#stallFile = join(directory, 'stall.json');
    this.writable =
      attempt(() => {
        mkdirSync(directory, { recursive: true });
        appendFileSync(this.#file, '', OWNER_ONLY);
        return true;
      }) ?? false;
  }

  append(entry: object): void {
    attempt(() => {
      const line = JSON.stringify({ at: new Date().toISOString(), ...entry });
      appendFileSync(this.#file, `${line}\n`, OWNER_ONLY);
      if (statSync(this.#file).size > MAX_FILE_BYTES) renameSync(this.#file, `${this.#file}.1`);
    });
  }

  /** A blocked main thread can't send a report. If the user kills it, the next start does. */
  keepStall(incident: Incident): void {
    attempt(() => writeFileSync(this.#stallFile, JSON.stringify(incident), OWNER_ONLY));
  }

  takeStall(): Incident | undefined {
    const incident = attempt(() => JSON.parse(readFileSync(this.#stallFile, 'utf8')));
    attempt(() => rmSync(this.#stallFile, { force: true }));
    return incident;
  }
}

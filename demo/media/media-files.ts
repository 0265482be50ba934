import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export interface MediaFile {
  readonly id: string;
  readonly companyId: string | null;
  readonly ownerId: string;
  readonly name: string;
  readonly type: string;
  /** A function for the demo's own media, which are drawn only when somebody looks at them. */
  readonly bytes: Uint8Array | (() => Promise<Uint8Array>);
  /** A video gets its playable variant this long after its metadata were first requested. */
  readonly transcodeMs?: number;
}

/** Uploaded files: in memory, and in a folder of their own where the server keeps its state. */
export class MediaFiles {
  readonly #files = new Map<string, MediaFile>();

  /** The given files are there from the start and need no folder. */
  constructor(
    private readonly folder: string | null,
    given: readonly MediaFile[],
  ) {
    for (const file of given) this.#files.set(file.id, file);
    if (folder === null) return;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    for (const name of readdirSync(folder).filter((name) => name.endsWith('.json'))) {
      const file: Omit<MediaFile, 'bytes'> = JSON.parse(readFileSync(join(folder, name), 'utf8'));
      this.#files.set(file.id, { ...file, bytes: readFileSync(join(folder, file.id)) });
    }
  }

  get(id: string | undefined): MediaFile | undefined {
    return id === undefined ? undefined : this.#files.get(id);
  }

  add(file: MediaFile & { readonly bytes: Uint8Array }): void {
    this.#files.set(file.id, file);
    if (this.folder === null) return;
    const { bytes, ...facts } = file;
    writeFileSync(join(this.folder, file.id), bytes);
    writeFileSync(join(this.folder, `${file.id}.json`), JSON.stringify(facts));
  }
}

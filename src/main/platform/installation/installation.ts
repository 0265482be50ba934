import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { mkdtemp, open, readdir, readlink, rename, rm, symlink } from 'node:fs/promises';
import { basename, dirname, join, relative } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { asRecord, parseJson, textOrNull } from '@shared/core/guards';
import { compareVersions, isReleaseVersion } from '@shared/updates/version';
import { LATEST_LINK, launcherName, nodeName, POINTER_FILE, VERSIONS_FOLDER } from './layout';

const SCRATCH_PREFIX = '.scratch-';

/** What the running version was started from; `layout.ts` describes its folder. */
export class Installation {
  readonly version: string;
  readonly folder: string;
  readonly launcher: string;
  readonly #latest: string;
  readonly #versions: string;
  readonly #pointer: string;

  private constructor(readonly root: string) {
    this.version = basename(root);
    this.#versions = dirname(root);
    this.folder = dirname(this.#versions);
    this.#pointer = join(this.folder, POINTER_FILE);
    this.#latest = join(this.folder, LATEST_LINK);
    this.launcher = join(this.folder, launcherName(BRAND_CONFIG.flavorId, process.platform));
  }

  /** Null when the application runs from anywhere else, such as a checkout. */
  static around(root: string): Installation | null {
    const installation = new Installation(root);
    const isInstalled =
      basename(dirname(root)) === VERSIONS_FOLDER && existsSync(installation.#pointer);
    return isInstalled ? installation : null;
  }

  /** The publisher's key that was built in when packaging. */
  get publicKey(): string | null {
    const description = parseJson(readFileSync(join(this.root, 'package.json'), 'utf8'));
    return textOrNull(asRecord(description).updateKey);
  }

  /** The path to one of this version's files through `latest`, where that link could be made. */
  lastingPath(path: string): string {
    const linked = join(this.#latest, relative(this.root, path));
    return path.startsWith(this.root) && existsSync(linked) ? linked : path;
  }

  has(version: string): boolean {
    return existsSync(join(this.#versions, version));
  }

  /** Adds a version. `prepare` works in a scratch folder and returns where in it the files are. */
  async add(version: string, prepare: (scratch: string) => Promise<string>): Promise<void> {
    await this.#withScratch(async (scratch) => {
      const prepared = await prepare(scratch);
      await flushFiles(prepared);
      await rename(prepared, join(this.#versions, version));
    });
  }

  /** Makes a version the one that the launcher starts. */
  activate(version: string): void {
    if (!this.has(version)) throw new Error(`Version ${version} is not installed`);
    writeFileSync(`${this.#pointer}.new`, version, { flush: true });
    renameSync(`${this.#pointer}.new`, this.#pointer);
  }

  /** Points `latest` here, then removes unused older versions and what a killed process left behind. */
  async tidy(): Promise<void> {
    if ((await readlink(this.#latest).catch(() => null)) !== this.root) {
      await rm(this.#latest, { force: true });
      // A junction needs no privilege on Windows; elsewhere the type is ignored.
      await symlink(this.root, this.#latest, 'junction');
    }
    const active = readFileSync(this.#pointer, 'utf8').trim();
    for (const name of await readdir(this.#versions)) {
      const path = join(this.#versions, name);
      const isOlder = isReleaseVersion(name) && compareVersions(name, this.version) < 0;
      if (name.startsWith(SCRATCH_PREFIX)) await rm(path, { recursive: true, force: true });
      else if (isOlder && name !== active && !(await isRunning(path))) {
        await this.#withScratch((scratch) => rename(path, join(scratch, name)));
      }
    }
  }

  async #withScratch(work: (scratch: string) => Promise<void>): Promise<void> {
    const scratch = await mkdtemp(join(this.#versions, SCRATCH_PREFIX));
    try {
      await work(scratch);
    } finally {
      await rm(scratch, { recursive: true, force: true });
    }
  }
}

/** For any user of this computer: the system lets nobody write to a program that runs. */
const isRunning = (version: string): Promise<boolean> =>
  open(join(version, nodeName(process.platform)), 'r+').then(
    (file) => file.close().then(() => false),
    (error: unknown) => asRecord(error).code === 'ETXTBSY',
  );

/** Without this, a power cut could leave the rename on the disk but not the files' content. */
async function flushFiles(folder: string): Promise<void> {
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) await flushFiles(path);
    else {
      const file = await open(path, process.platform === 'win32' ? 'r+' : 'r');
      await file.sync().finally(() => file.close());
    }
  }
}

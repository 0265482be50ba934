import { randomUUID } from 'node:crypto';
import { constants, existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { copyFile, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { MediaCacheStats } from '@shared/bridge/members/files';
import { messageOr } from '@shared/core/failure-text';
import { DAY_MS } from '@shared/days/civil-day';
import type { MediaCategory } from '@shared/media/media-category';
import { logger } from '../../logger';
import {
  createHealthMediaGuard,
  healthMediaAllowed,
  healthMediaGeneration,
  type MediaGuard,
  rememberHealthCacheReference,
} from '../persistence/health/media-guard';
import { type CacheEntry, INDEX_FILE, readCacheIndex, writeCacheIndex } from './cache-index';
import { isInside } from './locations';

const SAVE_DEBOUNCE_MS = 1000;

export interface FileCacheConfig {
  readonly cacheDir: string;
  /** A target for eviction, never a reason to refuse a file. */
  readonly maxSizeBytes?: number;
  /** How long the `default` category is kept. */
  readonly maxAgeMs?: number;
}

type PlaybackFields = Pick<CacheEntry, 'playbackKind' | 'playbackIdentity'>;
type EntrySource = Pick<CacheEntry, 'fileId' | 'originalUrl'>;

const isAllowed = ({ fileId, originalUrl }: EntrySource, allows: MediaGuard = healthMediaAllowed) =>
  allows(originalUrl) && allows(fileId);

const isExpired = ({ expiresAt }: CacheEntry) => !!expiresAt && expiresAt.getTime() <= Date.now();

/** Owns the folder of cached media and its index: expiry, eviction and the health purge. */
export class FileCacheService {
  readonly maxSizeBytes: number;
  readonly #folder: string;
  readonly #maxAgeMs: number;
  readonly #entries = new Map<string, CacheEntry>();
  #dirty = false;
  #saveTimer: NodeJS.Timeout | undefined;
  /** Counts sign-outs, so that a file still being copied isn't left to the next account. */
  #session = 0;

  constructor({ cacheDir, maxSizeBytes, maxAgeMs }: FileCacheConfig) {
    this.#folder = cacheDir;
    this.maxSizeBytes = maxSizeBytes || 500 * 1024 * 1024;
    this.#maxAgeMs = maxAgeMs || 7 * DAY_MS;
    mkdirSync(cacheDir, { recursive: true, mode: 0o700 });
    this.loadCacheIndex();
    try {
      this.purgeWithdrawnHealthMedia();
    } catch (error) {
      logger.error('Failed to purge the media cache:', error);
    }
    this.cleanExpiredFiles();
  }

  getCacheFilePath(key: string): string {
    return join(this.#folder, key.replace(/[/\\]/g, '_'));
  }

  /** Null for a category that never expires. */
  getTtlForCategory(category: MediaCategory): number | null {
    const ttl = { exercise: null, team: null, profile: 30 * DAY_MS, chat: 14 * DAY_MS };
    return category === 'default' ? this.#maxAgeMs : ttl[category];
  }

  /**
   * Lends a path in the cache folder, so that what a crash leaves behind is deleted at the next
   * start.
   */
  async withTemporaryFile<T>(work: (path: string) => Promise<T>): Promise<T> {
    mkdirSync(this.#folder, { recursive: true, mode: 0o700 });
    const path = join(this.#folder, `${randomUUID()}.part`);
    try {
      return await work(path);
    } finally {
      await rm(path, { force: true }).catch(() => {});
    }
  }

  /** Copies a file into the cache and returns the copy's path. */
  async cacheFile(
    fileId: string,
    sourcePath: string,
    originalUrl: string,
    mediaCategory: MediaCategory = 'default',
    playback: PlaybackFields = {},
  ): Promise<string> {
    const generation = healthMediaGeneration();
    const session = this.#session;
    const assertStillWanted = () => {
      if (this.#session !== session) throw new Error('Identity changed');
      if (healthMediaGeneration() !== generation) {
        throw new Error('Health media authorization changed');
      }
      if (!isAllowed({ fileId, originalUrl })) throw new Error('Health media withdrawn');
    };
    try {
      assertStillWanted();
      return await this.withTemporaryFile(async (copy) => {
        await copyFile(sourcePath, copy, constants.COPYFILE_FICLONE);
        const { size: fileSize } = await stat(copy);
        // No wait from here on: a file is never visible without its entry.
        assertStillWanted();
        const ttl = this.getTtlForCategory(mediaCategory);
        this.ensureCacheSpace(fileSize, ttl === null);
        const localPath = this.getCacheFilePath(fileId);
        renameSync(copy, localPath);
        const now = new Date();
        this.#enter({
          fileId,
          localPath,
          originalUrl,
          cachedAt: now,
          lastAccessed: now,
          fileSize,
          mediaCategory,
          ...playback,
          ...(ttl !== null && { expiresAt: new Date(now.getTime() + ttl) }),
        });
        this.scheduleSaveCacheIndex();
        return localPath;
      });
    } catch (error) {
      logger.error(`Failed to cache file ${fileId}:`, error);
      throw error;
    }
  }

  async preloadFiles(files: readonly { fileId: string; filePath: string; url: string }[]) {
    const succeeded: string[] = [];
    const failed: { fileId: string; error: string }[] = [];
    for (const { fileId, filePath, url } of files) {
      await this.cacheFile(fileId, filePath, url).then(
        () => succeeded.push(fileId),
        (error) => failed.push({ fileId, error: messageOr(error, 'Unknown error') }),
      );
    }
    return { succeeded, failed };
  }

  /** Counts as a use of the file, unlike `isCached`. */
  getCachedFilePath(key: string): string | null {
    const entry = this.#usable(key);
    if (!entry) return null;
    entry.lastAccessed = new Date();
    this.scheduleSaveCacheIndex();
    return entry.localPath;
  }

  isCached(key: string): boolean {
    return this.#usable(key) !== null;
  }

  /** The newest transcoded copy of a source. An original upload may not be playable at all. */
  getVerifiedPlaybackKey(source: string): string | null {
    const newestFirst = [...this.#entries.values()]
      .filter(({ originalUrl }) => originalUrl === source)
      .filter((entry) => entry.playbackKind === 'full' && entry.playbackIdentity !== undefined)
      .sort((a, b) => +b.cachedAt - +a.cachedAt);
    return newestFirst.find(({ fileId }) => this.getCachedFilePath(fileId))?.fileId ?? null;
  }

  getCacheStats(): MediaCacheStats {
    const times = [...this.#entries.values()].map(({ cachedAt }) => cachedAt);
    times.sort((a, b) => +a - +b);
    return {
      totalFiles: times.length,
      totalSizeBytes: this.#totalSize(),
      ...(times.length > 0 && { oldestFile: times[0], newestFile: times.at(-1) }),
    };
  }

  /** Evicts the least recently used entries until the bytes fit, or no candidate is left. */
  ensureCacheSpace(bytesNeeded: number, sparePermanent = true): void {
    let excess = this.#totalSize() + bytesNeeded - this.maxSizeBytes;
    if (excess <= 0) return;
    const candidates = [...this.#entries.values()]
      .filter(({ expiresAt }) => expiresAt || !sparePermanent)
      .sort((a, b) => +a.lastAccessed - +b.lastAccessed);
    for (const { fileId, fileSize } of candidates) {
      this.removeFromCache(fileId);
      excess -= fileSize;
      if (excess <= 0) return;
    }
  }

  removeFromCache(key: string): void {
    const entry = this.#entries.get(key);
    if (!entry) return;
    if (isInside(this.#folder, entry.localPath)) deleteFile(key, entry.localPath);
    this.#entries.delete(key);
    this.scheduleSaveCacheIndex();
  }

  clearCache(): void {
    for (const key of this.#entries.keys()) this.removeFromCache(key);
  }

  /** For a sign-out: not even the index stays, since it lists what the account looked at. */
  forgetAccount(): void {
    this.#session += 1;
    this.#entries.clear();
    this.#dirty = false;
    this.#deleteFilesExcept(new Set());
  }

  cleanExpiredFiles(): void {
    for (const entry of this.#entries.values()) {
      if (isExpired(entry)) this.removeFromCache(entry.fileId);
    }
  }

  /** A bad entry is reported only at the end, so that it can't shield the files after it. */
  purgeWithdrawnHealthMedia(allows = createHealthMediaGuard()): void {
    if (!existsSync(this.#folder)) {
      this.#entries.clear();
      return;
    }
    const withdrawn = [...this.#entries.values()].filter((entry) => !isAllowed(entry, allows));
    for (const { fileId } of withdrawn) this.removeFromCache(fileId);
    this.flushCacheIndex();
    if (withdrawn.some(({ localPath }) => !isInside(this.#folder, localPath))) {
      throw new Error('Invalid cached media path');
    }
  }

  /** Also deletes files without an entry: they would be served, and no purge would find them. */
  loadCacheIndex(): void {
    const indexPath = join(this.#folder, INDEX_FILE);
    const entries = readCacheIndex(indexPath);
    for (const entry of entries) this.#enter(entry);
    this.#deleteFilesExcept(new Set([indexPath, ...entries.map(({ localPath }) => localPath)]));
  }

  /** Every lookup changes the index, so writes are batched. */
  scheduleSaveCacheIndex(): void {
    this.#dirty = true;
    this.#saveTimer ??= setTimeout(() => {
      this.#saveTimer = undefined;
      this.flushCacheIndex();
    }, SAVE_DEBOUNCE_MS).unref();
  }

  flushCacheIndex(): void {
    if (!this.#dirty) return;
    try {
      mkdirSync(this.#folder, { recursive: true, mode: 0o700 });
      writeCacheIndex(join(this.#folder, INDEX_FILE), this.#entries.values());
      this.#dirty = false;
    } catch (error) {
      logger.error('Failed to save cache index:', error);
    }
  }

  #enter(entry: CacheEntry): void {
    rememberHealthCacheReference(entry.fileId, entry.originalUrl);
    this.#entries.set(entry.fileId, entry);
  }

  /** The entry, if its file may be handed out. One that may not is removed on the way. */
  #usable(key: string): CacheEntry | null {
    const entry = this.#entries.get(key);
    if (!entry) return null;
    if (!isAllowed(entry)) {
      this.purgeWithdrawnHealthMedia();
      return null;
    }
    const isThere = isInside(this.#folder, entry.localPath) && existsSync(entry.localPath);
    if (isThere && !isExpired(entry)) return entry;
    this.removeFromCache(key);
    return null;
  }

  #totalSize(): number {
    let total = 0;
    for (const { fileSize } of this.#entries.values()) total += fileSize;
    return total;
  }

  #deleteFilesExcept(kept: ReadonlySet<string>): void {
    for (const name of existsSync(this.#folder) ? readdirSync(this.#folder) : []) {
      const path = join(this.#folder, name);
      if (!kept.has(path)) deleteFile(name, path);
    }
  }
}

function deleteFile(key: string, path: string): void {
  try {
    rmSync(path, { force: true });
  } catch (error) {
    logger.warn(`Failed to delete cached file ${key}:`, error);
  }
}

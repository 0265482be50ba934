/*
 * Writes log lines to files of limited size in one folder and deletes old ones. A line goes from
 * write() through append() to the open stream; if it would overfill the file, append() ends that
 * file, opens the next and writes the line there. Meanwhile the stream is null, and lines that
 * arrive are only counted. Opening a file and closing the log each queue a cleanup on one promise
 * chain, so cleanups never overlap.
 */
import { createWriteStream, mkdirSync, type WriteStream } from 'node:fs';
import { readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { formatFileLog } from './file-line';
import type { ConsoleLevel } from './ring-buffer';

export interface FileLogLimits {
  /** The size in bytes at which the log rotates. */
  readonly fileBytes: number;
  readonly files: number;
  readonly totalBytes: number;
}

const MEBIBYTE = 1_048_576;
const FILE_LOG_LIMITS: FileLogLimits = {
  fileBytes: 5 * MEBIBYTE,
  files: 5,
  totalBytes: 20 * MEBIBYTE,
};

const WRITE_BUFFER = 65_536;

/**
 * Log files that can neither fill the disk nor block the caller: while a file can't take more,
 * lines are dropped, and the next one says how many.
 */
export class BoundedFileLog {
  private stream: WriteStream | null = null;
  private name = '';
  private bytes = 0;
  private dropped = 0;
  private sequence = 0;
  private blocked = false;
  private closed = false;
  private maintenance = Promise.resolve();

  constructor(
    private readonly directory: string,
    private readonly limits = FILE_LOG_LIMITS,
  ) {
    // Synchronous, so a folder that can't be made throws to whoever constructs the log.
    mkdirSync(directory, { recursive: true });
    this.open();
  }

  write(level: ConsoleLevel, args: readonly unknown[]): void {
    if (this.closed || !this.stream || this.blocked) this.dropped += 1;
    else this.append(level, formatFileLog(args));
  }

  async close(): Promise<void> {
    // Set first: a rotation still under way then opens no further file.
    this.closed = true;
    await this.endFile();
    this.prune();
    await this.maintenance;
  }

  private open(): void {
    if (this.closed) return;
    const time = new Date().toISOString().replaceAll(':', '-');
    // The sequence number keeps names apart within one millisecond; the 'ax' flags refuse a file
    // that exists.
    this.name = `app_${time}_${process.pid}_${this.sequence}.log`;
    this.sequence += 1;
    this.bytes = 0;
    this.blocked = false;
    this.stream = createWriteStream(join(this.directory, this.name), {
      flags: 'ax',
      mode: 0o600,
      highWaterMark: WRITE_BUFFER,
    })
      .on('error', () => {
        this.blocked = true;
      })
      .on('drain', () => {
        this.blocked = false;
      });
    this.prune();
  }

  private append(level: ConsoleLevel, text: string): void {
    if (!this.stream) return;
    const skipped =
      this.dropped > 0 ? `[${this.dropped} log lines skipped under backpressure] ` : '';
    const line = `[${new Date().toISOString()}] [${level.toUpperCase()}] ${skipped}${text}\n`;
    const size = Buffer.byteLength(line);
    // A line above the limit still goes into an empty file; without the first condition it would
    // rotate forever. With a limit of 100, 85 bytes written and 95 to come make 180, so the file
    // ends.
    if (this.bytes > 0 && this.bytes + size > this.limits.fileBytes) {
      void this.endFile().then(() => {
        this.open();
        this.append(level, text);
      });
      return;
    }
    this.dropped = 0;
    this.bytes += size;
    // On false this line is still taken; those after it are dropped until 'drain'.
    this.blocked = !this.stream.write(line);
  }

  private endFile(): Promise<void> {
    const ending = this.stream;
    this.stream = null;
    return new Promise((resolve) => {
      // A closed stream emits no second 'close', so waiting for one would never end.
      if (!ending || ending.closed) resolve();
      else ending.once('close', resolve).end();
    });
  }

  private prune(): void {
    this.maintenance = this.maintenance.then(() => this.removeOldFiles()).catch(() => undefined);
  }

  private async removeOldFiles(): Promise<void> {
    const names = (await readdir(this.directory)).filter(
      (name) => name !== this.name && name.startsWith('app_') && name.endsWith('.log'),
    );
    const found = await Promise.all(
      names.map(async (name) => {
        const path = join(this.directory, name);
        const facts = await stat(path).catch(() => null);
        return facts?.isFile() ? [{ path, size: facts.size, at: facts.mtimeMs }] : [];
      }),
    );
    // The current file counts as one and is never deleted; the others follow, newest first.
    let kept = 1;
    let total = this.bytes;
    for (const { path, size } of found.flat().sort((a, b) => b.at - a.at)) {
      if (kept < this.limits.files && total + size <= this.limits.totalBytes) {
        kept += 1;
        total += size;
      } else {
        await rm(path, { force: true }).catch(() => undefined);
      }
    }
  }
}

import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import type { DocumentsState } from './company/documents';
import type { DemoSizeName } from './data/demo-data';
import type { Account } from './people/accounts';
import type { SessionsState } from './people/sessions';
import { digest } from './people/tokens';
import type { ChatEventsState } from './realtime/chat-events';
import type { Outcomes } from './sync/outcomes';
import type { Row } from './tables/stored-table';

const VERSION = 1;

/**
 * What a restart needs. The demo's own data are seeded again; only what was written since is kept.
 */
export interface Snapshot {
  readonly version: typeof VERSION;
  readonly secret: string;
  readonly size: DemoSizeName;
  /** The moment that the demo's data are relative to. */
  readonly seededAt: string;
  readonly accounts: readonly Account[];
  readonly sessions: SessionsState;
  readonly outcomes: Outcomes['state'];
  readonly epochs: readonly (readonly [string, ConsentEpochs])[];
  readonly documents: DocumentsState;
  readonly chatEvents: ChatEventsState;
  readonly rows: readonly (readonly [table: string, key: string, row: Row | null])[];
}

export const newSecret = (): string => randomBytes(32).toString('base64url');

/** The last snapshot, or null when there is none that this version understands. */
export function readSnapshot(path: string): Snapshot | null {
  try {
    const snapshot: Snapshot = JSON.parse(readFileSync(path, 'utf8'));
    return snapshot.version === VERSION ? snapshot : null;
  } catch (failure) {
    if (isMissing(failure)) return null;
    throw new Error(`The snapshot ${path} cannot be read; delete it to start afresh`, {
      cause: failure,
    });
  }
}

/** Keeps the latest snapshot. It holds the signing secret, so only its owner may read it. */
export class SnapshotFile {
  #written = '';

  constructor(private readonly path: string) {
    mkdirSync(dirname(path), { recursive: true });
  }

  /** Replaces the file in one step, unless it is unchanged. */
  write(content: Omit<Snapshot, 'version'>): void {
    const text = JSON.stringify({ version: VERSION, ...content });
    const written = digest(text);
    if (written === this.#written) return;
    const next = `${this.path}.next`;
    rmSync(next, { force: true });
    writeFileSync(next, text, { mode: 0o600 });
    renameSync(next, this.path);
    this.#written = written;
  }
}

const isMissing = (failure: unknown) =>
  failure instanceof Error && 'code' in failure && failure.code === 'ENOENT';

import { randomUUID } from 'node:crypto';
import type { Release } from '@shared/core/release';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import type { Language } from '@shared/text/language';
import { desktop } from '../../../platform/current';
import { broadcast, type SendEvent } from '../../broadcast';
import { healthErasureState } from '../../persistence/health/erasure-state';
import { onHealthPurge } from '../../persistence/health/purge-listeners';
import { onScopePurge } from '../../persistence/scope/scope-purge';
import { type MirrorRow, type SdkStorageService, sdkStorage } from '../../persistence/sdk-storage';
import { serverNow } from '../../server-clock';
import { shownLanguage } from '../../shown-language';
import { type PullGenerations, pullGenerations } from './pull-generation';
import { type SyncBackoff, syncBackoff } from './server/backoff';
import { type DroppedRowRegistry, droppedRows } from './server/dropped-rows';
import { type SyncHooks, syncHooks } from './sync-hooks';

/** The consents under which a person's health data are written. */
export interface HealthIntents {
  snapshot(actor: string, table: string): ConsentEpochs;
  assertIntent(actor: string, table: string, row: MirrorRow, epochs: ConsentEpochs): void;
}

/**
 * Everything that the service and its repositories take from outside. The application uses the
 * defaults; a simulated device injects its own clock, store and memory.
 */
export interface OfflineDependencies {
  /** For waits and retries. */
  readonly now: () => number;
  /** For edits, and to compare with the stamps and cursors that the server sets. */
  readonly serverNow: () => number;
  /** Runs once after the wait, unless released before; never keeps the process alive. */
  readonly after: (ms: number, run: () => void) => Release;
  readonly newId: () => string;
  readonly isPackaged: () => boolean;
  readonly language: () => Language;
  readonly store: SdkStorageService;
  readonly health: HealthIntents;
  readonly broadcast: SendEvent;
  readonly onHealthPurge: typeof onHealthPurge;
  readonly onScopePurge: typeof onScopePurge;
  readonly hooks: SyncHooks;
  readonly pullGenerations: PullGenerations;
  readonly backoff: SyncBackoff;
  readonly droppedRows: DroppedRowRegistry;
}

function after(ms: number, run: () => void): Release {
  const timer = setTimeout(run, ms).unref();
  return () => clearTimeout(timer);
}

export const offlineDependencies: OfflineDependencies = {
  now: Date.now,
  serverNow,
  after,
  newId: randomUUID,
  isPackaged: () => desktop().app.packaged,
  language: shownLanguage,
  store: sdkStorage,
  health: healthErasureState,
  broadcast,
  onHealthPurge,
  onScopePurge,
  hooks: syncHooks,
  pullGenerations,
  backoff: syncBackoff,
  droppedRows,
};

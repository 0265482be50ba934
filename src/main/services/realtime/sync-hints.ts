/*
 * Merges the hints that arrive for a table in quick succession into one call. `note` holds the
 * strongest operation and restarts the table's timer; when that runs out, `flush` tells the
 * constructor's callback first and then the listeners.
 */
import { ownEntry } from '@shared/core/own-entry';
import { logger } from '../../logger';

/** Coalesces a burst, yet lets a single change be on screen within a second. */
const SYNC_HINT_DEBOUNCE_MS = 300;

export type HintOperation = 'c' | 'u' | 'd';
export type SyncHintListener = (table: string, operation: HintOperation) => void;

/**
 * A held create outlives a later update (2 ≥ 1), but a delete replaces it (2 < 3).
 */
const RANK: Readonly<Record<HintOperation, number>> = { d: 3, c: 2, u: 1 };
const LETTERS: Readonly<Record<string, HintOperation>> = {
  delete: 'd',
  deleted: 'd',
  d: 'd',
  create: 'c',
  created: 'c',
  insert: 'c',
  c: 'c',
};

/** The server spells the kind of change in several ways; whatever is unknown is an update. */
export function hintOperation(word: unknown): HintOperation {
  // Anything but a string becomes a key that is not in the table, and so an update.
  const key = typeof word === 'string' ? word.toLowerCase() : '';
  return ownEntry(LETTERS, key) ?? 'u';
}

/** Debounces the hints of a table; the strongest operation is emitted. */
export class SyncHints {
  private readonly pending = new Map<string, { operation: HintOperation; timer: NodeJS.Timeout }>();
  private readonly listeners = new Set<SyncHintListener>();

  constructor(private readonly flushed: SyncHintListener) {}

  onSyncHint(listener: SyncHintListener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  note(table: string, operation: HintOperation): void {
    const held = this.pending.get(table);
    // Every hint starts the 300 ms anew, so a table is flushed only after a pause of that length.
    clearTimeout(held?.timer);
    const strongest = held && RANK[held.operation] >= RANK[operation] ? held.operation : operation;
    const timer = setTimeout(() => this.flush(table), SYNC_HINT_DEBOUNCE_MS);
    timer.unref();
    this.pending.set(table, { operation: strongest, timer });
  }

  clear(): void {
    for (const { timer } of this.pending.values()) clearTimeout(timer);
    this.pending.clear();
    this.listeners.clear();
  }

  private flush(table: string): void {
    const operation = this.pending.get(table)?.operation ?? 'u';
    // Removed before anyone is told, so a hint noted by a listener opens a new entry.
    this.pending.delete(table);
    logger.info(`[MqttRealtime] Sync hint (debounced): ${table} (${operation})`);
    this.flushed(table, operation);
    for (const listener of this.listeners) {
      // One listener that throws must not keep the hint from the rest.
      try {
        listener(table, operation);
      } catch (error) {
        logger.error('[MqttRealtime] Sync hint listener error:', error);
      }
    }
  }
}

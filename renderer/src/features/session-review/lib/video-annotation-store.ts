import { asRecord, textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import type { VideoAnnotation } from '@shared/media/video-annotation';
import { createStore } from 'zustand';
import {
  type AnnotationChange,
  type AnnotationStorage,
  parseStoredAnnotations,
  type RejectedAnnotation,
  readItem,
  type StoredAnnotations,
} from './annotation-storage';

export const ANNOTATION_POLL_MS = 15_000;
/** Five minutes. */
const MAX_POLLS_BETWEEN_TRIES = 20;

/** Failures carry `status`, and `reason` in their `details`, when the server gave them. */
export interface AnnotationTransport {
  list(): Promise<readonly VideoAnnotation[]>;
  put(annotation: VideoAnnotation): Promise<VideoAnnotation>;
  remove(id: string): Promise<unknown>;
}

export interface AnnotationSnapshot {
  /** As they will be once the outbox is through, by position. */
  readonly annotations: readonly VideoAnnotation[];
  readonly waitingIds: readonly string[];
  readonly rejected: readonly RejectedAnnotation[];
  readonly pending: boolean;
  readonly failed: boolean;
  /** `none`: this medium can't carry annotations. */
  readonly access: 'open' | 'none' | 'denied';
}

export const EMPTY_ANNOTATION_SNAPSHOT: AnnotationSnapshot = {
  annotations: [],
  waitingIds: [],
  rejected: [],
  pending: false,
  failed: false,
  access: 'open',
};

export const byPosition = (a: VideoAnnotation, b: VideoAnnotation) => a.timestampMs - b.timestampMs;

const statusOf = (error: unknown) => finiteOrNull(asRecord(error).status);

const isFinal = (status: number | null): boolean =>
  status !== null && status >= 400 && status < 500 && ![401, 408, 429].includes(status);

const CONTENT = ['id', 'type', 'timestampMs', 'text', 'x', 'y', 'audioMediaId'] as const;
const isSameMark = (a: VideoAnnotation, b: VideoAnnotation) =>
  CONTENT.every((key) => a[key] === b[key]);

const without = <T extends AnnotationChange>(changes: readonly T[], id: string): T[] =>
  changes.filter(({ annotation }) => annotation.id !== id);
const only = <T extends AnnotationChange>(changes: readonly T[], id: string): T[] =>
  changes.filter(({ annotation }) => annotation.id === id);

const applied = (marks: readonly VideoAnnotation[], { op, annotation }: AnnotationChange) => [
  ...marks.filter(({ id }) => id !== annotation.id),
  ...(op === 'put' ? [annotation] : []),
];

/**
 * One account's cache and outbox for one clip. Windows share its storage, so every write starts
 * from what is stored at that moment. A local change rejects, and is undone, when the disk doesn't
 * take it.
 */
export class VideoAnnotationStore {
  readonly #store = createStore<AnnotationSnapshot>(() => EMPTY_ANNOTATION_SNAPSHOT);
  /** Changes made here, until they are seen to be settled. */
  readonly #own = new Map<string, AnnotationChange>();
  #access: AnnotationSnapshot['access'] = 'open';
  #isRunning = false;
  #passes: Promise<void> | null = null;
  #wantsPass = false;
  #failures = 0;
  #pollsToSkip = 0;

  constructor(
    readonly key: string,
    private readonly storage: AnnotationStorage,
    private readonly transport: AnnotationTransport,
  ) {}

  readonly getSnapshot = this.#store.getState;
  readonly subscribe = this.#store.subscribe;

  start(): Promise<void> {
    this.#isRunning = true;
    this.reload();
    return this.sync();
  }

  stop(): void {
    this.#isRunning = false;
  }

  reload(): void {
    this.#restoreCrossed();
    const { server, outbox, rejected } = this.#read();
    this.#store.setState({
      annotations:
        this.#access === 'open' ? outbox.reduce(applied, [...server]).sort(byPosition) : [],
      waitingIds: outbox.map(({ annotation }) => annotation.id),
      rejected,
      pending: outbox.length > 0,
      failed: this.#failures > 0,
      access: this.#access,
    });
  }

  /** A pass now, or right after the one that is running. Never rejects. */
  sync(): Promise<void> {
    this.#wantsPass = true;
    this.#passes ??= this.#runPasses().finally(() => {
      this.#passes = null;
    });
    return this.#passes;
  }

  /** Called every `ANNOTATION_POLL_MS`; backs off after failures. */
  async poll(): Promise<void> {
    if (this.#pollsToSkip > 0) this.#pollsToSkip -= 1;
    else await this.sync();
  }

  add(annotation: VideoAnnotation): Promise<void> {
    return this.#enqueue({ op: 'put', annotation });
  }

  async remove(id: string): Promise<void> {
    // Sent even for a mark that is still waiting: its put may be on its way.
    const annotation = this.getSnapshot().annotations.find((mark) => mark.id === id);
    if (annotation) await this.#enqueue({ op: 'remove', annotation });
  }

  async resend(id: string): Promise<void> {
    const { rejected, server } = this.#read();
    const refused = rejected.find(({ annotation }) => annotation.id === id);
    const revision = server.find((mark) => mark.id === id)?.revision ?? 0;
    if (refused)
      await this.#enqueue({ op: refused.op, annotation: { ...refused.annotation, revision } });
  }

  discard(id: string): void {
    this.#write(({ rejected }) => ({ rejected: without(rejected, id) }));
  }

  async #enqueue(change: AnnotationChange): Promise<void> {
    const { id } = change.annotation;
    const before = this.#read();
    this.#own.set(id, change);
    this.#write(({ outbox, rejected }) => ({
      outbox: [...without(outbox, id), change],
      rejected: without(rejected, id),
    }));
    try {
      await this.storage.saved(this.key);
    } catch (error) {
      this.#own.delete(id);
      this.#write(({ outbox, rejected }) => ({
        outbox: [...without(outbox, id), ...only(before.outbox, id)],
        rejected: [...without(rejected, id), ...only(before.rejected, id)],
      }));
      throw error;
    }
    void this.sync();
  }

  /** Another window may write in the same moment, before it knows of a change made here. */
  #restoreCrossed(): void {
    if (!this.#isRunning) return;
    const { server, outbox, rejected } = this.#read();
    const crossed = [...this.#own.values()].filter(({ op, annotation: { id } }) => {
      const [waiting] = only(outbox, id);
      if (waiting?.op === op) return false;
      const isOnServer = server.some((mark) => mark.id === id);
      // Another window may have removed the mark before it was saved.
      const isSettled = waiting || only(rejected, id).length > 0 || isOnServer === (op === 'put');
      if (isSettled) this.#own.delete(id);
      return !isSettled;
    });
    if (crossed.length === 0) return;
    const waiting = { server, outbox: [...outbox, ...crossed], rejected };
    this.storage.setItem(this.key, JSON.stringify(waiting));
  }

  #read(): StoredAnnotations {
    return parseStoredAnnotations(readItem(this.storage, this.key));
  }

  /** A stopped store writes nothing: after a sign-out, its key must stay cleared. */
  #write(change: (stored: StoredAnnotations) => Partial<StoredAnnotations>): void {
    if (!this.#isRunning) return;
    const stored = this.#read();
    this.storage.setItem(this.key, JSON.stringify({ ...stored, ...change(stored) }));
    this.reload();
  }

  async #runPasses(): Promise<void> {
    while (this.#wantsPass && this.#isRunning && this.#access !== 'none') {
      this.#wantsPass = false;
      try {
        await this.#pass();
        this.#failures = 0;
      } catch {
        this.#failures += 1;
      }
      this.#pollsToSkip =
        Math.min(MAX_POLLS_BETWEEN_TRIES, 2 ** Math.max(0, this.#failures - 1)) - 1;
      this.reload();
    }
  }

  async #pass(): Promise<void> {
    for (const change of this.#read().outbox) if (this.#isRunning) await this.#send(change);
    if (!this.#isRunning) return;
    try {
      const server = await this.transport.list();
      this.#access = 'open';
      this.#write(() => ({ server }));
    } catch (error) {
      const status = statusOf(error);
      if (status !== 403 && status !== 404) throw error;
      this.#access = status === 404 ? 'none' : 'denied';
    }
  }

  async #send(change: AnnotationChange): Promise<void> {
    const { op, annotation } = change;
    // A removal that replaced this change meanwhile stays in the outbox.
    const settle = (result: (stored: StoredAnnotations) => Partial<StoredAnnotations>) =>
      this.#write((stored) => ({
        ...result(stored),
        outbox: stored.outbox.filter(
          (each) => each.annotation.id !== annotation.id || each.op !== op,
        ),
      }));
    const confirm = (saved = annotation) =>
      settle(({ server }) => ({ server: applied(server, { op, annotation: saved }) }));
    try {
      if (op === 'put') return confirm(await this.transport.put(annotation));
      await this.transport.remove(annotation.id);
      confirm();
    } catch (error) {
      const status = statusOf(error);
      if (!isFinal(status)) throw error;
      if (op === 'remove' && status === 404) return confirm();
      if (op === 'put' && status === 409) {
        // Another window, or an attempt whose response was lost, may have saved this very mark.
        const twin = (await this.transport.list()).find((mark) => isSameMark(mark, annotation));
        if (twin) return confirm(twin);
      }
      const reason = textOrNull(asRecord(asRecord(error).details).reason);
      settle(({ rejected }) => ({
        rejected: [...without(rejected, annotation.id), { op, annotation, status, reason }],
      }));
    }
  }
}

import { createStore } from 'zustand';
import { wordsSince } from './words-in';

export interface DraftState<Value> {
  /** Undefined until the first result has arrived. */
  readonly value: Value | undefined;
  readonly isDirty: boolean;
  /** Why the last save failed. The draft is kept. */
  readonly saveError: unknown;
}

export interface DraftTarget<Value> {
  readonly delayMs: number;
  /** `saved` is what the draft was last in step with, for a target that writes differences. */
  write(value: Value, saved: Value): Promise<unknown>;
  /** Resolves when the queries that feed `receive` show the write, unless the write waits for that. */
  refresh?(): Promise<unknown>;
  /** Called before somebody else's version takes the place of what is shown. */
  overtaken?(shown: Value, stored: Value): void;
  /** Equal for values that would be stored alike. */
  fingerprint(value: Value): string;
}

/** A value that is edited in memory and saved a moment after its last change, one save at a time. */
export class AutosavedDraft<Value> {
  readonly #store = createStore<DraftState<Value>>(() => ({
    value: undefined,
    isDirty: false,
    saveError: null,
  }));
  #saved: Value | undefined;
  #savedAt = 0;
  #discards = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #queue: Promise<unknown> = Promise.resolve();

  constructor(private readonly target: DraftTarget<Value>) {}

  readonly getState = this.#store.getState;
  readonly subscribe = this.#store.subscribe;
  readonly #set = this.#store.setState;

  /** Takes over what is stored, unless that would undo an edit: an unsaved one, or a newer one. */
  receive(stored: Value, readAt: number): void {
    const { value, isDirty } = this.getState();
    if (isDirty || readAt < this.#savedAt) return;
    // The echo of a save keeps its objects, so that nothing is re-rendered.
    const { fingerprint, overtaken } = this.target;
    if (value !== undefined) {
      if (fingerprint(value) === fingerprint(stored)) return;
      overtaken?.(value, stored);
    }
    this.#saved = stored;
    this.#set({ value: stored });
  }

  edit(change: (value: Value) => Value): void {
    const { value } = this.getState();
    if (value === undefined) return;
    this.#set({ value: change(value), isDirty: true });
    clearTimeout(this.#timer);
    // A failure is published as `saveError`.
    this.#timer = setTimeout(() => this.flush().catch(() => {}), this.target.delayMs);
  }

  readonly flush = (): Promise<void> => {
    clearTimeout(this.#timer);
    const discards = this.#discards;
    const save = this.#queue.then(() => (discards === this.#discards ? this.#save() : undefined));
    this.#queue = save.catch(() => {});
    return save;
  };

  /** What is typed and not saved. */
  words = (): string => wordsSince(this.#saved, this.getState().value);

  discard(): void {
    clearTimeout(this.#timer);
    this.#discards += 1;
    this.#set({ value: this.#saved, isDirty: false, saveError: null });
  }

  async #save(): Promise<void> {
    const { value, isDirty } = this.getState();
    if (!isDirty || value === undefined || this.#saved === undefined) return;
    try {
      await this.target.write(value, this.#saved);
    } catch (saveError) {
      this.#set({ saveError });
      throw saveError;
    }
    this.#saved = value;
    this.#savedAt = Date.now();
    await this.target.refresh?.();
    const latest = this.getState();
    this.#set({ isDirty: latest.isDirty && latest.value !== value, saveError: null });
  }
}

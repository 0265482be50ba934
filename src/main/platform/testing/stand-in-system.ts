/*
 * Gives tests in-memory versions of the smaller system services. A call from the application
 * leaves its trace in a list, a field or a counter, or returns what a test has put into a field or
 * queue. Events go the other way: a test calls `click` or `emit`, and the application's listeners
 * run.
 */
import type { Release } from '@shared/core/release';
import type {
  Dialogs,
  MessageBox,
  NotificationOptions,
  Notifications,
  Outside,
  PageStorage,
  Power,
  PowerEvent,
  ProcessMetric,
  Resources,
  SystemMemory,
} from '../desktop';
import { Emitter } from '../emitter';

type Answer<T> = T | ((question: MessageBox) => T);

/** Dialogs that return the results a test has queued, in order, and record their options. */
export class StandInDialogs implements Dialogs {
  readonly messages: MessageBox[] = [];
  readonly alerts: string[] = [];
  readonly fileQuestions: (
    | ({ readonly kind: 'open' } & Parameters<Dialogs['open']>[0])
    | ({ readonly kind: 'save' } & Parameters<Dialogs['save']>[0])
  )[] = [];
  /** Button indexes; an empty list presses the cancel button. */
  readonly answers: Answer<number | Promise<number>>[] = [];
  /** Chosen paths; an empty list, or null, cancels. */
  readonly opened: (readonly string[] | null)[] = [];
  readonly saved: (string | null)[] = [];

  async message(box: MessageBox): Promise<number> {
    this.messages.push(box);
    // Only an empty list falls back to the cancel button: `??` keeps a queued 0, which is the
    // index of the first button.
    const answer = this.answers.shift() ?? box.cancelIndex;
    // A function can choose by the box it is given, and a queued promise keeps the dialog open
    // until the test settles it.
    return typeof answer === 'function' ? answer(box) : answer;
  }

  async alert(message: string, detail: string): Promise<void> {
    // Joined into one string: `alert('Disk full', 'Free some space')` adds `Disk full: Free some
    // space`.
    this.alerts.push(`${message}: ${detail}`);
  }

  async open(options: Parameters<Dialogs['open']>[0]): Promise<readonly string[] | null> {
    this.fileQuestions.push({ kind: 'open', ...options });
    return this.opened.shift() ?? null;
  }

  async save(options: Parameters<Dialogs['save']>[0]): Promise<string | null> {
    this.fileQuestions.push({ kind: 'save', ...options });
    return this.saved.shift() ?? null;
  }
}

export class StandInNotifications implements Notifications {
  supported = true;
  readonly shown: NotificationOptions[] = [];
  badge = 0;
  badgeDescription: string | undefined;

  show(notification: NotificationOptions): void {
    this.shown.push(notification);
  }

  setBadge(count: number, description?: string): void {
    this.badge = count;
    // A call without a description clears the earlier one.
    this.badgeDescription = description;
  }

  /** Clicks the latest notification, or the one at this index. */
  click(index = this.shown.length - 1): void {
    // With nothing shown the default index is -1, which finds no notification, so the click does
    // nothing.
    this.shown[index]?.onClick?.();
  }
}

export class StandInPower implements Power {
  idle = 0;
  readonly #events = new Emitter<Record<PowerEvent, undefined>>();

  on(event: PowerEvent, listener: () => void): Release {
    return this.#events.on(event, listener);
  }

  emit(event: PowerEvent): void {
    this.#events.emit(event, undefined);
  }

  idleSeconds(): number {
    return this.idle;
  }
}

/** Records the call instead of opening anything. */
export class StandInOutside implements Outside {
  readonly addresses: string[] = [];
  readonly folders: string[] = [];
  readonly files: string[] = [];
  /** Makes every call fail with this text. */
  failure: string | null = null;

  async openAddress(url: string): Promise<void> {
    // A failing call rejects and leaves no record, unlike `openFile`, which records the path and
    // returns the failure as its result.
    if (this.failure) throw new Error(this.failure);
    this.addresses.push(url);
  }

  async openFolder(path: string): Promise<void> {
    if (this.failure) throw new Error(this.failure);
    this.folders.push(path);
  }

  async openFile(path: string): Promise<string | null> {
    this.files.push(path);
    return this.failure;
  }

  async openPrivacySettings(): Promise<string | null> {
    return this.failure;
  }
}

export class StandInPageStorage implements PageStorage {
  cleared = 0;
  failure: Error | null = null;

  async clear(): Promise<void> {
    // Thrown before the count goes up, so `cleared` holds only the successful calls.
    if (this.failure) throw this.failure;
    this.cleared += 1;
  }
}

export class StandInResources implements Resources {
  metrics: readonly ProcessMetric[] = [];
  /**
   * One GiB, which is 1,073,741,824 bytes, until a test sets another amount.
   */
  systemMemory: SystemMemory = { freeRamBytes: 2 ** 30 };

  async processes(): Promise<readonly ProcessMetric[]> {
    return this.metrics;
  }

  async memory(): Promise<SystemMemory> {
    return this.systemMemory;
  }
}

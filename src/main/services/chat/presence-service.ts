/*
 * Derives one status from the registered windows and the power events, and posts it to the server.
 * The status is `online` while at least one window is not minimized and neither suspend nor lock
 * is in force, otherwise `away`. Window events, power events and the timer lead to `refresh`,
 * which cancels the request under way before it posts anew. `register` ties the service to the
 * signed-in user and starts the timer; `stop` undoes both when the last window goes or the account
 * changes.
 */
import { type Release, releaseAll } from '@shared/core/release';
import { logger } from '../../logger';
import type { DesktopWindow, Power } from '../../platform/desktop';
import { sdkAuthService } from '../sdk/auth/sdk-auth-service';
import { requestHeaders } from '../sdk/server-call';
import { API_BASE_URL } from '../server-address';
import { chatPath } from './rest/chat-request';

/** The server forgets a presence after twice this time, so `offline` is never sent. */
const HEARTBEAT_MS = 30_000;
const VISIBILITY_EVENTS = ['minimize', 'restore'] as const;

type Status = 'online' | 'away';

interface Session {
  getUserId(): string | null;
  getAccessToken(): Promise<string | null>;
}

/** Tells the server whether the user is at the application: on every change, and as a heartbeat. */
export class ChatPresenceService {
  /**
   * Holds the function that removes each window's listeners, so registering a window twice adds no
   * second set.
   */
  readonly #windows = new Map<DesktopWindow, Release>();
  /** Why nobody can be at the machine. */
  readonly #absences = new Set<'suspend' | 'lock'>();
  #timer: NodeJS.Timeout | undefined;
  #request: AbortController | undefined;
  #actor: string | null = null;
  /**
   * Null after a stop, so the next registration posts even when the status is the same as before.
   */
  #lastStatus: Status | null = null;

  constructor(private readonly session: Session) {}

  followPower(power: Power): Release {
    // The two absences are tracked apart because they overlap: after lock, suspend and resume, the
    // set still holds `lock`.
    const follow = (absence: 'suspend' | 'lock', end: 'resume' | 'unlock') => [
      power.on(absence, () => {
        this.#absences.add(absence);
        this.refresh();
      }),
      power.on(end, () => {
        this.#absences.delete(absence);
        this.refresh();
      }),
    ];
    return releaseAll([...follow('suspend', 'resume'), ...follow('lock', 'unlock')]);
  }

  register(window: DesktopWindow): void {
    const userId = this.session.getUserId();
    if (!userId || window.destroyed) return;
    // Drops the former account's windows and last status; otherwise the new user's first status
    // could equal the old one and go unposted.
    if (this.#actor !== userId) this.stop();
    this.#actor = userId;
    if (!this.#windows.has(window)) {
      const listeners = VISIBILITY_EVENTS.map((event) => window.on(event, () => this.refresh()));
      listeners.push(window.on('closed', () => this.unregister(window)));
      this.#windows.set(window, releaseAll(listeners));
    }
    // A running timer is kept, so a second window does not shift the heartbeat. Unreferenced, it
    // does not keep the process alive.
    this.#timer ??= setInterval(() => this.refresh(true), HEARTBEAT_MS).unref();
    this.refresh();
  }

  unregister(window: DesktopWindow): void {
    this.#windows.get(window)?.();
    this.#windows.delete(window);
    if (this.#windows.size === 0) this.stop();
    else this.refresh();
  }

  /** Posts the status if it has changed, or in any case with `force`. */
  refresh(force = false): void {
    if (!this.#isActorSignedIn()) {
      this.stop();
      return;
    }
    const isShown = [...this.#windows.keys()].some((window) => !window.minimized);
    const status = isShown && this.#absences.size === 0 ? 'online' : 'away';
    if (!force && status === this.#lastStatus) return;
    // Set before the post has succeeded, so a failed post waits for the next change or heartbeat.
    this.#lastStatus = status;
    this.#request?.abort();
    this.#request = new AbortController();
    const { signal } = this.#request;
    this.#post(status, signal).catch((error) => {
      if (!signal.aborted) logger.debug('[ChatPresence] Heartbeat unavailable:', error);
    });
  }

  stop(): void {
    this.#request?.abort();
    clearInterval(this.#timer);
    this.#timer = undefined;
    for (const release of this.#windows.values()) release();
    this.#windows.clear();
    this.#actor = null;
    this.#lastStatus = null;
  }

  #isActorSignedIn(): boolean {
    return this.#actor !== null && this.#actor === this.session.getUserId();
  }

  /** Not through the REST client: a newer status must be able to cancel this one. */
  async #post(status: Status, signal: AbortSignal): Promise<void> {
    const token = await this.session.getAccessToken();
    // While the token was awaited, a newer status, a stop or a change of account may have
    // overtaken this post.
    if (!token || signal.aborted || !this.#isActorSignedIn()) return;
    const response = await fetch(API_BASE_URL + chatPath`/presence`, {
      method: 'POST',
      headers: requestHeaders(token),
      body: JSON.stringify({ status, platform: 'desktop' }),
      signal,
    });
    if (!response.ok) throw new Error(`Presence heartbeat failed: ${response.status}`);
  }
}

export const chatPresenceService = new ChatPresenceService(sdkAuthService);

import type { ChatPlace } from '@shared/bridge/members/chat';
import { type Release, releaseAll } from '@shared/core/release';
import type { DesktopWindow } from '../../platform/desktop';
import { type SendEvent, sendEvent } from '../broadcast';
import { chatPresenceService } from '../chat/presence-service';

interface Attachment {
  readonly release: Release;
  /** Held by the page's chat runtime while it runs. */
  lease?: string;
  /** To be opened as soon as that runtime starts. */
  pendingNavigation?: ChatPlace;
}

/** The windows that receive realtime events, and what their chat runtimes have reported. */
export class AttachedWindows {
  readonly #attached = new Map<DesktopWindow, Attachment>();
  /** A page may report its tab before it has registered. */
  readonly #chatTabActive = new Set<DesktopWindow>();

  readonly send: SendEvent = (name, ...args) => {
    for (const { page } of this.all()) sendEvent(page, name, ...args);
  };

  all(): DesktopWindow[] {
    return [...this.#attached.keys()].filter(({ destroyed }) => !destroyed);
  }

  attach(window: DesktopWindow): void {
    if (window.destroyed) return;
    if (!this.#attached.has(window)) {
      const detach = () => this.detach(window);
      const release = releaseAll([
        window.on('closed', detach),
        window.page.on('destroyed', detach),
        window.page.on('process-gone', detach),
      ]);
      this.#attached.set(window, { release });
    }
    chatPresenceService.register(window);
  }

  detach(window: DesktopWindow): void {
    this.#attached.get(window)?.release();
    this.#attached.delete(window);
    this.#chatTabActive.delete(window);
    chatPresenceService.unregister(window);
  }

  clear(): void {
    for (const window of this.#attached.keys()) this.detach(window);
    this.#chatTabActive.clear();
  }

  registerRuntime(window: DesktopWindow, lease: string): void {
    this.attach(window);
    const attachment = this.#attached.get(window);
    if (!attachment) return;
    const { release, pendingNavigation } = attachment;
    this.#attached.set(window, { release, lease });
    if (pendingNavigation) this.openConversation(window, pendingNavigation);
  }

  /** A reloaded page may register before its predecessor's release arrives, hence the lease. */
  unregisterRuntime(window: DesktopWindow, lease: string): void {
    const attachment = this.#attached.get(window);
    if (attachment?.lease !== lease) return;
    attachment.lease = undefined;
    this.#chatTabActive.delete(window);
  }

  setChatTabActive(window: DesktopWindow, isActive: boolean): void {
    if (isActive) this.#chatTabActive.add(window);
    else this.#chatTabActive.delete(window);
  }

  isChatInView(): boolean {
    return this.all().some((window) => window.focused && this.#chatTabActive.has(window));
  }

  /** Waits for the page's chat runtime if that isn't listening yet. */
  openConversation(window: DesktopWindow, place: ChatPlace): void {
    this.attach(window);
    const attachment = this.#attached.get(window);
    if (attachment?.lease) sendEvent(window.page, 'onChatNotificationNavigate', place);
    else if (attachment) attachment.pendingNavigation = place;
  }
}

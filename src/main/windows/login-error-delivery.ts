/*
 * Passes a sign-in error to the page of the attached window, whichever comes first, the error or
 * the page. A window is attached, then reports itself ready with a function to send by; at most
 * one error waits in between.
 */
import type { MagicLinkErrorPayload } from '@shared/bridge/members/session';

/** Holds the reason why a session ended until the sign-in page can show it. */
export class LoginErrorDelivery {
  private windowId: number | null = null;
  private pending: MagicLinkErrorPayload | null = null;
  private send: ((payload: MagicLinkErrorPayload) => void) | null = null;

  /**
   * Starts afresh for another window: an error still waiting for the previous one is dropped, and
   * so is its sender.
   */
  attach(windowId: number | null): void {
    this.windowId = windowId;
    this.pending = null;
    this.send = null;
  }

  detach(windowId: number): void {
    // A window that closes late must not disconnect its successor.
    if (windowId === this.windowId) this.attach(null);
  }

  ready(windowId: number, send: (payload: MagicLinkErrorPayload) => void): void {
    if (windowId !== this.windowId) return;
    this.send = send;
    this.deliver();
  }

  report(payload: MagicLinkErrorPayload): void {
    this.pending = payload;
    this.deliver();
  }

  private deliver(): void {
    if (!this.pending || !this.send) return;
    this.send(this.pending);
    // Cleared after sending, so a page that reports ready again doesn't get the same error twice.
    this.pending = null;
  }
}

export const loginErrorDelivery = new LoginErrorDelivery();

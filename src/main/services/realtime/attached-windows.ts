import type { Release } from '@shared/core/release';
import type { DesktopWindow } from '../../platform/desktop';

/** The windows that receive realtime events, in the order in which they came. */
export class AttachedWindows {
  private readonly releases = new Map<DesktopWindow, Release>();

  constructor(private readonly onDetach: (window: DesktopWindow) => void) {}

  attach(window: DesktopWindow): void {
    if (window.destroyed || this.releases.has(window)) return;
    const detach = () => this.detach(window);
    const listeners = [
      window.on('closed', detach),
      window.page.on('destroyed', detach),
      window.page.on('process-gone', detach),
    ];
    this.releases.set(window, () => {
      for (const release of listeners) release();
    });
  }

  detach(window: DesktopWindow): void {
    this.releases.get(window)?.();
    this.releases.delete(window);
    this.onDetach(window);
  }

  send(event: string, payload?: unknown): void {
    for (const window of this.releases.keys()) window.page.send(event, payload);
  }

  clear(): void {
    for (const window of [...this.releases.keys()]) this.detach(window);
  }
}

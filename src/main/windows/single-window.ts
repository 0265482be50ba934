import { desktop } from '../platform/current';
import type { DesktopWindow, WindowPage } from '../platform/desktop';
import { bringForward } from './bring-forward';

/** A singleton window, however many callers request it at the same time. */
export class SingleWindow {
  #window: DesktopWindow | null = null;
  #opening: Promise<void> | null = null;

  /** `create` prepares the window; its page is loaded here. */
  constructor(
    private readonly page: WindowPage,
    private readonly create: () => Promise<DesktopWindow>,
  ) {}

  get ref(): DesktopWindow | null {
    return this.#window && !this.#window.destroyed ? this.#window : null;
  }

  /** The window while its page is still loading. */
  get opening(): DesktopWindow | null {
    return this.#opening && this.ref;
  }

  /** Brings the window forward, or opens it. */
  show(): Promise<void> {
    if (this.#opening) return this.#opening;
    if (this.ref) return bringForward(this.ref);
    this.#opening = this.#open().finally(() => {
      this.#opening = null;
    });
    return this.#opening;
  }

  async #open(): Promise<void> {
    // At the start, the browser takes longer than everything else that a window needs.
    await desktop().app.ready();
    const window = await this.create();
    this.#window = window;
    try {
      await window.load(this.page);
    } catch (error) {
      window.destroy();
      throw error;
    }
  }
}

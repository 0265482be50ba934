const SHOWN_MS = 6_000;
const FADE_MS = 400;

/** The one place for errors and good news above the form. */
export class MessageSlot {
  private timer = 0;

  constructor(
    private readonly error: HTMLElement,
    private readonly success: HTMLElement,
  ) {}

  showError(text: string): void {
    this.show(this.error, text);
  }

  /** For what happened while nobody was there to read it: it stays until somebody types. */
  keepError(text: string): void {
    this.show(this.error, text);
    window.clearTimeout(this.timer);
    document.addEventListener('input', this.hide, { once: true });
  }

  showSuccess(text: string): void {
    this.show(this.success, text);
  }

  readonly hide = (): void => {
    window.clearTimeout(this.timer);
    document.removeEventListener('input', this.hide);
    for (const element of [this.error, this.success]) {
      element.hidden = true;
      element.textContent = '';
      element.classList.remove('leaving');
    }
  };

  private show(element: HTMLElement, text: string): void {
    this.hide();
    element.textContent = text;
    element.hidden = false;
    this.timer = window.setTimeout(() => {
      element.classList.add('leaving');
      this.timer = window.setTimeout(() => this.hide(), FADE_MS);
    }, SHOWN_MS);
  }
}

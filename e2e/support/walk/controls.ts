// What the walk over the controls reads from the page.
import type { Locator, Page } from 'playwright-core';

export interface Control {
  readonly name: string;
  /** The same for that control in every row of a list, or in every card of its kind. */
  readonly shape: string;
  readonly kind: 'number' | 'text' | 'tab' | 'toggle' | 'button' | 'disabled';
  /** Pressing it again need not change anything. */
  readonly isChosen: boolean;
  /** Something says more about it than its name. */
  readonly isExplained: boolean;
}

/** What a press can change besides the content of the page. */
export interface Place {
  readonly tab: string;
  readonly layers: number;
  /** The element with the focus, `nothing` without one. */
  readonly focus: string;
  readonly isFocusInLayer: boolean;
  readonly isFocusOnControl: boolean;
}

/** The control that is being tried. */
export const controlIn = (page: Page): Locator => page.locator('[data-tried]');

/** The controls of the dialog on top, or else of the given part, in the order of the document. */
export const controlsIn = (page: Page, part: string): Promise<Control[]> =>
  page.evaluate((part) => {
    const CONTROLS =
      'button, a[href], summary, input, textarea, [role="button"], [contenteditable="true"]';
    const CHOSEN =
      '[aria-pressed="true"], [aria-checked="true"], [aria-selected="true"], [aria-current], :checked';
    const DISABLED = ':disabled, [aria-disabled="true"]';
    const SEALED = '[readonly], [inert] *, [aria-hidden="true"] *';
    const TYPED = ['text', 'search', 'email', 'tel', 'url', 'password'];

    const textOf = ({ textContent }: Node) => textContent?.replace(/\s+/g, ' ').trim();
    const nameOf = (element: HTMLElement) => {
      const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;
      const name =
        element.getAttribute('aria-label') ||
        (isField && [...(element.labels ?? [])].map(textOf).join(' ')) ||
        textOf(element) ||
        element.title ||
        element.getAttribute('placeholder') ||
        '';
      return name.slice(0, 50);
    };
    const kindOf = (element: HTMLElement): Control['kind'] | null => {
      if (element.matches(DISABLED)) {
        // One that waits for the empty field beside it says enough.
        const isSubmit = [...(element.closest('form')?.elements ?? [])].some(
          (field) => field.matches('input, textarea') && Reflect.get(field, 'value') === '',
        );
        return element.matches('button:not([role], [aria-haspopup])') && !isSubmit
          ? 'disabled'
          : null;
      }
      if (element instanceof HTMLInputElement) {
        if (element.matches('[type=number], [inputmode=decimal], [inputmode=numeric]'))
          return 'number';
        const isChoice = element.role === 'combobox' && !element.ariaAutoComplete;
        if (TYPED.includes(element.type)) return isChoice ? 'button' : 'text';
        return ['checkbox', 'radio'].includes(element.type) ? 'toggle' : null;
      }
      if (element.matches('textarea, [contenteditable]')) return 'text';
      if (element.role === 'tab') return 'tab';
      return element.role === 'switch' || element.role === 'checkbox' ? 'toggle' : 'button';
    };

    const dialogs = document.querySelectorAll('[data-shared-dialog-surface]');
    const parts = [...document.querySelectorAll(part)];
    const scope = [...dialogs].at(-1) ?? parts.find((each) => each.checkVisibility());
    const shapeOf = (element: Element) => {
      // The buttons of one row differ in their glyphs alone.
      const path = [element.querySelector('.icon')?.className];
      for (let at: Element | null = element; at && at !== scope; at = at.parentElement)
        path.push(`${at.localName}.${[...at.classList].join('.')}`);
      return path.join('<');
    };

    Reflect.set(window, 'foundControls', []);
    return [...(scope?.querySelectorAll<HTMLElement>(CONTROLS) ?? [])].flatMap((element) => {
      const kind = kindOf(element);
      const isShown = element.checkVisibility({ visibilityProperty: true });
      if (!kind || !isShown || element.matches(SEALED)) return [];
      Reflect.get(window, 'foundControls').push(element);
      const shape = `${kind} ${shapeOf(element)}`;
      const name = nameOf(element);
      const isExplained =
        element.title.replace(name, '') !== '' || element.hasAttribute('aria-describedby');
      return [{ name, shape, kind, isChosen: element.matches(CHOSEN), isExplained }];
    });
  }, part);

/** Makes one of the controls that were just found the one to be tried. */
export const pick = (page: Page, index: number): Promise<void> =>
  page.evaluate((index) => {
    for (const last of document.querySelectorAll('[data-tried]'))
      last.removeAttribute('data-tried');
    Reflect.get(window, 'foundControls')[index].dataset.tried = '';
  }, index);

/** What stands in the fields of the page, but for those that only search. */
export const textsIn = (page: Page): Promise<string[]> =>
  page
    .locator(
      'main :is(input:not([type=password]), textarea, [contenteditable="true"]):not([role="search"] *)',
    )
    .evaluateAll((fields) =>
      fields.map((field) =>
        field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
          ? field.value
          : (field.textContent ?? ''),
      ),
    );

export const placeIn = (page: Page): Promise<Place> =>
  page.evaluate(() => {
    const LAYERS = '[role$="dialog"], [role="menu"], [role="listbox"]';
    const layers = [...document.querySelectorAll(LAYERS)].filter((each) => each.checkVisibility());
    const focused = document.activeElement;
    const hasFocus = focused && focused !== document.body && focused.checkVisibility();
    // The focus stays in the field of a list from which one chooses with the arrow keys.
    const list = document.getElementById(focused?.getAttribute('aria-controls') ?? '');
    return {
      tab: document.querySelector('[data-tab-id][aria-selected="true"]')?.id ?? '',
      layers: layers.length,
      focus: hasFocus
        ? `<${focused.localName} ${focused.ariaLabel ?? focused.textContent}>`
        : 'nothing',
      isFocusInLayer: layers.some((each) => each === list || each.contains(focused)),
      isFocusOnControl: focused?.matches('[data-tried]') ?? false,
    };
  });

/** Counts from now on what changes on the screen, but for a tooltip. */
export const watchChanges = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const isTip = (node: Node) => node instanceof Element && node.closest('[role="tooltip"]');
    const count = () => Reflect.set(window, 'seenChanges', Reflect.get(window, 'seenChanges') + 1);
    Reflect.get(window, 'changeObserver')?.disconnect();
    const observer = new MutationObserver((changes) => {
      for (const { target, addedNodes, removedNodes, attributeName } of changes)
        if (attributeName !== 'aria-describedby')
          if (![target, ...addedNodes, ...removedNodes].some(isTip)) count();
    });
    const everything = { subtree: true, childList: true, characterData: true, attributes: true };
    observer.observe(document, everything);
    for (const event of ['scroll', 'input', 'focusin'])
      document.addEventListener(event, count, { capture: true, once: true });
    Object.assign(window, { seenChanges: 0, changeObserver: observer });
  });

export const hasChanged = (page: Page): Promise<boolean> =>
  page.evaluate(() => Reflect.get(window, 'seenChanges') > 0);

export const noticesIn = (page: Page): Locator => page.locator('[data-sonner-toast]');

/** Puts the notices away. One that is still there would not show that it comes again. */
export async function clearNotices(page: Page): Promise<void> {
  await page
    .locator('[data-sonner-toast] [data-close-button]')
    .evaluateAll((buttons: HTMLElement[]) => buttons.map((button) => button.click()));
  await noticesIn(page).first().waitFor({ state: 'detached' });
}

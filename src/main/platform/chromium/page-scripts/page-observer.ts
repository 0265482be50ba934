import type { PresenceNotice } from './user-presence';

/** Page and user events that the browser doesn't report. */
export type PageNotice =
  | PresenceNotice
  | { readonly kind: 'window'; readonly focused: boolean }
  | { readonly kind: 'new-window'; readonly url: string }
  | { readonly kind: 'navigation'; readonly url: string }
  | { readonly kind: 'color-scheme'; readonly scheme: string }
  | { readonly kind: 'keys'; readonly chord: string }
  | {
      readonly kind: 'context-menu';
      readonly x: number;
      readonly y: number;
      readonly selectedText: string;
      readonly editable: boolean;
      readonly canUndo: boolean;
      readonly canRedo: boolean;
    };

/**
 * Runs in the bridge's world, beside the page; it is sent there as text, so it uses nothing
 * from outside itself. `notify` is the name of the function that reaches the main process.
 */
export function observePage(notify: string): void {
  const tell = (notice: PageNotice) => Reflect.get(globalThis, notify)(JSON.stringify(notice));
  const tellWindow = () => tell({ kind: 'window', focused: document.hasFocus() });

  for (const event of ['focus', 'blur', 'resize']) addEventListener(event, tellWindow);
  document.addEventListener('visibilitychange', tellWindow);

  // No event fires when a window was moved.
  let place = '';
  setInterval(() => {
    const now = `${screenX},${screenY}`;
    if (place && now !== place) tellWindow();
    place = now;
  }, 500);

  function refuseBrowserAction(event: Event): boolean {
    if (event.defaultPrevented) return false;
    event.preventDefault();
    return true;
  }

  function followLink(event: MouseEvent): void {
    const link = event
      .composedPath()
      .find((node): node is HTMLAnchorElement => node instanceof HTMLAnchorElement && !!node.href);
    if (!link || link.download || event.button === 2) return;
    const newWindow =
      event.button === 1 ||
      event.ctrlKey ||
      event.metaKey ||
      event.shiftKey ||
      (link.target !== '' && link.target !== '_self');
    if (newWindow && refuseBrowserAction(event)) tell({ kind: 'new-window', url: link.href });
  }
  addEventListener('click', followLink);
  addEventListener('auxclick', followLink);

  // Links that make no request we could intercept: mail, other programs, generated documents.
  navigation.addEventListener('navigate', (event) => {
    const { url } = event.destination;
    if (/^https?:/.test(url) || event.downloadRequest !== null || !event.cancelable) return;
    event.preventDefault();
    tell({ kind: 'navigation', url });
  });

  addEventListener('contextmenu', (event) => {
    if (!refuseBrowserAction(event)) return;
    const [target] = event.composedPath();
    const field = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
    tell({
      kind: 'context-menu',
      x: event.clientX,
      y: event.clientY,
      // That of a field as well, also of one for numbers, which has no `selectionStart`.
      selectedText: String(getSelection()),
      editable: field
        ? !target.readOnly && !target.disabled
        : target instanceof HTMLElement && target.isContentEditable,
      canUndo: document.queryCommandEnabled('undo'),
      canRedo: document.queryCommandEnabled('redo'),
    });
  });

  // A file that is dropped outside a drop zone would open in a window of the browser.
  function refuseFiles(event: DragEvent): void {
    const [target] = event.composedPath();
    const takesFiles = target instanceof HTMLInputElement && target.type === 'file';
    const { dataTransfer } = event;
    if (takesFiles || !dataTransfer?.types.includes('Files') || !refuseBrowserAction(event)) return;
    dataTransfer.dropEffect = 'none';
  }
  addEventListener('dragover', refuseFiles);
  addEventListener('drop', refuseFiles);

  function tellChord({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): void {
    if ((ctrlKey || metaKey) && !altKey && shiftKey && key.length === 1)
      tell({ kind: 'keys', chord: `CommandOrControl+Shift+${key.toUpperCase()}` });
  }
  addEventListener('keydown', tellChord, true);

  // Reported in advance: a page that has crashed or hangs can't be asked how its dialog should
  // look.
  addEventListener('load', () => {
    const root = document.documentElement;
    const tellScheme = () =>
      tell({ kind: 'color-scheme', scheme: getComputedStyle(root).colorScheme });
    new MutationObserver(tellScheme).observe(root, { attributeFilter: ['class'] });
    tellScheme();
  });
}

/** In the page's own world: a new window opened by script is handled like a link. */
export function openWindowsAsLinks(): void {
  window.open = (url) => {
    const link = document.createElement('a');
    link.href = String(url ?? 'about:blank');
    link.target = '_blank';
    link.rel = 'noopener';
    document.documentElement.append(link);
    link.click();
    link.remove();
    return null;
  };
}

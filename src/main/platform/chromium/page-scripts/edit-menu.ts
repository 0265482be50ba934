/*
 * Builds a menu in a closed shadow root on an element that covers the viewport, and resolves to
 * the index of the chosen entry or to null. A click on an entry, Escape, Tab, a press outside the
 * menu and the window's loss of focus all end in `finish`, which removes the menu and gives the
 * focus back before it resolves. The arrow keys move the focus among the enabled entries.
 */
import type { MenuItem } from '../../desktop';

/**
 * A small menu over the page, drawn where the page can neither see nor style it. Runs in the
 * bridge's world; sent there as text, so it uses nothing from outside itself.
 */
export function showMenu(
  entries: readonly (MenuItem | 'separator')[],
  at: { readonly x: number; readonly y: number },
): Promise<number | null> {
  const host = document.createElement('div');
  const shadow = host.attachShadow({ mode: 'closed' });
  const style = new CSSStyleSheet();
  style.replaceSync(`
    :host { all: initial; position: fixed; inset: 0; z-index: 2147483647; color-scheme: inherit; }
    menu {
      position: absolute; margin: 0; padding: 4px; min-width: 180px; list-style: none;
      font: 13px/1 system-ui, sans-serif; border-radius: 8px;
      color: light-dark(#1a222a, #f0f2f4); background: light-dark(#fcfcfd, #23282d);
      outline: none; border: 1px solid light-dark(#d3d9df, #30373e); box-shadow: 0 8px 24px rgb(0 0 0 / 0.3);
    }
    button {
      all: unset; display: block; box-sizing: border-box; width: 100%; padding: 8px 12px;
      border-radius: 5px; cursor: default;
    }
    button:focus { background: light-dark(#e8ecf0, #363d44); }
    button:disabled { opacity: 0.45; }
    hr { border: 0; margin: 4px 8px; border-top: 1px solid light-dark(#d3d9df, #30373e); }
  `);
  shadow.adoptedStyleSheets = [style];
  const menu = document.createElement('menu');
  menu.setAttribute('role', 'menu');
  shadow.append(menu);

  return new Promise((resolve) => {
    const before = document.activeElement;
    const finish = (choice: number | null) => {
      // Left in place, it would outlive the menu and pull the focus back to `before` at a later
      // blur.
      removeEventListener('blur', cancel);
      host.remove();
      // Where the text cursor was, the chosen action will work.
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
      resolve(choice);
    };
    const cancel = () => finish(null);

    for (const [index, entry] of entries.entries()) {
      if (entry === 'separator') {
        menu.append(document.createElement('hr'));
        continue;
      }
      const button = document.createElement('button');
      button.textContent = entry.label;
      button.disabled = !entry.enabled;
      button.setAttribute('role', 'menuitem');
      button.addEventListener('pointerenter', () => button.focus());
      // Separators count in the index: in [entry, separator, entry] the last one resolves to 2.
      button.addEventListener('click', () => finish(index));
      menu.append(button);
    }

    const choices = [...menu.querySelectorAll('button')].filter(({ disabled }) => !disabled);
    const step = (by: number) => {
      const current = choices.findIndex((choice) => choice.matches(':focus'));
      // With three choices and none focused, down gives -1 + 1 = 0 and up gives 2. Up from the
      // first gives -1, which `at` takes as the last; down from the last gives 3 % 3 = 0. Without
      // choices the index is NaN and nothing gets the focus.
      const next = current < 0 && by < 0 ? choices.length - 1 : current + by;
      choices.at(next % choices.length)?.focus();
    };
    host.addEventListener('keydown', (event) => {
      event.stopPropagation();
      if (event.key === 'ArrowDown') step(1);
      else if (event.key === 'ArrowUp') step(-1);
      else if (event.key === 'Escape' || event.key === 'Tab') cancel();
      else return;
      // Other keys have returned by now and keep their default, so Enter and Space still press the
      // focused button.
      event.preventDefault();
    });
    host.addEventListener('pointerdown', cancel);
    // Otherwise a press on an entry would bubble to the host and remove the menu before its click.
    menu.addEventListener('pointerdown', (event) => event.stopPropagation());
    host.addEventListener('contextmenu', (event) => event.preventDefault());
    addEventListener('blur', cancel);

    document.documentElement.append(host);
    // The menu has a size only once it is in the document, so it is placed after that.
    const { width, height } = menu.getBoundingClientRect();
    // In a window 800 wide, a menu of 180 asked for at 700 moves to 620. If the window is narrower
    // than the menu, 0 keeps its left edge in view.
    menu.style.left = `${Math.max(0, Math.min(at.x, innerWidth - width))}px`;
    menu.style.top = `${Math.max(0, Math.min(at.y, innerHeight - height))}px`;
    // Makes the menu focusable by script, so that keys reach the host before an entry is focused.
    menu.tabIndex = -1;
    menu.focus();
  });
}

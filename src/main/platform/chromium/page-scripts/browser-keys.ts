// Scripts that keep the browser's own commands out of the application's windows. They are sent
// into frames as text: each uses nothing from outside itself.

/** Cancels a browser shortcut in the capture phase, before anything can stop its propagation. */
export function refuseBrowserKeys(allowsDeveloperKeys: boolean, isMac: boolean): void {
  // Editing and zooming stay, and on a Mac what ends, hides or shrinks every application.
  const kept = (event: KeyboardEvent) =>
    event.shiftKey ? 'vz+' : `acvxyz0+-=${isMac ? 'qhm' : ''}`;
  const refuse = (event: KeyboardEvent) => {
    // Greek has no C: like the browser itself, this then goes by the key's place.
    const typed = event.key > '~' && event.code.startsWith('Key') ? event.code.slice(3) : event.key;
    const key = typed.length === 1 ? typed.toLowerCase() : typed;
    // With Alt, this is AltGr, which types characters.
    const command = (isMac ? event.metaKey : event.ctrlKey) && !event.altKey;
    const developer = allowsDeveloperKeys && (key === 'F12' || (event.shiftKey && key === 'i'));
    const browsers =
      (command && (key.length === 1 ? !kept(event).includes(key) : key === 'F4')) ||
      (event.shiftKey && (key === 'Escape' || (command && key === 'Delete'))) ||
      // On a Mac these move by words.
      (event.altKey && !isMac && ['ArrowLeft', 'ArrowRight', 'Home'].includes(key)) ||
      // With Shift, F10 opens the context menu, for which many keyboards have no other key.
      (key === 'F10' && !event.shiftKey) ||
      /^(F[135-7]|F12|Browser.+)$/.test(key);
    if (browsers && !developer) event.preventDefault();
  };
  addEventListener('keydown', refuse, true);
}

/**
 * In the page's own world. Its listeners read `defaultPrevented` as "somebody handled this", so
 * while the event travels it reflects only their own calls.
 */
export function hideKeyRefusals(): void {
  const hide = (event: KeyboardEvent) => {
    if (!event.defaultPrevented) return;
    let handled = false;
    Object.defineProperties(event, {
      defaultPrevented: { get: () => handled || event.eventPhase === Event.NONE },
      preventDefault: {
        value: () => {
          handled = true;
        },
      },
    });
  };
  addEventListener('keydown', hide, true);
}

export function refuseBrowserMenu(): void {
  addEventListener('contextmenu', (event) => event.preventDefault(), true);
}

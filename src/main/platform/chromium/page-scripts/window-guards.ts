// Small scripts that run beside a page. They are sent there as text: each uses nothing from
// outside itself.

/** Asks a page whether it allows its window to close, without the browser's own prompt. */
export function refusesUnload(): boolean {
  const event = document.createEvent('BeforeUnloadEvent');
  event.initEvent('beforeunload', false, true);
  const prevented = !dispatchEvent(event);
  return prevented || (event instanceof BeforeUnloadEvent && event.returnValue !== '');
}

/**
 * Stops navigations that make no request: a foreign page opens no other program and no page of its
 * own.
 */
export function stayOnTheWeb(): void {
  if (window !== top) return;
  navigation.addEventListener('navigate', (event) => {
    if (!/^https?:/.test(event.destination.url)) event.preventDefault();
  });
}

export function setTitle(title: string, keepsOwn: boolean): void {
  if (!keepsOwn || !document.title) document.title = title;
}

/**
 * Runs in the page. Times a screen from the next click or request for a tab until its last change
 * is laid out. It is at rest when nothing has changed for a while and no loading sign is in view.
 * Complete content that is shown with its time, while newer figures are computed, counts as it is.
 */
export function watchOpening(selector: string) {
  const REST_MS = 200;
  const GIVE_UP_MS = 120_000;
  const LOADING = '.animate-spin, .animate-pulse, [aria-busy="true"]';
  const REFRESHING = '[data-refreshing]';
  let start = Number.NaN;
  let changed = performance.now();
  let isComplete = false;
  const begin = () => {
    start = performance.now();
  };
  addEventListener('click', begin, { capture: true, once: true });
  const stopListening = window.desktopApi?.onTabOpen(begin);
  const isPicture = (node: Node) => [...node.childNodes].some(({ nodeName }) => nodeName === 'IMG');
  const observer = new MutationObserver((changes) => {
    const screen = document.querySelector(selector);
    // Pictures come from the server, into a place that is kept for them.
    const isConcerned = ({ target }: MutationRecord) =>
      target.contains(screen) || (screen?.contains(target) && !isPicture(target));
    if (!changes.some(isConcerned) || !screen?.clientHeight) return;
    if (!isComplete) changed = performance.now();
    isComplete = screen.querySelector(REFRESHING) !== null && !isLoading(screen);
  });
  observer.observe(document, { childList: true, characterData: true, subtree: true });

  const isInView = (sign: Element) =>
    sign.checkVisibility() && sign.getBoundingClientRect().top < innerHeight;
  const isLoading = (screen: Element) => [...screen.querySelectorAll(LOADING)].some(isInView);
  function isAtRest(): boolean {
    const screen = document.querySelector(selector);
    return screen !== null && performance.now() - changed >= REST_MS && !isLoading(screen);
  }

  return {
    async rest(): Promise<void> {
      do {
        if (performance.now() - start > GIVE_UP_MS) throw new Error(`${selector} keeps loading`);
        await new Promise((resolve) => setTimeout(resolve, REST_MS / 4));
      } while (!isAtRest());
    },
    end() {
      observer.disconnect();
      stopListening?.();
      removeEventListener('click', begin, { capture: true });
      if (Number.isNaN(start)) throw new Error(`Nothing has opened ${selector}`);
      const failure = document.querySelector(`${selector} [role="alert"]`)?.textContent;
      return { time: changed - start, failure };
    },
  };
}

export interface OpeningTimes {
  /** Until all that the mirror holds is shown. */
  readonly time: number;
  /** Until nothing that is in view changes any more. */
  readonly inView: number;
  /** Until the parts are complete that only the server has; absent for a screen without any. */
  readonly fromServer: number | undefined;
}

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
  /** Their values never reach the mirror, so they are timed apart from the rest of the screen. */
  const FROM_SERVER = ['Time asleep', 'Longevity', 'Analyses', 'Goal completion']
    .map((name) => `[title="${name}"], [aria-label="${name}"]`)
    .join();
  const watchedSince = performance.now();
  let start = Number.NaN;
  let changed = watchedSince;
  let changedByServer: number | undefined;
  let isComplete = false;
  const begin = () => {
    start = performance.now();
    changedByServer = undefined;
    requestAnimationFrame(noteShown);
  };
  addEventListener('click', begin, { capture: true, once: true });
  const stopListening = window.desktopApi?.onTabOpen(begin);
  const isPicture = (node: Node) => [...node.childNodes].some(({ nodeName }) => nodeName === 'IMG');
  const isFromServer = (node: Node) => elementOf(node)?.closest(FROM_SERVER) != null;
  let frame = 0;
  let isOwnChange = false;
  let changedInView = Number.NaN;
  let isShown = false;
  /** Since the last frame. */
  const changedNodes = new Set<Node>();
  const observer = new MutationObserver((changes) => {
    const screen = document.querySelector(selector);
    // Pictures come from the server, into a place that is kept for them.
    const isConcerned = ({ target }: MutationRecord) =>
      target.contains(screen) || (screen?.contains(target) && !isPicture(target));
    const concerned = changes.filter(isConcerned);
    const own = concerned.filter(({ target }) => !isFromServer(target));
    isOwnChange ||= own.length > 0;
    for (const { target, addedNodes } of own)
      for (const node of addedNodes.length > 0 ? addedNodes : [target]) changedNodes.add(node);
    // Laid out with its frame: a layout after each change would slow down what is measured.
    if (concerned.length > 0) frame ||= requestAnimationFrame(note);
  });
  /** A page that was drawn ahead appears without any change of its nodes. */
  function noteShown(): void {
    const screen = document.querySelector(selector);
    if (screen?.checkVisibility() && screen.clientHeight) {
      isShown = true;
      changed = performance.now();
      changedInView = changed;
    } else requestAnimationFrame(noteShown);
  }
  function note(): void {
    const isOwn = isOwnChange;
    frame = 0;
    isOwnChange = false;
    const screen = document.querySelector(selector);
    if (!screen?.clientHeight) return;
    // A page that is drawn ahead, beside the screen, isn't part of it.
    const visible = [...changedNodes].filter(isVisible);
    changedNodes.clear();
    if (isOwn && visible.length === 0) return;
    if (!isComplete && visible.some(isNodeInView)) changedInView = performance.now();
    if (!isOwn) changedByServer = performance.now();
    else if (!isComplete) changed = performance.now();
    isComplete = screen.querySelector(REFRESHING) !== null && !isLoading(screen);
  }
  const elementOf = (node: Node) => (node instanceof Element ? node : node.parentElement);
  function isVisible(node: Node): boolean {
    const element = elementOf(node);
    // The frame of a hidden page counts as visible by itself: only its content is not.
    return Boolean(element?.checkVisibility() && !element.closest('[hidden]'));
  }
  function isNodeInView(node: Node): boolean {
    const place = elementOf(node)?.getBoundingClientRect();
    return place !== undefined && place.height > 0 && place.top < innerHeight && place.bottom > 0;
  }
  observer.observe(document, { childList: true, characterData: true, subtree: true });

  const isInView = (sign: Element) =>
    sign.checkVisibility() && sign.getBoundingClientRect().top < innerHeight;
  const isLoading = (screen: Element) => [...screen.querySelectorAll(LOADING)].some(isInView);
  function isAtRest(): boolean {
    const screen = document.querySelector(selector);
    const last = Math.max(changed, changedByServer ?? 0);
    return (
      isShown &&
      screen !== null &&
      !frame &&
      performance.now() - last >= REST_MS &&
      !isLoading(screen)
    );
  }

  return {
    async rest(): Promise<void> {
      do {
        // Not since `start`, which stays unknown when the request for the tab was lost.
        if (performance.now() - watchedSince > GIVE_UP_MS)
          throw new Error(`${selector} never opened, or keeps loading`);
        await new Promise((resolve) => setTimeout(resolve, REST_MS / 4));
      } while (!isAtRest());
    },
    end() {
      observer.disconnect();
      stopListening?.();
      removeEventListener('click', begin, { capture: true });
      if (Number.isNaN(start)) throw new Error(`Nothing has opened ${selector}`);
      const failure = document.querySelector(`${selector} [role="alert"]`)?.textContent;
      const fromServer = changedByServer && changedByServer - start;
      return { time: changed - start, inView: changedInView - start, fromServer, failure };
    },
  };
}

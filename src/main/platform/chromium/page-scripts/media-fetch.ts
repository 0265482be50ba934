/**
 * Lets a page `fetch` cached media. The browser rejects an unknown scheme there before any request
 * exists that we could redirect. Sent as text: it uses nothing from outside itself.
 */
export function fetchMediaFromTwin(prefix: string, twinPrefix: string): void {
  const { fetch } = window;
  window.fetch = (input, init) => {
    const isMedia = typeof input === 'string' && input.startsWith(prefix);
    return fetch(isMedia ? twinPrefix + input.slice(prefix.length) : input, init);
  };
}

/** Opens an address in the system's browser. The main process decides whether it is safe. */
export function openExternal(url: string): void {
  window.open(url, '_blank', 'noopener,noreferrer');
}

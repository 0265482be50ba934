const SCHEMES: ReadonlySet<string> = new Set(['http:', 'https:', 'mailto:']);

/**
 * What the user's other programs may open. Our pages and cached media have hosts of their own,
 * which no other program can reach.
 */
export function isSafeExternalUrl(url: string): boolean {
  if (!URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  return SCHEMES.has(protocol) && !hostname.endsWith('.localhost');
}

/** An address as it may stand in the log: what follows its path can be a secret. */
export const loggedAddress = (address: string): string =>
  /^[\w-]+:\/\//.test(address) ? address.replace(/[?#].*$/s, '?…') : address.replace(/:.*$/s, ':…');

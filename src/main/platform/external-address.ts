const SCHEMES: ReadonlySet<string> = new Set(['http:', 'https:', 'mailto:']);
/** Only a plain number: `*`, `#` and `;` would be commands to the phone. */
const PHONE_NUMBER = /^tel:\+?\d+$/;

/**
 * What the user's other programs may open. Our pages and cached media have hosts of their own,
 * which no other program can reach.
 */
export function isSafeExternalUrl(url: string): boolean {
  if (PHONE_NUMBER.test(url)) return true;
  if (!URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  return SCHEMES.has(protocol) && !hostname.endsWith('.localhost');
}

/** An address as it may appear in the log: what follows its path can be a secret. */
export const loggedAddress = (address: string): string =>
  /^[\w-]+:\/\//.test(address) ? address.replace(/[?#].*$/s, '?…') : address.replace(/:.*$/s, ':…');

/** A tab to open. The page decides whether it knows the type. */
export interface NotificationRoute {
  readonly tabType: string;
  readonly params: Readonly<Record<string, string>>;
}

const SCHEME = 'tab:';

function splitOnce(text: string, separator: string): [string, string] {
  const at = text.indexOf(separator);
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + 1)];
}

/** Not `URLSearchParams`: the server doesn't form-encode, so a "+" is a plus. */
function decodePair(pair: string): [string, string] {
  const [key, value] = splitOnce(pair, '=');
  try {
    return [decodeURIComponent(key), decodeURIComponent(value)];
  } catch {
    return [key, value];
  }
}

/** Parses `tab:client-detail?clientId=…`; null for any other address. */
export function parseTabUrl(url: string): NotificationRoute | null {
  if (!url.startsWith(SCHEME)) return null;
  const [tabType, query] = splitOnce(url.slice(SCHEME.length), '?');
  if (!tabType) return null;
  const pairs = query.split('&').map(decodePair);
  return { tabType, params: Object.fromEntries(pairs.filter(([key]) => key !== '')) };
}

export function routeToTabUrl({ tabType, params }: NotificationRoute): string {
  const query = Object.entries(params)
    .map((pair) => pair.map(encodeURIComponent).join('='))
    .join('&');
  return `${SCHEME}${tabType}${query && `?${query}`}`;
}

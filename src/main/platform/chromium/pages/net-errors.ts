/** Numbers of the load errors that users meet, as the browser's network stack counts them. */
const codes: Readonly<Record<string, number>> = {
  ERR_ABORTED: -3,
  ERR_TIMED_OUT: -7,
  ERR_CONNECTION_CLOSED: -100,
  ERR_CONNECTION_RESET: -101,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_INTERNET_DISCONNECTED: -106,
  ERR_SSL_PROTOCOL_ERROR: -107,
  ERR_ADDRESS_UNREACHABLE: -109,
  ERR_CONNECTION_TIMED_OUT: -118,
  ERR_CERT_COMMON_NAME_INVALID: -200,
  ERR_CERT_DATE_INVALID: -201,
  ERR_CERT_AUTHORITY_INVALID: -202,
};

const FAILED = -2;

/** `net::ERR_CONNECTION_REFUSED` → name and number. */
export function netError(text: string): { readonly code: number; readonly description: string } {
  const description = text.replace(/^net::/, '');
  return { code: codes[description] ?? FAILED, description };
}

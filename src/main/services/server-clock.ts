/** How far the server's clock is ahead of this machine's, which may be set to anything. */
let offsetMs = 0;

export function noteServerTime({ headers }: Response): void {
  const time = Date.parse(headers.get('Date') ?? '');
  if (!Number.isNaN(time)) offsetMs = time - Date.now();
}

/** Compares with the server's timestamps, to a second. */
export const serverNow = (): number => Date.now() + offsetMs;

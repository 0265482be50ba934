import { isRecord } from './guards';

/** The text of anything that can be thrown. */
export function failureText(error: unknown): string {
  if (typeof error === 'string') return error;
  if (isRecord(error) && typeof error.message === 'string') return error.message;
  try {
    const written = JSON.stringify(error);
    if (written !== undefined && written !== '{}') return written;
  } catch {
    // A value that refers to itself still has a generic text.
  }
  return String(error);
}

/** The failure's own message, or the fallback when it brings none. */
export function messageOr(error: unknown, fallback: string): string {
  const message = isRecord(error) ? error.message : error;
  return (typeof message === 'string' && message) || fallback;
}

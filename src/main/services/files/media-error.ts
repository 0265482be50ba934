/** A media request that failed with an HTTP status. Pages decide by it whether to try again. */
export class MediaError extends Error {
  override readonly name = 'MediaError';

  constructor(
    message: string,
    readonly status: number,
    readonly code?: 'MEDIA_PROCESSING',
  ) {
    super(message);
  }
}

export const isUnauthorized = (error: unknown): boolean =>
  error instanceof MediaError && error.status === 401;

import { healthMediaAllowed } from '../persistence/health/media-guard';

/** A media request that failed with an HTTP status. Pages decide by it whether to try again. */
export class MediaError extends Error {
  override readonly name = 'MediaError';

  constructor(
    message: string,
    readonly status: number,
    readonly code?: 'MEDIA_PROCESSING' | 'FOREIGN_ADDRESS',
  ) {
    super(message);
  }
}

export const isUnauthorized = (error: unknown): boolean =>
  error instanceof MediaError && error.status === 401;

/** Called before anything is fetched or saved: a consent also covers what the server still has. */
export function refuseWithdrawnMedia(...references: readonly (string | undefined)[]): void {
  const isWithdrawn = references.some((each) => each && !healthMediaAllowed(each));
  if (isWithdrawn) throw new MediaError('Health media withdrawn', 403);
}

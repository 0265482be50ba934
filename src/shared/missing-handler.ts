const PREFIX = 'No handler for ';

/** What a request answers whose channel nobody serves (yet). */
export const missingHandlerText = (channel: string): string => `${PREFIX}"${channel}"`;

export function isMissingHandler(error: unknown): boolean {
  return error instanceof Error && error.message.startsWith(PREFIX);
}

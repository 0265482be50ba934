import { readlinkSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';

/**
 * Hands switches to the browser that runs in this folder, as a second start of its program would,
 * but half a second sooner. Returns false where the browser doesn't listen, or not to this.
 */
export async function askRunningBrowser(
  folder: string,
  program: string,
  switches: readonly string[],
): Promise<boolean> {
  try {
    const socket = connect(readlinkSync(join(folder, 'SingletonSocket')));
    socket.write(['START', folder, program, ...switches].join('\0'));
    socket.end();
    return (await text(socket)) === 'ACK';
  } catch {
    return false;
  }
}

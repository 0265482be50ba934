import { randomInt } from 'node:crypto';
import type { Server } from 'node:net';

export const HOST = '127.0.0.1';

/**
 * Listens on loopback and returns the port, a free one for 0. That lies below those which systems
 * give away by themselves: nobody takes it while a server is offline and means to come back to it.
 */
export async function listen(server: Server, port: number): Promise<number> {
  for (;;) {
    const wanted = port || randomInt(11_000, 32_768);
    try {
      await new Promise<void>((resolve, reject) => {
        server.once('error', reject);
        server.listen(wanted, HOST, () => {
          server.off('error', reject);
          resolve();
        });
      });
      return wanted;
    } catch (error) {
      const isTaken = error instanceof Error && 'code' in error && error.code === 'EADDRINUSE';
      if (port || !isTaken) throw error;
    }
  }
}

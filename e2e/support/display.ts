import { spawn } from 'node:child_process';
import { once } from 'node:events';

/**
 * Gives the windows of this process a display: the user's own where there is one, else a
 * virtual one, which ends with the release.
 */
export async function provideDisplay(size = '1600x1000'): Promise<() => Promise<void>> {
  if (process.env.DISPLAY || process.platform !== 'linux') return async () => {};
  // The server itself finds a free number and writes it to this descriptor. Without `-s 0` its
  // screen saver would start after ten minutes, and the application take the screen for locked.
  const server = spawn(
    'Xvfb',
    ['-displayfd', '3', '-screen', '0', `${size}x24`, '-nolisten', 'tcp', '-s', '0'],
    {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    },
  );
  const ended = once(server, 'exit');
  const numbers = server.stdio[3];
  if (!numbers) throw new Error('Xvfb has no descriptor for its display number');
  const [number] = await Promise.race([
    once(numbers, 'data'),
    ended.then(() => Promise.reject(new Error('Xvfb did not start'))),
  ]);
  process.env.DISPLAY = `:${String(number).trim()}`;
  return async () => {
    delete process.env.DISPLAY;
    server.kill();
    await ended;
  };
}

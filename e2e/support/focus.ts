import { expect } from 'vitest';
import type { Workstation } from './workstation';

/**
 * The user turns to another program, or comes back. A page that is being driven always believes
 * that it has the focus, so the desktop's observer in it is told otherwise.
 */
export async function setFocus({ page, app }: Workstation, focused: boolean): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const worlds: number[] = [];
  session.on('Runtime.executionContextCreated', ({ context }) => worlds.push(context.id));
  await session.send('Runtime.enable');
  const expression = `document.hasFocus = () => ${focused}`;
  for (const contextId of worlds) await session.send('Runtime.evaluate', { contextId, expression });
  await session.detach();
  await page.evaluate(`dispatchEvent(new Event('${focused ? 'focus' : 'blur'}'))`);
  await expect.poll(() => app.desktop.windows.focused() !== null).toBe(focused);
}

import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { Desktop, DesktopWindow } from '../src/main/platform/desktop';
import { type DesktopFixture, openDesktop } from './support/desktop/fixture';

let fixture: DesktopFixture;
let desktop: Desktop;

beforeAll(async () => {
  fixture = await openDesktop();
  ({ desktop } = fixture);
});
afterAll(() => fixture?.release());

async function openWindow(fragment?: string): Promise<DesktopWindow> {
  const window = await desktop.windows.create({
    title: 'Test',
    size: { width: 700, height: 500 },
    position: { x: 50, y: 40 },
    bridge: true,
    startArguments: ['--flag=1'],
  });
  await window.load({ kind: 'app', page: 'window', fragment });
  return window;
}

describe('the bridge', () => {
  it('carries requests', async () => {
    const t = performance.now();
    const window = await openWindow('#/a?b=1');
    console.log('opened', performance.now() - t);
    desktop.requests.handle('echo', (_, ...args) => args);
    expect(await window.page.evaluate(`api.ask('echo', 1, 'ü', {a: [true]})`)).toEqual([
      1,
      'ü',
      { a: [true] },
    ]);
    console.log(
      await window.page.evaluate(
        `JSON.stringify([atStart.api, api.start, api.heap(), location.href])`,
      ),
      window.page.url,
      window.bounds,
    );
    console.log(desktop.windows.displays());
  });
});

import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ChatPresenceService } from './presence-service';

let posted: string[];

beforeEach(() => {
  posted = [];
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    posted.push(JSON.parse(body).status);
    return new Response();
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function start() {
  const { windows, power } = createStandInDesktop();
  const service = new ChatPresenceService({
    getUserId: () => 'user',
    getAccessToken: async () => 'token',
  });
  service.followPower(power);
  const open = async () => {
    const window = await windows.create({ title: '', size: { width: 1, height: 1 }, bridge: true });
    await window.show();
    return window;
  };
  return { service, power, first: await open(), second: await open() };
}

it('posts every change at once, and the same status every 30 seconds', async () => {
  const { service, power, first, second } = await start();
  // After lock and suspend, `resume` posts nothing because the lock still holds; `unlock` then
  // brings back `online`. Destroying the second window leaves the minimized first one, hence
  // `away`.
  const steps: [() => unknown, string[]][] = [
    [() => service.register(first), ['online']],
    [() => service.register(second), []],
    [() => first.minimize(), []],
    [() => power.emit('lock'), ['away']],
    [() => power.emit('suspend'), []],
    [() => power.emit('resume'), []],
    [() => power.emit('unlock'), ['online']],
    [() => second.destroy(), ['away']],
    [() => vi.advanceTimersByTime(30_000), ['away']],
    [() => first.destroy(), []],
    [() => vi.advanceTimersByTime(30_000), []],
  ];
  for (const [step, expected] of steps) {
    await step();
    // The post follows an awaited token, so pending promises must run before `posted` is read.
    // Advancing by zero does this without reaching a heartbeat.
    await vi.advanceTimersByTimeAsync(0);
    expect(posted.splice(0), String(step)).toEqual(expected);
  }
});

it('sends nothing that still waited for its token when it stopped', async () => {
  const { service, first } = await start();
  service.register(first);
  service.stop();
  await vi.advanceTimersByTimeAsync(0);
  expect(posted).toEqual([]);
});

import { randomUUID } from 'node:crypto';
import { expect, it } from 'vitest';
import { type ProductUsageEvent, ProductUsageTracker } from './tracker';

function setUp() {
  const world = { now: 0, active: true };
  const events: ProductUsageEvent[] = [];
  const tracker = new ProductUsageTracker({
    now: () => world.now,
    uuid: randomUUID,
    actor: () => 'anna',
    enabled: () => true,
    active: () => world.active,
    version: '1.0.0',
    platform: 'linux',
    record: (event) => events.push(event),
  });
  const pass = (seconds: number) => {
    for (let left = seconds; left > 0; left -= 15) {
      world.now += 15_000;
      tracker.tick();
    }
  };
  return { world, events, tracker, pass };
}

it('books active time to its screen in pieces, and begins a new session after a long pause', () => {
  const { world, events, tracker, pass } = setUp();
  tracker.setScreen('home');
  pass(330);
  tracker.setScreen('client_list');
  pass(15);
  world.active = false;
  tracker.tick();
  pass(1800);
  world.active = true;
  tracker.setScreen('home');
  expect(events.map(({ kind, name, duration_ms }) => [kind, name, duration_ms])).toEqual([
    ['screen', 'home', undefined],
    ['active', 'home', 300_000],
    ['active', 'home', 30_000],
    ['screen', 'client_list', undefined],
    ['active', 'client_list', 15_000],
    ['screen', 'home', undefined],
  ]);
  expect(events.filter(({ session_id }) => session_id !== events[0]?.session_id)).toHaveLength(1);
});

it('abandons open flows at the end, and forgets them at a reset', () => {
  const { world, events, tracker } = setUp();
  const flow = (flowId: string) => ({ name: 'plan_create', flowId }) as const;
  tracker.signal({ kind: 'flow_start', ...flow('a') });
  tracker.reset();
  tracker.signal({ kind: 'flow_end', ...flow('a'), result: 'abandoned' });
  tracker.signal({ kind: 'flow_start', ...flow('b'), props: { domain: 'habit', client: 'Aylin' } });
  world.now = 900;
  tracker.end();
  expect(events.filter(({ result }) => result)).toMatchObject([
    {
      flow_id: 'b',
      result: 'abandoned',
      duration_ms: 900,
      props: { domain: 'habit', outcome: 'cancelled' },
    },
  ]);
  expect(JSON.stringify(events)).not.toContain('Aylin');
});

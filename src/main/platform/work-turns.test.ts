/*
 * Checks that queued work keeps its order across turns of the event loop, and that each response
 * leaves before the next query starts.
 */
import { expect, it } from 'vitest';
import { WorkTurns } from './work-turns';

it('keeps the order of the work, and lets responses leave while more of it waits', async () => {
  const turns = new WorkTurns();
  const events: string[] = [];
  const query = (name: string) => () => {
    // Ten busy milliseconds outlast the 8 of a turn, so "b" has to wait.
    for (const start = performance.now(); performance.now() - start < 10; );
    events.push(name);
    setImmediate(() => events.push(`response to ${name}`));
  };
  for (const name of ['a', 'b']) turns.add(query(name));
  await new Promise<void>((resolve) => {
    turns.add(resolve);
  });
  expect(events).toEqual(['a', 'response to a', 'b', 'response to b']);
});

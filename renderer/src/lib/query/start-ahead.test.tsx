/*
 * Draws a page ahead in a hidden Activity and records what each rendering saw, while a stubbed
 * postTask holds the second rendering back until the test lets it go.
 */
import { render } from '@testing-library/react';
import { Activity } from 'react';
import { expect, it, vi } from 'vitest';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { withCache } from '@/test/with-cache';
import { useQuery } from './view-query';

const useRead = (name: string) =>
  useQuery({ queryKey: [name], queryFn: async () => name }).data ?? 'to come';
const draw = vi.fn();

function Page() {
  draw(useRead('plans'), useRead('habits'));
  return null;
}

it('draws a page ahead once more for all that has come, and not before the window is calm', async () => {
  let calm = () => {};
  const postTask = vi.fn(() => new Promise<void>((resolve) => (calm = resolve)));
  vi.stubGlobal('scheduler', { postTask });
  const page = (
    <Activity mode="hidden">
      <DrawnAhead value="anticipation">
        <Page />
      </DrawnAhead>
    </Activity>
  );
  render(page, withCache());
  await vi.waitFor(() => expect(postTask).toHaveBeenCalled());
  // Both requests may have answered by now, so a full turn of the event loop gives a rendering
  // that doesn't wait for calm the chance to show up.
  await new Promise((resolve) => setTimeout(resolve));
  expect(draw.mock.calls).toEqual([['to come', 'to come']]);
  calm();
  await vi.waitFor(() => expect(draw).toHaveBeenLastCalledWith('plans', 'habits'));
  expect(draw).toHaveBeenCalledTimes(2);
});

/*
 * Makes the emblem's picture fail twice and checks that it is then dropped, after two fetches in
 * all.
 */
import { act, fireEvent, render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { GroupEmblem } from './group-emblem';

it('gives up on a broken picture after one more fetch', async () => {
  const fetchMedia = vi.fn(async () => ({ success: true, data: 'media-cache://a3' }));
  stubBridge({ fetchMedia });
  const { container } = render(<GroupEmblem imageUrl="https://api.test/a.png" color="red" />);
  // The empty act lets the pending fetch settle first, so that an img exists for the error to be
  // fired on.
  for (let failures = 0; failures < 2; failures++) {
    await act(async () => {});
    fireEvent.error(container.querySelector('img') as HTMLImageElement);
  }
  await act(async () => {});
  expect(container.querySelector('img')).toBeNull();
  expect(fetchMedia).toHaveBeenCalledTimes(2);
});

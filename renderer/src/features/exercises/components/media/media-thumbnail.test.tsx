import { act, fireEvent, render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { MediaThumbnail } from './media-thumbnail';

it("fetches an evicted picture once more, then falls back to the equipment's", async () => {
  const fetchMedia = vi.fn(async (id: string, _category: string) => ({
    success: true,
    data: `media-cache://${id}`,
  }));
  stubBridge({ fetchMedia });
  const exercise = { mediaRefs: [], scope: 'company', ownerUserId: null } as const;
  render(<MediaThumbnail exercise={exercise} entityMediaUrl="own" equipmentImageUrl="rack" />);
  for (const id of ['own', 'own', 'rack']) {
    await act(async () => {});
    const picture = document.querySelector('img') as HTMLImageElement;
    expect(picture).toHaveAttribute('src', `media-cache://${id}`);
    if (id === 'own') fireEvent.error(picture);
  }
  // Only what the team has linked itself may lie on another host.
  expect(fetchMedia.mock.calls.map(([id, category]) => [id, category])).toEqual([
    ['own', 'team'],
    ['own', 'team'],
    ['rack', 'exercise'],
  ]);
});

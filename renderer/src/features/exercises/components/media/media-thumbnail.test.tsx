/*
 * Tests the row picture through a stubbed bridge, whose fetchMedia calls reveal what is requested,
 * in which order and under which category. One test breaks pictures to follow the fallback, the
 * other varies the author of the exercise.
 */
import { act, fireEvent, render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { MediaThumbnail } from './media-thumbnail';

signedIn();

/**
 * Has no media of its own, so the linked id is used unless a test adds some.
 */
const OURS = {
  mediaRefs: [],
  scope: 'company',
  ownerUserId: null,
  companyId: ACCOUNT.companyId,
} as const;

it("fetches an evicted picture once more, then falls back to the equipment's", async () => {
  const fetchMedia = vi.fn(async (id: string) => ({ success: true, data: `media-cache://${id}` }));
  stubBridge({ fetchMedia });
  render(<MediaThumbnail exercise={OURS} entityMediaUrl="own" equipmentImageUrl="rack" />);
  // The first error leads to a second request for 'own', and the second error moves on to 'rack',
  // which is left intact.
  for (const id of ['own', 'own', 'rack']) {
    // Lets the pending request settle, so that the new picture is in the document before it is
    // read.
    await act(async () => {});
    const picture = document.querySelector('img') as HTMLImageElement;
    expect(picture).toHaveAttribute('src', `media-cache://${id}`);
    if (id === 'own') fireEvent.error(picture);
  }
  expect(fetchMedia.mock.calls.map(([id]) => id)).toEqual(['own', 'own', 'rack']);
});

it.each([
  ['the company', {}, 'team'],
  ['the user', { scope: 'private', ownerUserId: ACCOUNT.userId }, 'team'],
  ['a client', { scope: 'private', ownerUserId: 'client-1' }, 'exercise'],
  ['another company', { companyId: 'company-2' }, 'exercise'],
  ['the catalogue', { scope: 'global', companyId: null }, 'exercise'],
] as const)(
  'lets a picture lie on any host only if the team has linked it: %s',
  async (whose, author, category) => {
    const fetchMedia = vi.fn(async () => ({ success: true, data: 'media-cache://1' }));
    stubBridge({ fetchMedia });
    // The address differs in each case, so nothing kept from an earlier case can match it.
    const url = `https://pictures.example/${whose}`;
    const exercise = { ...OURS, ...author, mediaRefs: [{ type: 'image', url }] } as const;
    await act(async () => render(<MediaThumbnail exercise={exercise} />));
    expect(fetchMedia).toHaveBeenCalledWith(url, category);
  },
);

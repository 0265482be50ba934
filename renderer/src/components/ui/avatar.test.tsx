/*
 * Checks an avatar's initials and colour, and how its picture is fetched, retried and cached. The
 * picture tests put queued answers behind the bridge's `fetchMedia` and run on fake timers, so a
 * minute of retries passes at once. The media cache outlives the rendered component and the tests
 * share one address, so it is cleared after each test; otherwise a later test would find the
 * picture without fetching it.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clearMediaCache } from '@/lib/media/media-fetch';
import { stubBridge } from '@/test/page-bridge';
import { Avatar, getInitials } from './avatar';

// Only the first and last words count, so four words give two letters. A name of spaces trims to
// one empty word, which has no letter and ends as "?".
it.each([
  ['mara lindqvist', 'ML'],
  ['  Ana   de la  Cruz ', 'AC'],
  ['Åsa', 'Å'],
  ['Mara Lindqvist (left)', 'ML'],
  ['   ', '?'],
  [null, '?'],
])('takes from %j the initials %s', (name, initials) => {
  expect(getInitials(name)).toBe(initials);
});

it('gives a name one colour, and shows the glyph only where there is no name', () => {
  const { container } = render(
    <>
      <Avatar name="Mara Lindqvist" />
      <Avatar name="Mara Lindqvist" size="lg" fallbackIcon="user" />
      <Avatar name="Tobias Brandt" />
      <Avatar name=" " fallbackIcon="user" />
      <Avatar />
    </>,
  );
  const avatars = [...container.children];
  // The hue is read from the class name, where it stands as a custom property.
  const hues = avatars.map(({ className }) => /person-hue:(\d+)/.exec(className)?.[1]);
  expect(hues[0]).toBe(hues[1]);
  expect(hues[0]).not.toBe(hues[2]);
  expect(avatars.map(({ textContent }) => textContent)).toEqual(['ML', 'ML', 'TB', '', '?']);
  expect(container.querySelectorAll('.icon-user')).toHaveLength(1);
});

const PICTURE = 'https://api.test/api/v1/media/6f9619ff-8b86-4011-b42d-00c04fc964ff';
const picture = () => document.querySelector('img')?.getAttribute('src');
/**
 * Runs the fake clock inside `act`, so that pending promises and the updates they cause are done
 * before the next check. Zero milliseconds is enough for an answer that is already there.
 */
const settle = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  clearMediaCache();
});

/**
 * Each call takes the next answer; once they are used up, it gets a 404.
 */
function offer(...answers: object[]) {
  const fetchMedia = vi.fn(async () => answers.shift() ?? { success: false, status: 404 });
  stubBridge({ fetchMedia });
  return fetchMedia;
}

it('fetches a picture once, however often it appears on the page', async () => {
  const fetchMedia = offer({ success: true, data: 'media-cache://a1' });
  render([1, 2, 3].map((id) => <Avatar key={id} src={PICTURE} name="Mara Lindqvist" />));
  expect(screen.getAllByText('ML')).toHaveLength(3);
  await settle();
  expect(document.querySelectorAll('img[src="media-cache://a1"]')).toHaveLength(3);

  // Mounted after the answer came, so the picture shows in the first render, with no initials
  // before it.
  render(<Avatar src={PICTURE} name="Mara Lindqvist" />);
  expect(screen.queryByText('ML')).toBeNull();
  // One request served all four avatars.
  expect(fetchMedia.mock.calls).toEqual([['6f9619ff-8b86-4011-b42d-00c04fc964ff', 'profile']]);
});

it('tries again where that can help, and keeps the initials where it cannot', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const fetchMedia = offer(
    { success: false, error: 'Not authenticated' },
    { success: false, status: 503 },
    { success: true, data: 'media-cache://a2' },
  );
  const { rerender } = render(<Avatar src={PICTURE} name="Mara Lindqvist" />);
  await settle();
  expect(screen.getByText('ML')).toBeVisible();
  await settle(60_000);
  expect(picture()).toBe('media-cache://a2');

  rerender(<Avatar src="https://cdn.test/gone.png" name="Mara Lindqvist" />);
  expect(screen.getByText('ML')).toBeVisible();
  await settle(60_000);
  // Three calls went to the first picture and one to this one: its 404 is not tried again, even
  // after a minute.
  expect(fetchMedia).toHaveBeenCalledTimes(4);
  expect(screen.getByText('ML')).toBeVisible();
});

it('fetches a picture again when its file has been evicted, but only once', async () => {
  const fetchMedia = offer(
    { success: true, data: 'media-cache://a3' },
    { success: true, data: 'media-cache://a3' },
  );
  render(<Avatar src={PICTURE} name="Mara Lindqvist" />);
  await settle();
  const broken = document.querySelector('img') as HTMLImageElement;
  fireEvent.error(broken);
  await settle();
  expect(picture()).toBe('media-cache://a3');
  // The address is unchanged, and the same element would not load it again, so a new one has to
  // take its place.
  expect(document.querySelector('img')).not.toBe(broken);

  // The second failure is final: the initials return and the count stays at two.
  fireEvent.error(document.querySelector('img') as HTMLImageElement);
  await settle(60_000);
  expect(screen.getByText('ML')).toBeVisible();
  expect(fetchMedia).toHaveBeenCalledTimes(2);
});

it('keeps no address of a session that has ended', async () => {
  let answer = (_: object) => {};
  // The request stays open until the test calls `answer`, so the reply can arrive after the cache
  // was cleared.
  stubBridge({ fetchMedia: () => new Promise((resolve) => (answer = resolve)) });
  const { unmount } = render(<Avatar src={PICTURE} name="Mara Lindqvist" />);
  unmount();
  clearMediaCache();
  answer({ success: true, data: 'media-cache://old' });
  await settle();
  // This avatar's own request is never answered, so a picture here could only come from the late
  // reply.
  render(<Avatar src={PICTURE} name="Mara Lindqvist" />);
  expect(screen.getByText('ML')).toBeVisible();
});

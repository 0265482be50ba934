/*
 * Renders a small player around the real hooks, with a media cache that never has an address. It
 * checks a seek made before loading, and the mute key.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { usePlayerKeys } from './use-player-keys';
import { useReviewPlayer } from './use-review-player';

vi.mock('@/hooks/use-cached-media', () => ({ useCachedMedia: () => ({ cachedUrl: null }) }));

function Player() {
  const player = useReviewPlayer('clip');
  const { videoProps, seek, positionMs } = player;
  usePlayerKeys(player, vi.fn(), () => false);
  return (
    <>
      <video {...videoProps} data-testid="clip" />
      <button type="button" onClick={() => seek(900)}>
        {positionMs}
      </button>
    </>
  );
}

it('goes to a mark that was chosen while the clip was still loading', () => {
  render(<Player />);
  fireEvent.click(screen.getByRole('button'));
  const clip = screen.getByTestId('clip');
  // `readyState` must not be 0 here, or `seek` would only store the 900 ms again. The duration of
  // 2 s leaves them in range.
  Object.defineProperties(clip, { duration: { value: 2 }, readyState: { value: 1 } });
  fireEvent.loadedMetadata(clip);
  expect(screen.getByRole('button').textContent).toBe('900');
});

it('is muted by its key with a Greek layout, too', () => {
  render(<Player />);
  // `key` holds the Greek letter, while `code` still names the physical key.
  fireEvent.keyDown(document.body, { key: 'μ', code: 'KeyM' });
  expect(screen.getByTestId<HTMLVideoElement>('clip').muted).toBe(true);
});

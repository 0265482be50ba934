/*
 * Maps key presses anywhere in the window to the player's actions while the view is active. A
 * press passes the filter for fields and modifiers first, then `moveCue` if Shift is held, and
 * reaches the player only if no cue took it.
 */
import { useEffect, useRef } from 'react';
import { typedKey } from '@/lib/input/shortcut';
import { useViewActive } from '@/lib/query/view-activity';
import type { ReviewPlayer } from './use-review-player';

const VOLUME_STEP = 0.1;

/** `moveCue` gets the arrow keys that are pressed with Shift, and returns whether it took one. */
export function usePlayerKeys(
  player: ReviewPlayer,
  toggleFullscreen: () => void,
  moveCue: (key: string) => boolean,
): void {
  const actions: Readonly<Record<string, () => void>> = {
    ' ': player.togglePlay,
    arrowleft: () => player.stepFrame(-1),
    arrowright: () => player.stepFrame(1),
    arrowup: () => player.setVolume(player.volume + VOLUME_STEP),
    arrowdown: () => player.setVolume(player.volume - VOLUME_STEP),
    m: player.toggleMute,
    f: toggleFullscreen,
  };
  // The listener reads the actions through this ref, so it sees the newest volume without being
  // added again after each render.
  const latest = useRef({ actions, moveCue });
  useEffect(() => {
    latest.current = { actions, moveCue };
  });

  const isShown = useViewActive();
  useEffect(() => {
    if (!isShown) return;
    function listen(event: KeyboardEvent): void {
      const { target, ctrlKey, metaKey, altKey, shiftKey } = event;
      const isInField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
      const key = typedKey(event);
      const action = latest.current.actions[key];
      if (!action || isInField || ctrlKey || metaKey || altKey) return;
      event.preventDefault();
      // Without Shift `moveCue` isn't asked; with Shift, a false answer still runs the player's
      // action.
      if (!shiftKey || !latest.current.moveCue(key)) action();
    }
    window.addEventListener('keydown', listen, true);
    return () => window.removeEventListener('keydown', listen, true);
  }, [isShown]);
}

import { useEffect, useRef } from 'react';
import { useViewActive } from '@/lib/query/view-activity';
import type { ReviewPlayer } from './use-review-player';

const VOLUME_STEP = 0.1;

export function usePlayerKeys(player: ReviewPlayer, toggleFullscreen: () => void): void {
  const actions: Readonly<Record<string, () => void>> = {
    ' ': player.togglePlay,
    arrowleft: () => player.stepFrame(-1),
    arrowright: () => player.stepFrame(1),
    arrowup: () => player.setVolume(player.volume + VOLUME_STEP),
    arrowdown: () => player.setVolume(player.volume - VOLUME_STEP),
    m: player.toggleMute,
    f: toggleFullscreen,
  };
  const latest = useRef(actions);
  useEffect(() => {
    latest.current = actions;
  });

  const isShown = useViewActive();
  useEffect(() => {
    if (!isShown) return;
    function listen(event: KeyboardEvent): void {
      const { target, key, ctrlKey, metaKey, altKey } = event;
      const isInField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
      const action = latest.current[key.toLowerCase()];
      if (!action || isInField || ctrlKey || metaKey || altKey) return;
      event.preventDefault();
      action();
    }
    window.addEventListener('keydown', listen, true);
    return () => window.removeEventListener('keydown', listen, true);
  }, [isShown]);
}

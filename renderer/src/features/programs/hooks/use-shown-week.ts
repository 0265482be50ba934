import { clamp } from '@shared/core/numbers';
import type { StudioBlock } from '@shared/programs/studio-source';
import { useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { type ExpandedWeek, expandedWeeks } from '../lib/studio-structure';

/** Where a week stands among others than before. One that is gone leaves its place to the next. */
function placeAmong(weeks: readonly ExpandedWeek[], { block, week, ...before }: ExpandedWeek) {
  const ofBlock = weeks.filter((each) => each.block.id === block.id);
  const moved = ofBlock.find((each) => each.week === week);
  const { position } = moved ?? before;
  const rounds = ofBlock.filter((each) => each.position === position);
  return rounds[before.round] ?? rounds.at(-1);
}

/**
 * The weeks of a program, and the one with the number `week`. It goes on being shown when it gets another
 * number: whoever moves it, or takes that back, would edit the week that came in its place.
 */
export function useShownWeek(
  blocks: readonly StudioBlock[],
  week: number,
  onShowWeek: (number: number) => void,
) {
  const weeks = useMemo(() => expandedWeeks(blocks), [blocks]);
  const shown = weeks[clamp(week, 1, weeks.length) - 1];
  const before = useRef(shown);
  const follow = useEffectEvent((next: readonly ExpandedWeek[]) => {
    const place = before.current && placeAmong(next, before.current);
    if (place && place.number !== shown?.number) onShowWeek(place.number);
  });
  useLayoutEffect(() => follow(weeks), [weeks]);
  useLayoutEffect(() => {
    before.current = shown;
  });
  return { weeks, shown };
}

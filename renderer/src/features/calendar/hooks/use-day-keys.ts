import { type FocusEvent, type KeyboardEvent, useLayoutEffect, useRef } from 'react';

export const DAY_STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
  ['ArrowUp', -7],
  ['ArrowDown', 7],
]);

const dayAround = (target: Element) => target.closest<HTMLElement>('[data-day]');

/**
 * The arrows lead from day to day, and Tab stops only at what one of them holds: that with the
 * focus, else the chosen one.
 */
export function useDayKeys() {
  const gridRef = useRef<HTMLDivElement>(null);
  const current = useRef<string>(undefined);
  const daysShown = () => [...(gridRef.current?.querySelectorAll<HTMLElement>('[data-day]') ?? [])];

  function placeStops(): void {
    const days = daysShown();
    const stop =
      days.find(({ dataset }) => dataset.day === current.current) ??
      days.find((day) => day.querySelector('[aria-pressed=true]')) ??
      days[0];
    for (const day of days)
      for (const button of day.querySelectorAll('button')) button.tabIndex = day === stop ? 0 : -1;
  }
  // After each render, since days and their entries come and go.
  useLayoutEffect(placeStops);

  const onFocus = ({ target }: FocusEvent) => {
    current.current = dayAround(target)?.dataset.day;
    placeStops();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = DAY_STEPS.get(event.code);
    const { target } = event;
    // The arrows move a session that Space has picked up.
    if (!step || !(target instanceof Element) || target.matches('[data-session][aria-pressed]'))
      return;
    const days = daysShown();
    const day = dayAround(target);
    if (!day) return;
    event.preventDefault();
    days[days.indexOf(day) + step]?.querySelector('button')?.focus();
  };
  return { gridRef, gridProps: { onFocus, onKeyDown } };
}

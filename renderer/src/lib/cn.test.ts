/*
 * Checks that a later class replaces the earlier one it contradicts, theme names included, while
 * unrelated classes stay.
 */
import { expect, it } from 'vitest';
import { cn } from './cn';

// `text-2xs` must replace the size but not the colour, and `text-danger-ink` the reverse.
it.each([
  ['h-8 px-2', 'h-7', 'px-2 h-7'],
  ['text-xs text-foreground', 'text-2xs', 'text-foreground text-2xs'],
  ['text-xs text-foreground', 'text-danger-ink', 'text-xs text-danger-ink'],
  ['rounded-control border border-edge', 'rounded-full', 'border border-edge rounded-full'],
  ['z-popover shadow-floating', 'z-tooltip', 'shadow-floating z-tooltip'],
  ['max-w-[480px]', 'max-w-[880px]', 'max-w-[880px]'],
])('lets the caller have the last word: %s + %s', (own, given, result) => {
  expect(cn(own, false, given)).toBe(result);
});

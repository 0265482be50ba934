/** More than the bar's own height, so that a shaky reordering opens no window. */
const TEAR_OFF_Y = 40;

export const isTornOff = (distanceY: number): boolean => Math.abs(distanceY) > TEAR_OFF_Y;

interface TabDrop {
  readonly tabId: string;
  readonly overTabId: string | undefined;
  readonly distanceY: number;
}

/** What the end of a drag asks for: a window of its own, a new order, or nothing. */
export function resolveTabDrop(
  order: readonly string[],
  { tabId, overTabId, distanceY }: TabDrop,
): 'pop-out' | readonly string[] | undefined {
  if (isTornOff(distanceY)) return 'pop-out';
  const from = order.indexOf(tabId);
  const to = order.indexOf(overTabId ?? tabId);
  if (from < 0 || to < 0 || from === to) return undefined;
  return order.toSpliced(from, 1).toSpliced(to, 0, tabId);
}

/** The `ref` of what appears in a scrolling list or page, perhaps below its edge. */
export const reveal = (element: Element | null | undefined): void =>
  element?.scrollIntoView({ block: 'nearest' });

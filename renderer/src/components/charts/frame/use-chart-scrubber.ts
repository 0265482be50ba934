import { useState } from 'react';

export interface ChartScrubberState {
  /** The bucket under the pointer. */
  readonly activeIndex: number | null;
  readonly setActiveIndex: (index: number | null) => void;
}

/** `resetKey` identifies the series: an index into the week means nothing in the year. */
export function useChartScrubber(resetKey: string | number): ChartScrubberState {
  const [activeIndex, setActiveIndex] = useState<number | null>(null);
  const [key, setKey] = useState(resetKey);
  if (Object.is(key, resetKey)) return { activeIndex, setActiveIndex };

  // While rendering, not in an effect: no frame may quote the old index under the new series.
  setKey(resetKey);
  setActiveIndex(null);
  return { activeIndex: null, setActiveIndex };
}

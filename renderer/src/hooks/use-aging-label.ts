import { useSyncExternalStore } from 'react';
import { everyFullMinute } from '@/lib/day-change';

/** A text such as "Today", kept true in a window that stays open. Renders only when it changes. */
export const useAgingLabel = (format: () => string): string =>
  useSyncExternalStore(everyFullMinute, format);

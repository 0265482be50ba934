import type { ReactNode } from 'react';
import { useIsMirrorWhole } from '@/stores/sync-store';
import { LoadingState } from './loading-state';

interface NoneYetProps {
  children: ReactNode;
  className?: string;
}

/**
 * What only a whole mirror can tell: that a list has nothing. Many lists and pickers get plain rows,
 * and don't know whether these are still being read.
 */
export function NoneYet({ children, className }: NoneYetProps) {
  const isMirrorWhole = useIsMirrorWhole();
  return isMirrorWhole ? children : <LoadingState className={className} />;
}

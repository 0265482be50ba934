import type { ReactNode } from 'react';
import { useIsMirrorWhole } from '@/stores/sync-store';
import { LoadingState } from './loading-state';

interface NoneYetProps {
  children: ReactNode;
  className?: string;
}

/**
 * What only a whole mirror can tell: that a list has nothing, or what the rows add up to. While the
 * mirror is being filled for the first time, some may still be on their way.
 */
export function NoneYet({ children, className }: NoneYetProps) {
  const isMirrorWhole = useIsMirrorWhole();
  return isMirrorWhole ? children : <LoadingState className={className} />;
}

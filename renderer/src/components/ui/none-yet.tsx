import type { ReactNode } from 'react';
import { useSyncStore } from '@/stores/sync-store';
import { LoadingState } from './loading-state';

interface NoneYetProps {
  children: ReactNode;
  className?: string;
}

/**
 * What a list says that found nothing in the mirror. While the mirror is being filled for the first
 * time, the rows may still be on their way.
 */
export function NoneYet({ children, className }: NoneYetProps) {
  const isMirrorWhole = useSyncStore((sync) => sync.initialSyncComplete);
  return isMirrorWhole ? children : <LoadingState className={className} />;
}

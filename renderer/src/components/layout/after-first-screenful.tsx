import type { ReactNode } from 'react';
import { useFirstScreenful } from '@/hooks/use-first-screenful';

interface AfterFirstScreenfulProps {
  /** Whether the page has its first content. */
  hasContent: boolean;
  children: ReactNode;
}

/** What lies below the fold: drawn once what is above it has been painted, which isn't rendered again. */
export const AfterFirstScreenful = ({ hasContent, children }: AfterFirstScreenfulProps) =>
  useFirstScreenful(hasContent) ? null : children;
